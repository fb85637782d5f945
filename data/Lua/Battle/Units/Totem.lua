-- Stands where it was put, and throws a spark at the nearest enemy again and again.
local SPARK, RANGE = 252, 9
local SOUNDS = require("Sounds").TOTEM
local EFFECT = require("Looks").EFFECT

local Totem = require("Passing").New()

function Totem.OnSkillActivate(unit)
    unit:ScriptPlaySound(0, SOUNDS.leave)
    unit:ScriptSetOnGround(0)
    unit:ScriptPlayEffect(0, EFFECT.DUST)
end

function Totem.OnSkillTick(unit)
    unit:ScriptFindTargetToAssignSkillDir(0, true, RANGE, false)
    if unit:ScriptGetSkillAimDistance() >= 0 then
        unit:ScriptFaceToSkillDir(0)
        unit:ScriptCreateSummonObjAtCurPos(0, SPARK)
        unit:ScriptActivateSummonObjSkill(0, false, false)
    end
end

return Totem
