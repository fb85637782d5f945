-- Teeth, as short as they are.
local Rows, Passing = require("Rows"), require("Passing")

return Passing.New(function(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Rows.ImpactId.HIT, target, false, 0)
    Passing.PlayHit(unit, target, Rows.SoundId.BITE)
end)
