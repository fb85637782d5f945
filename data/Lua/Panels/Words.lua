-- What the player can shout or show in battles, and what stands where on the wheel.
local Words = {}

local LuaNetwork = require("LuaNetwork")
local Screen = require("Screen")
local Tables = Game.Table.TableManager

local PLACES = {"Right", "Up", "Left", "Down"} -- as the battle's wheel numbers them, from 0
local AS_TEXT = 2                              -- a ShowType of CommunicationCard

local owned = {}  -- the server's records
local place = 0   -- the chosen one

local function ShowCard(view, id)
    local row = id and Tables.GetCommunicationCardByID(id, 0)
    local isText = row and row.ShowType == AS_TEXT
    view:Show("Text", isText or false)
    view:Show("Icon", row and not isText or false)
    if isText then
        view:Say("Text", row.ShowNameId)
    elseif row then
        view:Picture("Icon", row.Icon)
    end
end

local function Show(screen)
    local onWheel = {}
    for _, record in ipairs(owned) do
        onWheel[record.CardIndex] = record.CardId
    end
    for i, name in ipairs(PLACES) do
        local view = screen:Part("Wheel/" .. name)
        ShowCard(view, onWheel[i - 1])
        view:Show("Chosen", i - 1 == place)
        view:OnClick("", function()
            place = i - 1
            Show(screen)
        end)
    end
    screen:Fill("List/Words", owned, function(cell, record)
        cell:Picture("", onWheel[place] == record.CardId and "RowChosen" or "Row")
        ShowCard(cell, record.CardId)
        cell:Show("OnWheel", record.CardIndex >= 0)
        cell:OnChoose("", "SetCommunicationList_Response", function()
            LuaNetwork.Tell("LuaMsg_Client2Lobby_SetCommunicationList_Request",
                {CardId = record.CardId, CardIndex = place})
        end)
    end)
end

function Words.Ask()
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetCommunicationList_Request")
end

function Words.Has(cardId)
    for _, record in ipairs(owned) do
        if record.CardId == cardId then return true end
    end
    return false
end

function Words.Open()
    Screen.Open("WordsScreen", Words.Ask, Show, "LuaMsg_Lobby2Client_GetCommunicationList_Response")
end

LuaNetwork.Listen("LuaMsg_Lobby2Client_GetCommunicationList_Response", function(message)
    owned = message.CommunicationList
    table.sort(owned, function(a, b) return a.CardId < b.CardId end)
end)

LuaNetwork.Listen("LuaMsg_Lobby2Client_SetCommunicationList_Response", function(message)
    Screen.Sound(message.Type == 0 and Screen.GAIN or Screen.REFUSED)
    Words.Ask()
end)

return Words
