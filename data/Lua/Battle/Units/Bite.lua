-- Teeth, as short as they are.
local Ids = require("Ids")

local Bite = require("Passing").New()

function Bite.OnSkillByTriggerObjMer(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Ids.HIT, target, false, 0)
end

return Bite
