-- What is in the battle only as long as its skill lasts.
local Passing = {}

local function Leave(unit) unit:ScriptDisappear(0) end

function Passing.New()
    return { OnSkillUnactivate = Leave, OnSkillPrepareBreak = Leave, OnSkillActivateBreak = Leave }
end

return Passing
