-- Each kind of beast has its own way to strike.
local UNITS = { [1] = 401, [2] = 402, [3] = 403 }
local SOUNDS = require("Sounds").BEASTS

local BeastThrow = {}

function BeastThrow.OnSkillActivate(skill)
    skill:ScriptPlaySound(0, SOUNDS[skill.SkillId].leave) -- before it strikes
    skill:ScriptFaceToSkillDir(0)
    skill:ScriptPlayAnim(0, require("Looks").MOVE.STRIKE)
    skill:ScriptPlayEffect(0, require("Looks").EFFECT.WARNING)
    skill:ScriptCreateSummonObj(0, UNITS[skill.SkillId], 1)
    skill:ScriptActivateSummonObjSkill(200, false, false)
end

return BeastThrow
