-- Money on the ground: whoever steps on it has it.
local Rows = require("Rows")
local ImpactId, UnitId = Rows.ImpactId, Rows.UnitId

local WORTH = { -- each unit has the skill of its own number
    [UnitId.SHELL] = ImpactId.SHELL,
    [UnitId.STRING_OF_SHELLS] = ImpactId.STRING_OF_SHELLS,
    [UnitId.SACK_OF_SHELLS] = ImpactId.SACK_OF_SHELLS,
}

return require("Passing").New(function(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, WORTH[unit.SkillId], target, true, 0)
    unit:ScriptDisappear(0)
end)
