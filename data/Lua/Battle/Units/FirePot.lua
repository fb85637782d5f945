-- Flies in an arc to the aimed place, and sets the ground on fire there.
local BURNING_GROUND = 242
local SOUNDS = require("Sounds").FIRE_POT

local FirePot = require("Passing").New()

function FirePot.OnSkillActivate(unit)
    unit:ScriptPlaySound(0, SOUNDS.leave)
    unit:ScriptStartMoveTrail(0, 4, false, false, -1)
end

local function Burst(unit)
    unit:ScriptPlayEffect(0, require("Looks").EFFECT.BLOW)
    unit:ScriptPlaySound(0, SOUNDS.strike)
    unit:ScriptCreateSummonObjAtCurPos(0, BURNING_GROUND)
    unit:ScriptDisappear(0)
end
FirePot.OnSkillMoveTrailOver = Burst
FirePot.OnSkillByTriggerWall = Burst

return FirePot
