-- The band turns to its leader and cheers.
local Taunt = {}

function Taunt.OnSkillActivate(skill)
    skill:ScriptPlaySound(0, require("Rows").SoundId.TAUNT)
    skill:ScriptMersFaceToOwnerPos(0)
end

return Taunt
