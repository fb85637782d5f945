-- What is in the battle only as long as its skill lasts.
local Passing = {}

local function Leave(unit) unit:ScriptDisappear(0) end

-- Not when its preparation breaks: that also happens as it leaves the hand.
function Passing.New() return { OnSkillUnactivate = Leave, OnSkillActivateBreak = Leave } end

return Passing
