-- Tells one's own side what the card says.
local Say = {}

local MILLISECONDS = 3000

function Say.OnSkillActivate(skill)
    skill:ScriptSendTeamMessage(0, skill:ScriptGetParamValue(0), -1, MILLISECONDS)
end

return Say
