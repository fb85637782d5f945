-- What the player chooses for this device: sounds, picture, aiming and language.
local Settings = {}

local Lesson = require("Lesson")
local Screen = require("Screen")
local TextId = require("Rows").TextId
local Preferences = Game.GlobeData.UserPreferenceData
local TextHelper = Game.TextHelper
local UIManager = Game.UI.UIManager
local UITools = Game.UI.UITools

local SETTINGS, LANGUAGE = "Prefab/Lobby/SettingsPanel", "Prefab/Lobby/LanguagePanel"
local MESSAGE = 6 -- the layer, which leaves all others as they are

local languages = {Chinese = 40, English = 10} -- by button, the system's numbers
local switches = {
    {text = TextId.MUSIC, preference = "IsOpenMusic"},
    {text = TextId.SOUNDS, preference = "IsOpenSoundEffect"},
    {text = TextId.FOES_HEAR_ME, preference = "IsOpenPublicChannel"},
    {text = TextId.SMOOTH_MOTION, preference = "IsOpenHighFrames"},
    {text = TextId.SHARP_PICTURE, preference = "IsOpenFantasticQuality"},
    {text = TextId.AIM_BY_HAND, preference = "SkillControlType", on = 1, off = 2}, -- off: weapons find their target
}

local function Choose(language)
    Preferences.Language = language
    Game.UI.DictionaryText.ShowAll()
end

local function Show(box)
    box:Fill("Switches", switches, function(row, switch)
        local on, off = switch.on or true, switch.off or false
        local isOn = Preferences[switch.preference] == on
        row:Say("Text", switch.text)
        row:Say("Button/Text", isOn and TextId.ON or TextId.OFF)
        row:Show("Button/Chosen", isOn)
        row:OnClick("Button", function()
            if isOn then
                Preferences[switch.preference] = off
            else
                Preferences[switch.preference] = on
            end
            Show(box)
        end)
    end)
    for button, language in pairs(languages) do
        box:Show(button .. "/Chosen", TextHelper.CurLanguage == language)
    end
end

function Settings.Open()
    if Screen.IsAlone() then return end
    UIManager.ShowUI(SETTINGS, MESSAGE, function(isOpen)
        if not isOpen then return end
        local box = Screen.Panel(SETTINGS, UITools.FindSubPathObj(SETTINGS, "Box"))
        function box:Close() UIManager.CloseUI(SETTINGS, MESSAGE) end
        if Screen.IsAlone() then return box:Close() end -- a friend has called for a battle meanwhile
        Show(box)
        for button, language in pairs(languages) do
            box:OnClick(button, function()
                Choose(language)
                Show(box)
            end)
        end
        box:OnClick("Lesson", function()
            box:Close()
            Lesson.Begin()
        end)
        box:Show("SignOut", Screen.IsOnline)
        box:OnClick("SignOut", function()
            box:Close()
            Screen.Ask(Game.Procedure.GameProcedure.Logout, TextId.SIGN_OUT_QUESTION)
        end)
        box:OnClick("Done", function() box:Close() end)
    end)
end

-- Whenever somebody comes to the fire. The first time it asks for the language.
function Settings.Greet(isAlone)
    if Preferences.Language ~= 0 then
        return Lesson.Offer(isAlone)
    end
    UIManager.ShowUI(LANGUAGE, MESSAGE, function(isOpen)
        if not isOpen then return end
        local box = Screen.Panel(LANGUAGE, UITools.FindSubPathObj(LANGUAGE, "Box"))
        for button, language in pairs(languages) do
            box:OnClick(button, function()
                Choose(language)
                UIManager.CloseUI(LANGUAGE, MESSAGE)
                Lesson.Offer(isAlone)
            end)
        end
    end)
end

return Settings
