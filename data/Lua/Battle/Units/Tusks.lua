-- They throw back whoever stands before them.
local Rows = require("Rows")

return require("Passing").New(function(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Rows.ImpactId.KNOCK, target, false, 0)
    unit:ScriptPlaySound(0, Rows.SoundId.BOULDER)
end)
