-- They throw back whoever stands before them.
local Rows, Passing = require("Rows"), require("Passing")

return Passing.New(function(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Rows.ImpactId.KNOCK, target, false, 0)
    Passing.PlayHit(unit, target, Rows.SoundId.BOULDER)
end)
