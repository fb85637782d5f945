-- A few words that go by themselves.
local Toast = {}

local Routines = require("Routines")
local TextHelper = Game.TextHelper
local UIManager = Game.UI.UIManager

local PANEL, MESSAGE, SECONDS = "Prefab/Lobby/Toast", 6, 2.5

local words -- the last ones, which others may have replaced before the panel comes
local closing

function Toast.Show(text)
    words = text
    UIManager.ShowUI(PANEL, MESSAGE, function(isOpen)
        if not isOpen then return end
        Game.UI.UITools.FindSubPathObj(PANEL, "Pill/Text"):GetComponent("UILabel"):SetText(words)
        if closing then
            Routines.Stop(closing)
        end
        closing = Routines.Start(function()
            Routines.Wait(SECONDS)
            UIManager.CloseUI(PANEL, MESSAGE)
        end)
    end)
end

function Toast.Say(id, ...)
    Toast.Show(TextHelper.GetStrDicByID(id, ...))
end

LuaRoot.AddListener("GlobalControl_ShowMsgTipPanel", Toast.Say)

return Toast
