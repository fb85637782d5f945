-- What the player chooses for this device: sounds and language.
local Settings = {}

local Preferences = Game.GlobeData.UserPreferenceData
local TextHelper = Game.TextHelper
local UIManager = Game.UI.UIManager
local UITools = Game.UI.UITools

local SETTINGS, LANGUAGE = "Prefab/Lobby/SettingsPanel", "Prefab/Lobby/LanguagePanel"
local MESSAGE = 6 -- the layer, which leaves all others as they are
local ON, OFF = 51045, 51046

local languages = {Chinese = 40, English = 10}                     -- by button, the system's numbers
local switches = {Music = "IsOpenMusic", Sound = "IsOpenSoundEffect"} -- by button

local function Choose(language)
    Preferences.Language = language
    Game.UI.DictionaryText.ShowAll()
end

local function Find(path)
    return UITools.FindSubPathObj(SETTINGS, path)
end

local function Show()
    for button, preference in pairs(switches) do
        local isOn = Preferences[preference]
        Find("Box/" .. button .. "/Chosen"):SetActive(isOn)
        Find("Box/" .. button .. "/Text"):GetComponent("UILabel"):SetText(TextHelper.GetStrDicByID(isOn and ON or OFF))
    end
    for button, language in pairs(languages) do
        Find("Box/" .. button .. "/Chosen"):SetActive(TextHelper.CurLanguage == language)
    end
end

function Settings.Open()
    UIManager.ShowUI(SETTINGS, MESSAGE, function(isOpen)
        if not isOpen then return end
        Show()
        for button, preference in pairs(switches) do
            UITools.AddListenClickEvent(Find("Box/" .. button), function()
                Preferences[preference] = not Preferences[preference]
                Show()
            end)
        end
        for button, language in pairs(languages) do
            UITools.AddListenClickEvent(Find("Box/" .. button), function()
                Choose(language)
                Show()
            end)
        end
        UITools.AddListenClickEvent(Find("Box/Done"), function()
            UIManager.CloseUI(SETTINGS, MESSAGE)
        end)
    end)
end

-- At the very first start.
function Settings.AskLanguage()
    UIManager.ShowUI(LANGUAGE, MESSAGE, function(isOpen)
        if not isOpen then return end
        for button, language in pairs(languages) do
            UITools.AddListenClickEvent(UITools.FindSubPathObj(LANGUAGE, "Box/" .. button), function()
                Choose(language)
                UIManager.CloseUI(LANGUAGE, MESSAGE)
            end)
        end
    end)
end

return Settings
