-- The lesson's battle has begun: the tribe appears, and the lesson goes on where the player left it.
local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")

local NEVER_FALLS = 64 -- an impact
local SOON = 50        -- milliseconds
local PATIENCE = 40    -- times that long until a battle without a tribe of one's own is one to watch

local ticks

local function Begin()
    Lesson.OfferSkip()
    Lesson.Continue()
    Game.UI.UIManager.CloseLoadingPanel()
end

return {
    OnGuideActionStart = function(guide)
        ticks = 0
        guide:ScriptEnableShowLogicModel(0, true, 0)
        guide:ScriptEnableGuideActionTick(0, true, SOON)
    end,
    -- Tribe and panels come one after the other.
    OnGuideActionTick = function(guide)
        ticks = ticks + 1
        local isWatching = ticks > PATIENCE and Lesson.Companions() == 0
        if not isWatching and (Lesson.Companions() == 0 or not Lesson.HasControls()) then return end
        guide:ScriptEnableGuideActionTick(0, false, SOON)
        if isWatching then return Game.UI.UIManager.CloseLoadingPanel() end
        guide:ScriptMainPlayerAddImpact(0, NEVER_FALLS)
        GuidePanels.Open(Begin)
    end,
}
