-- Stands where it was put, and throws a spark at the nearest enemy again and again. It also tells its owner
-- who comes near.
local Rows = require("Rows")

local WATCH = 1500 -- hundredths

local Totem = require("Passing").New()

function Totem.OnSkillActivate(unit)
    unit:ScriptPlaySound(0, Rows.SoundId.TOTEM_SET)
    unit:ScriptSetOnGround(0)
    unit:ScriptPlayEffect(0, Rows.EffectId.DUST)
    unit:ScriptAddApperceRange(0, WATCH)
end

function Totem.OnSkillTick(unit)
    local range = Game.Table.TableManager.GetSkillSumByID(unit.SkillId, 0).DamageRange
    unit:ScriptFindTargetToAssignSkillDir(0, true, range, false)
    if unit:ScriptGetSkillAimDistance() >= 0 then
        unit:ScriptFaceToSkillDir(0)
        unit:ScriptCreateSummonObjAtCurPos(0, Rows.UnitId.SPARK)
        unit:ScriptActivateSummonObjSkill(0, false, false)
    end
end

return Totem
