-- A sweep: hits everybody in front, each band once, and throws them back.
local Ids = require("Ids")

local function Strike(unit, target) unit:ScriptAddImpactWithoutCalculateTarget(0, Ids.KNOCK, target, true, 0) end

local Club = require("Passing").New(Strike)
Club.OnSkillByTriggerObjNpc = Strike

return Club
