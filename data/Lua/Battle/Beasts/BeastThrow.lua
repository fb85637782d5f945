-- How every beast strikes; BeastStrike says with what.
local Rows = require("Rows")
local AnimationId, EffectId = Rows.AnimationId, Rows.EffectId
local TableManager = Game.Table.TableManager

local BeastThrow = {}

function BeastThrow.OnSkillActivate(skill)
    local strike = TableManager.GetBeastStrikeByID(skill.SkillId, 0)
    skill:ScriptPlaySound(0, strike.ThreatSoundId)
    skill:ScriptFaceToSkillDir(0)
    skill:ScriptPlayAnim(0, AnimationId.STRIKE)
    skill:ScriptPlayEffect(0, EffectId.WARNING)
    skill:ScriptCreateSummonObj(0, strike.UnitId, 1)
    skill:ScriptActivateSummonObjSkill(200, false, false)
end

-- It was slain before it struck.
function BeastThrow.OnSkillActivateBreak(skill) skill:ScriptStopEffect(0, EffectId.WARNING) end

return BeastThrow
