-- Each kind of beast has its own way to strike.
local Rows = require("Rows")
local AnimationId, EffectId, SoundId, UnitId = Rows.AnimationId, Rows.EffectId, Rows.SoundId, Rows.UnitId

local WAYS = { -- by their skills
    { threat = SoundId.BOAR_THREAT, unit = UnitId.BITE },
    { threat = SoundId.THROWER_THREAT, unit = UnitId.BEAST_STONE },
    { threat = SoundId.GIANT_THREAT, unit = UnitId.BOULDER },
    [5] = { threat = SoundId.MAMMOTH_THREAT, unit = UnitId.TUSKS },
}

local BeastThrow = {}

function BeastThrow.OnSkillActivate(skill)
    local way = WAYS[skill.SkillId]
    skill:ScriptPlaySound(0, way.threat)
    skill:ScriptFaceToSkillDir(0)
    skill:ScriptPlayAnim(0, AnimationId.STRIKE)
    skill:ScriptPlayEffect(0, EffectId.WARNING)
    skill:ScriptCreateSummonObj(0, way.unit, 1)
    skill:ScriptActivateSummonObjSkill(200, false, false)
end

return BeastThrow
