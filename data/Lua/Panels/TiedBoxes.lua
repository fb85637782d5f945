-- Boxes that battles bring, tied with knots. One at a time is being untied; crystals cut the knots at once.
local TiedBoxes = {}

local BoxOpening = require("BoxOpening")
local LuaNetwork = require("LuaNetwork")
local Routines = require("Routines")
local Screen = require("Screen")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager
local TextHelper = Game.TextHelper

local BEING_UNTIED, READY = 1, 2 -- states; others wait
local HOUR, ASK_AGAIN = 3600, 5 -- seconds

local boxes = {} -- as the server tells them
local NEW = "NewBox" -- a preference for each place whose box he hasn't seen
local NO_PLACE = -2 -- what the server says in place of a new one's
local news       -- what the last battle brought: a box, or false when there was no place for it

-- Each with its id, row, state, and item.
function TiedBoxes.All()
    return boxes
end

-- How many he has of that kind.
function TiedBoxes.Count(itemId)
    local count = 0
    for _, box in ipairs(boxes) do
        count = count + (box.item == itemId and 1 or 0)
    end
    return count
end

function TiedBoxes.Waiting()
    local count = 0
    for _, box in ipairs(boxes) do
        count = count + ((box.state == READY or TiedBoxes.IsNew(box)) and 1 or 0)
    end
    return count
end

function TiedBoxes.Ask()
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetTimeBoxInfo_Request")
end

-- What the last battle brought, once the server has told: a box, false if there was no place for it, or nothing.
function TiedBoxes.News()
    return news
end
LuaRoot.AddListener("MainUIPanel_AllUserReady", function() news = nil end)

-- Until it is untied, also while the device sleeps.
local function SecondsLeft(box)
    return math.max(math.ceil(box.readyAt - Clock.RealtimeWithSleep), 0)
end

-- What stands below its picture: the time that is left, if any.
function TiedBoxes.State(box)
    if box.state == READY then return TextHelper.GetStrDicByID(TextId.OPEN_IT) end
    if box.state == BEING_UNTIED then
        local seconds = SecondsLeft(box)
        return seconds < HOUR and TextHelper.GetFromatTimeMMSS(seconds) or TextHelper.GetFormatTimeHHMMSS(seconds)
    end
    return ""
end

local function SetNew(place, isNew)
    Preferences.SetInt(NEW .. place, isNew and 1 or 0)
    Preferences.Save()
end

-- Once he has looked at it, it is no news. The server tells of it only once.
function TiedBoxes.IsNew(box)
    return Preferences.GetInt(NEW .. box.id, 0) == 1
end
function TiedBoxes.Look(box)
    SetNew(box.id, false)
end

local function SetState(box, state)
    LuaNetwork.Send("LuaMsg_Client2Lobby_SetTimeBoxInfo_Request", {BoxIndex = box.id, State = state})
end

-- The details beside the chosen one, and what can be done with it.
function TiedBoxes.ShowDetails(view, box)
    local isAnyBeingUntied = false
    for _, other in ipairs(boxes) do
        isAnyBeingUntied = isAnyBeingUntied or other.state == BEING_UNTIED
    end
    local isTied = box.state ~= BEING_UNTIED and box.state ~= READY
    local way = isAnyBeingUntied and TextId.ONE_AT_A_TIME or TextId.MINUTES_TO_UNTIE
    view:Text("Count", isTied and TextHelper.GetStrDicByID(way, box.row.BoxTime)
        or TiedBoxes.State(box))
    view:Show("Do", true)
    view:Say("Do/Text", box.state == READY and TextId.OPEN or isTied and TextId.UNTIE or TextId.CUT)
    local price = box.state == BEING_UNTIED and box.row.Price or nil
    view:Price("Do", "Crystal", price)
    view:Enable("Do", not (isTied and isAnyBeingUntied) and (not price or tonumber(Data.GetPlayerDiamond()) >= price))
    view:OnAsk("Do", box.state == READY and "ResponseOpenSupplyBox" or "SetTimeBoxInfo_Response", function()
        if box.state == READY then
            BoxOpening.Open(box.item, box.key)
            TiedBoxes.Ask()
        else
            SetState(box, isTied and BEING_UNTIED or READY)
        end
    end, price and TextId.CUT_QUESTION, price)
end

-- Once a second, as long as there is one to wait for. Who comes back late may find the line dead.
local function CountDown(box)
    local untied = boxes
    while untied == boxes do
        local isOver = SecondsLeft(box) == 0
        if isOver then TiedBoxes.Ask() end
        Routines.Wait(isOver and ASK_AGAIN or 1)
        LuaRoot.OnEventListenByEventName("TiedBoxesChanged")
    end
end

LuaNetwork.Listen("LuaMsg_Lobby2Client_GetTimeBoxInfo_Response", function(message)
    boxes = {}
    if message.ResultNewBoxIndex >= 0 then SetNew(message.ResultNewBoxIndex, true) end
    for i, record in ipairs(message.TimeBoxList) do
        local row = Tables.GetTimeBoxByID(record.BoxKey, 0)
        boxes[i] = {id = record.BoxIndex, key = record.BoxKey, row = row, item = tonumber(row.BoxLv), state = record.State,
            readyAt = Clock.RealtimeWithSleep + (tonumber(record.OpenTime) or 0)}
    end
    for _, box in ipairs(boxes) do
        if box.id == message.ResultNewBoxIndex then news = box end
    end
    if message.ResultNewBoxIndex == NO_PLACE then news = false end
    table.sort(boxes, function(a, b) return a.id < b.id end)
    LuaRoot.OnEventListenByEventName("TiedBoxesChanged")
    for _, box in ipairs(boxes) do
        if box.state == BEING_UNTIED then Routines.Start(CountDown, box) end
    end
end)

LuaNetwork.Listen("LuaMsg_Lobby2Client_SetTimeBoxInfo_Response", function(message)
    Screen.Sound(message.Type == 0 and Screen.GAIN or Screen.REFUSED)
    TiedBoxes.Ask()
end)

return TiedBoxes
