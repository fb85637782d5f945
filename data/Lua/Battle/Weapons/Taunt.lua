-- The band turns to its leader and cheers.
local Rows = require("Rows")

local Taunt = {}

function Taunt.OnSkillPreShowActivate(skill)
    skill:ScriptPreShowPlaySound(0, Rows.SoundId.TAUNT)
    skill:ScriptPreShowPlayAnim(0, Rows.AnimationId.CHEER_ON)
end

function Taunt.OnSkillActivate(skill)
    skill:ScriptPlaySound(0, Rows.SoundId.TAUNT)
    skill:ScriptMersFaceToOwnerPos(0)
    skill:ScriptSkillControlAnim(0, true)
    skill:ScriptPlayAnim(0, Rows.AnimationId.CHEER_ON, false)
end

return Taunt
