-- In the camp: who doesn't find the way into a battle sees a hand on the button.
local GuidePanels = require("GuidePanels")

local BUTTON = "Lobby/Interface/LobbyPanel/Content/Fight"
local PATIENCE = 8000 -- milliseconds

return {
    OnGuideActionStart = function(guide)
        GuidePanels.Open(function() end)
        guide:ScriptShowCommonFingerGuideUI(PATIENCE, true, "", BUTTON) -- who presses it finishes the guide
    end,
    OnGuideActionFinish = function()
        require("Lesson").SetWayFound()
        GuidePanels.Close()
    end,
}
