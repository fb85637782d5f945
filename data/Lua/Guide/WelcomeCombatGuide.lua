-- The lesson's battle has begun: the tribe appears, and the lesson goes on where the player left it.
local Welcome = {isBattleReady = false} -- its panels are there, and its turns run: UIRootControl says so

local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")

local NEVER_FALLS = 64 -- an impact
local SOON = 50        -- milliseconds
local PATIENCE = 40    -- times that long until a battle without a tribe of one's own is one to watch

local waited = 0

local function Begin()
    Lesson.OfferSkip()
    Lesson.Continue()
    Game.UI.UIManager.CloseLoadingPanel()
end

function Welcome.OnGuideActionStart(guide)
    waited = 0
    guide:ScriptEnableShowLogicModel(0, true, 0)
    guide:ScriptEnableGuideActionTick(0, true, SOON)
end

function Welcome.OnGuideActionTick(guide)
    if not Welcome.isBattleReady then return end
    local isMissing = Lesson.Companions() == 0
    waited = waited + 1
    if isMissing and waited < PATIENCE then return end
    guide:ScriptEnableGuideActionTick(0, false, SOON)
    if isMissing then return Game.UI.UIManager.CloseLoadingPanel() end
    guide:ScriptMainPlayerAddImpact(0, NEVER_FALLS)
    GuidePanels.Open(Begin)
end

return Welcome
