-- Talk with everybody, or with one friend.
local Chat = {}

local Friends = require("Friends")
local Routines = require("Routines")
local Screen = require("Screen")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil

local FRIEND_CHANNEL, WORLD_CHANNEL = 1, 2
local EVERYBODY = "0"  -- in place of a friend's guid
local MOST_LINES = 50
local PALE = 0.5 -- what is underway
local NEAR = 20 -- units from the end, where one still follows the talk
local ASK_AGAIN, LOOK_AGAIN = 3, 0.5 -- seconds: the server tells the world's lines only when asked

local chosen = EVERYBODY
local drafts = {} -- what he was writing, by guid: what was meant for a friend nobody else reads

local function FriendOf(guid)
    for _, friend in ipairs(Friends.List()) do
        if friend.FriendGuid == guid then return friend end
    end
end

-- The server may not have heard them yet.
local function AddOwnLinesUnderway(lines, guid)
    for _, text in ipairs(Screen.List(Data.GetChatUnderway(guid))) do
        lines[#lines + 1] = {text = text, isOwn = true, isUnderway = true, name = Data.GetUserAccountDataNickName()}
    end
    return lines
end

local function LinesOf(guid)
    local lines = {}
    if guid == EVERYBODY then
        for _, line in ipairs(Screen.List(Data.GetWorlddMsgs())) do
            local user = line.UserData
            lines[#lines + 1] = {text = line.ChatTxt, isOwn = line.IsMyself, name = user.Name, icon = user}
        end
        return AddOwnLinesUnderway(lines, guid)
    end
    local person = FriendOf(guid)
    local told = Data.GetChatInfo(guid)
    for _, line in ipairs(told and Screen.List(told) or {}) do
        lines[#lines + 1] = {text = line.text, isOwn = line.IsOwn, icon = person,
            name = line.IsOwn and Data.GetUserAccountDataNickName() or person and person.FriendName}
    end
    return AddOwnLinesUnderway(lines, guid)
end

-- Changes with each line, also with one's own, of which no event tells.
local function Newest()
    if chosen == EVERYBODY then
        local lines = Screen.List(Data.GetWorlddMsgs())
        return lines[1] and lines[#lines].LastChatId
    end
    local told = Data.GetChatInfo(chosen)
    local lines = told and Screen.List(told) or {}
    return lines[#lines]
end

local function HasNews(screen)
    return Newest() ~= screen.newest or #Screen.List(Data.GetChatUnderway(chosen)) ~= screen.underwayCount
end

local function ShowHead(sprite, icon)
    Data.ReplacePlayerIcon(sprite, icon.IconType, icon.IconId, icon.SocialIconUrl or "", icon.IconBgId, true)
end

local function ShowLines(screen)
    local all, last = LinesOf(chosen), {}
    for i = math.max(#all - MOST_LINES + 1, 1), #all do
        last[#last + 1] = all[i]
    end
    screen:Show("Talk/Empty", #last == 0)
    screen:Fill("Talk/Lines/Rows", last, function(row, line)
        local sprite = row:Widget("Head", "UISprite")
        if line.isOwn then
            Data.ReplaceMainPlayerIcon(sprite)
        elseif line.icon then
            ShowHead(sprite, line.icon)
        end
        row:Text("Name", line.name or "")
        row:Widget("Name", "UILabel"):SetColor(line.isOwn and Screen.GOLD or Screen.QUIET)
        row:Text("Text", (line.text:gsub("%s+", " "))) -- nobody fills the screen with empty rows
        row:Widget("Text", "UILabel").Alpha = line.isUnderway and PALE or 1
        row:Widget("Text", "UILabel"):PrintedSize() -- it takes its height before the lines are laid out
    end)
end

-- How far up the lines are that he reads, in units.
local function AboveEnd(screen)
    local y = screen:Find("Talk/Lines").LocalPosition.y
    screen.endOfTalk = screen.endOfTalk or y
    return screen.endOfTalk - y
end

local function GoToEnd(screen)
    local lines = screen:Widget("Talk/Lines", "UIScrollView")
    lines:Stop()
    lines:MoveRelative(Vector2(0, AboveEnd(screen)))
end

-- What comes meanwhile would push them away from him. It shows once he is back.
local function IsReadingAbove(screen)
    return screen.talk == chosen and AboveEnd(screen) > NEAR
end

local function Unread(guid)
    return #Screen.List(Data.GetUnreadChatInfo(guid))
end

local function ShowChannels(screen)
    local channels = {{FriendGuid = EVERYBODY}, unpack(Friends.List())}
    screen:Fill("List/Rows", channels, function(row, channel)
        local guid = channel.FriendGuid
        local isWorld, isChosen = guid == EVERYBODY, guid == chosen
        local unread = isWorld and 0 or Unread(guid)
        row:Text("Name", isWorld and Game.TextHelper.GetStrDicByID(TextId.WORLD) or channel.FriendName)
        row:Show("World", isWorld)
        row:Show("Head", not isWorld)
        if not isWorld then
            ShowHead(row:Widget("Head", "UISprite"), channel)
        end
        row:Show("Chosen", isChosen)
        row:Show("Badge", unread > 0)
        row:Text("Badge/Text", unread)
        row:OnClick("", function()
            chosen = guid
            Chat.Show(screen)
        end)
    end)
end

function Chat.Show(screen)
    if chosen ~= EVERYBODY and not FriendOf(chosen) then chosen = EVERYBODY end -- he isn't one any more
    if screen.writesTo ~= chosen then
        screen:Widget("Talk/Words", "UIInput").IsSelected = false
        screen.writesTo = chosen
        screen:Write("Talk/Words", drafts[chosen] or "")
    end
    if IsReadingAbove(screen) then return ShowChannels(screen) end
    Data.GetUnreaWorlddMsgs() -- they are read now
    screen.newest, screen.underwayCount = Newest(), #Screen.List(Data.GetChatUnderway(chosen))
    if chosen ~= EVERYBODY and Unread(chosen) > 0 then
        Data.ReadChatInfo(chosen)
    end
    ShowChannels(screen)
    ShowLines(screen)
    if screen.talk ~= chosen then
        screen.talk = chosen
        GoToEnd(screen)
    end
end

local function Send(screen)
    local words = screen:Written("Talk/Words")
    if words:match("%S") then
        Data.SendChat(chosen == EVERYBODY and WORLD_CHANNEL or FRIEND_CHANNEL, chosen, words)
        screen:Write("Talk/Words", "")
        drafts[chosen] = nil
        GoToEnd(screen)
        Chat.Show(screen)
        Data.RequestWorldChat()
    end
end

-- With a friend, with one who waits for an answer, or where one talked last.
function Chat.Open(friend)
    for _, each in ipairs(friend and {} or Friends.List()) do
        friend = friend or Unread(each.FriendGuid) > 0 and each
    end
    chosen = friend and friend.FriendGuid or chosen
    Screen.Open("ChatScreen", Friends.Ask, function(screen)
        screen:Hint("Talk/Words", TextId.SAY_SOMETHING)
        screen:OnLeave("Talk/Words", function(words) drafts[screen.writesTo] = words end)
        screen:OnClick("Talk/Send", function() Send(screen) end)
        screen:OnSubmit("Talk/Words", function()
            Send(screen)
            screen:Widget("Talk/Words", "UIInput").IsSelected = true -- he may have more to say
        end)
        Chat.Show(screen)
        if not screen.isAsking then
            screen.isAsking = true
            Routines.Start(function()
                local waited = ASK_AGAIN
                while not IsNil(screen.node) and screen.node.IsActive do
                    if waited >= ASK_AGAIN then
                        Data.RequestWorldChat()
                        waited = 0
                    end
                    if HasNews(screen) and not IsReadingAbove(screen) then
                        Chat.Show(screen)
                    end
                    Routines.Wait(LOOK_AGAIN)
                    waited = waited + LOOK_AGAIN
                end
                screen.isAsking = false
            end)
        end
    end, "FriendsChanged", "FriendChannelMsgItem_GetNewMsgs", "WorldChannelMsgItem_GetNewMsgs")
end

LuaRoot.AddListener("SignsOut", function() drafts, chosen = {}, EVERYBODY end)

-- From friends alone: nobody could read what others have said before they left.
function Chat.Waiting()
    local count = 0
    for _, friend in ipairs(Friends.List()) do
        count = count + Unread(friend.FriendGuid)
    end
    return count
end

return Chat
