-- The band turns to its leader and cheers.
local Taunt = {}

function Taunt.OnSkillActivate(skill)
    skill:ScriptPlaySound(0, require("Sounds").TAUNT.leave)
    skill:ScriptMersFaceToOwnerPos(0)
end

return Taunt
