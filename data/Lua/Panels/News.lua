-- What the launch has heard from the game's makers: it opens once for each new text.
local News = {}

local Data = Game.Lua.LuaDataUtil

local PANEL = "Prefab/Message/LaunchNewsPanel"
local SEEN = "SeenNotice"

local function Sum(text)
    local sum = #text
    for i = 1, #text do
        sum = (sum * 31 + text:byte(i)) % 1000000007
    end
    return sum
end

function News.Offer()
    local text = Data.GetNoticeTitle() .. Data.GetNoticeText()
    -- Newcomers have enough to read until they have fought.
    local isNewcomer = tonumber(Data.GetPlayerLevel()) <= 1 and tonumber(Data.GetPlayerExp()) == 0
    if text == "" or isNewcomer or Preferences.GetInt(SEEN, 0) == Sum(text) then return end
    Preferences.SetInt(SEEN, Sum(text))
    Preferences.Save()
    require("Moments").Tell(PANEL)
end

return News
