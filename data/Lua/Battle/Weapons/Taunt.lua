-- The band turns to its leader and cheers.
local Taunt = {}

function Taunt.OnSkillActivate(skill) skill:ScriptMersFaceToOwnerPos(0) end

return Taunt
