-- Money on the ground: whoever steps on it has it.
local Ids = require("Ids")

return require("Passing").New(function(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Ids.SHELLS[unit.SkillId], target, true, 0)
    unit:ScriptDisappear(0)
end)
