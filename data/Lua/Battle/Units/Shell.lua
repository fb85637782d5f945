-- Money on the ground: whoever steps on it has it.
local Ids = require("Ids")

local Shell = require("Passing").New()

function Shell.OnSkillByTriggerObjMer(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Ids.SHELLS[unit.SkillId], target, true, 0)
    unit:ScriptDisappear(0)
end

return Shell
