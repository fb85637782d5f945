-- Letters from the game's makers, with gifts.
local Mail = {}

local Awards = require("Awards")
local LuaNetwork = require("LuaNetwork")
local Screen = require("Screen")
local Toast = require("Toast")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil

local letters -- that the server told last; none before it did
local chosen  -- the guid of the one that is open

local function ShowLetter(screen, letter)
    screen:Show("Letter", letter and true or false)
    if not letter then return end
    screen:Text("Letter/Title", Screen.Told(letter.Title))
    screen:Text("Letter/Time", letter.CreateTime or "")
    screen:Text("Letter/Words/Text", Screen.Told(letter.Info))
    screen:Fill("Letter/Gifts", letter.AttatchItems, function(gift, item)
        Awards.Show(gift, "", item.ItemId, item.ItemNum)
    end)
    screen:Show("Letter/Take", letter.IsHaveAttachment)
    screen:Show("Letter/Delete", not letter.IsHaveAttachment)
    screen:OnAsk("Letter/Take", "ResponseGetMailAttachment", function()
        LuaNetwork.Send("LuaMsg_Client2Lobby_RequestGetMailAttachment", {MailGuid = letter.MailGuid})
    end)
    screen:OnAsk("Letter/Delete", "ResponseDeleteMail", function()
        LuaNetwork.Send("LuaMsg_Client2Lobby_RequestDeleteMail", {MailGuid = letter.MailGuid})
    end)
end

local function Read(letter)
    chosen = letter.MailGuid
    if not letter.IsRead then
        letter.IsRead = true
        LuaNetwork.Tell("LuaMsg_Client2Lobby_RequestReadMail", {MailGuid = letter.MailGuid})
    end
end

-- The one that was open, unless it has gone.
local function Chosen()
    for _, letter in ipairs(letters or {}) do
        if letter.MailGuid == chosen then return letter end
    end
    return letters and letters[1]
end

local function ShowLetters(screen)
    local open, hasGifts, hasRead = Chosen()
    if open then Read(open) end
    screen:Fill("List/Rows", letters or {}, function(row, letter)
        hasGifts = hasGifts or letter.IsHaveAttachment
        hasRead = hasRead or letter.IsRead and not letter.IsHaveAttachment
        row:Text("Title", Screen.Told(letter.Title))
        row:Text("Time", letter.CreateTime or "")
        row:Picture("Icon", letter.IsRead and "LetterOpen" or "Letter")
        row:Show("Gift", letter.IsHaveAttachment)
        row:Show("Chosen", letter == open)
        row:OnClick("", function()
            Read(letter)
            ShowLetters(screen)
            screen:Widget("Letter/Words", "UIScrollView"):ResetPosition()
        end)
    end)
    screen:Show("Empty", letters and #letters == 0 or false)
    screen:Show("TakeAll", hasGifts or false)
    screen:Show("ClearRead", hasRead or false)
    ShowLetter(screen, open)
end

local function Ask()
    LuaNetwork.Send("LuaMsg_Client2Lobby_RequestUserMailList")
end

Mail.Ask = Ask

function Mail.Open()
    Screen.Open("MailScreen", Ask, function(screen)
        screen:OnAsk("TakeAll", "ResponseGetMailAttachmentsQuickly", function()
            LuaNetwork.Send("LuaMsg_Client2Lobby_RequestGetMailAttachmentsQuickly")
        end)
        screen:OnAsk("ClearRead", "ResponseDeleteMailsQuickly", function()
            LuaNetwork.Send("LuaMsg_Client2Lobby_RequestDeleteMailsQuickly")
        end)
        ShowLetters(screen)
    end, "MailsChanged")
end

-- How many are unread or still hold a gift. Until the list has come, the server has only told whether there are any.
function Mail.Waiting()
    if not letters then
        return Data.IsReadAllMails() and 0 or 1
    end
    local count = 0
    for _, letter in ipairs(letters) do
        count = count + (letter.IsRead and not letter.IsHaveAttachment and 0 or 1)
    end
    return count
end

LuaNetwork.Listen("LuaMsg_Lobby2Client_ResponseUserMailList", function(message)
    letters = message.UserMails
    LuaRoot.OnEventListenByEventName("MailsChanged")
end)

-- A new one has come.
LuaNetwork.Hear("ResponseIsReadAllMails", function(message)
    if not message.IsReadAllMails then Ask() end
end)

-- Each change leaves another list.
for answer, isDone in pairs({ResponseDeleteMail = "IsDeleteSuccess", ResponseDeleteMailsQuickly = "IsDeleteSuccess",
    ResponseGetMailAttachment = "IsGetSuccess", ResponseGetMailAttachmentsQuickly = "IsGetSuccess"}) do
    LuaNetwork.Listen("LuaMsg_Lobby2Client_" .. answer, function(message)
        if not message[isDone] then
            Toast.Say(TextId.FAILED)
        end
        Ask()
    end)
end

return Mail
