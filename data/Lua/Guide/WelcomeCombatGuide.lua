-- The lesson's battle has begun: the tribe appears, and the lesson goes on where the player left it.
local Welcome = {isBattleReady = false} -- its panels are there, and its turns run: UIRootControl says so

local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")

local NEVER_FALLS = 64 -- an impact
local SOON = 50        -- milliseconds

local function Begin()
    Lesson.OfferSkip()
    Lesson.Continue()
    Game.UI.UIManager.CloseLoadingPanel()
end

function Welcome.OnGuideActionStart(guide)
    guide:ScriptEnableShowLogicModel(0, true, 0)
    guide:ScriptEnableGuideActionTick(0, true, SOON)
end

function Welcome.OnGuideActionTick(guide)
    if not Welcome.isBattleReady then return end
    guide:ScriptEnableGuideActionTick(0, false, SOON)
    if Lesson.Companions() == 0 then return Game.UI.UIManager.CloseLoadingPanel() end -- a battle to watch
    guide:ScriptMainPlayerAddImpact(0, NEVER_FALLS)
    GuidePanels.Open(Begin)
end

return Welcome
