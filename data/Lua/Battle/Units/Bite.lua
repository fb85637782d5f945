-- Teeth, as short as they are.
local Rows = require("Rows")

return require("Passing").New(function(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Rows.ImpactId.HIT, target, false, 0)
    unit:ScriptPlaySound(0, Rows.SoundId.BITE)
end)
