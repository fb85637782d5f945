-- Tells one's own side what the card says. The stage's parameters: the words, and the call that is heard.
local Say = {}

local MILLISECONDS = 3000

function Say.OnSkillActivate(skill)
    skill:ScriptSendTeamMessage(0, skill:ScriptGetParamValue(0), skill:ScriptGetParamValue(1), MILLISECONDS)
end

return Say
