-- A charge: hits everybody in its way, each band once, and throws them back.
local Ids = require("Ids")
local SOUNDS = require("Sounds").CLUB

local CHARGE = 12
local SWEEP = 303 -- the model with the air that it cuts

local function Strike(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Ids.KNOCK, target, true, 0)
    unit:ScriptPlaySound(0, SOUNDS.strike)
end

local Club = require("Passing").New(Strike)
Club.OnSkillByTriggerObjNpc = Strike

function Club.OnSkillActivate(unit)
    unit:ScriptChangeModel(0, SWEEP)
    unit:ScriptPlaySound(0, SOUNDS.leave)
    unit:ScriptStartMoveTrail(0, CHARGE, false, false, -1)
end

return Club
