-- The lesson's battle has begun: the tribe appears, and the lesson goes on where the player left it.
local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")

local NEVER_FALLS = 64 -- an impact
local SOON = 50        -- milliseconds

return {
    OnGuideActionStart = function(guide)
        guide:ScriptEnableShowLogicModel(0, true, 0)
        if Lesson.Companions() == 0 then -- somebody only watches
            return Game.UI.UIManager.CloseLoadingPanel()
        end
        guide:ScriptMainPlayerAddImpact(0, NEVER_FALLS)
        guide:ScriptEnableGuideActionTick(0, true, SOON)
    end,
    OnGuideActionTick = function(guide)
        if not Lesson.HasControls() then return end
        guide:ScriptEnableGuideActionTick(0, false, SOON)
        GuidePanels.Open(function()
            Lesson.OfferSkip()
            Lesson.Continue()
            Game.UI.UIManager.CloseLoadingPanel()
        end)
    end,
}
