-- Friends, who wants to be one, and who could.
local Friends = {}

local LuaNetwork = require("LuaNetwork")
local Routines = require("Routines")
local Screen = require("Screen")
local Toast = require("Toast")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil

local STATES = {[0] = TextId.AWAY, TextId.AT_CAMP, TextId.GETTING_READY, TextId.IN_BATTLE}
local EMPTY = {Friends = TextId.NO_FRIENDS, Requests = TextId.NO_REQUESTS, Find = TextId.NOBODY_FOUND}
local ANSWERS = {[0] = TextId.ONESELF, TextId.FRIENDS_ALREADY, TextId.REQUEST_SENT} -- to a request

local SEEK_AGAIN = 3 -- seconds

local lists = {Friends = {}, Requests = {}} -- of LuaMsg_FriendInfo, by page; Find comes with the first search
local hasRequests = false
local sought -- the name that was asked for last; "" finds a few who could become friends
local seeking -- the routine that asks

local function Send(name, message)
    LuaNetwork.Send("LuaMsg_Client2Lobby_" .. name, message)
end

local function Tell(name, message)
    LuaNetwork.Tell("LuaMsg_Client2Lobby_" .. name, message)
end

-- Asks somebody to be one. Where both have asked, they are.
function Friends.Add(guid)
    Tell("RequestAddfriend",
        {FriendGuid = guid, VerificationInfo = Game.TextHelper.GetStrDicByID(TextId.FRIEND_REQUEST)})
end

local function Ask()
    Send("RequestFriendList")
    Send("RequestFriendRequestList")
end

local function ShowButton(row, path, text, func)
    row:Show(path, func and true or false)
    if func then
        row:Say(path .. "/Text", text)
        row:OnClick(path, func)
    end
end

-- Which tells the server about somebody, after a question to the player if need be.
local function ShowChoice(row, path, text, person, request, answer, ...)
    ShowButton(row, path, text, function() end)
    row:OnChoose(path, answer, function() Tell(request, {FriendGuid = person.FriendGuid}) end, ...)
end

-- What can be done with somebody, by page: two buttons.
local pages = {
    Friends = function(row, person)
        local hasNews = Data.GetFrdisHaveNews(person.FriendGuid)
        ShowButton(row, "First", TextId.CHAT, function() require("Chat").Open(person) end)
        row:Show("First/Badge", hasNews)
        row:Text("First/Badge/Text", hasNews and #Screen.List(Data.GetUnreadChatInfo(person.FriendGuid)) or "")
        ShowChoice(row, "Second", TextId.REMOVE, person, "RequestUnfriend", "ResponseUnfriend",
            TextId.REMOVE_FRIEND_QUESTION, person.FriendName)
    end,
    Requests = function(row, person)
        ShowChoice(row, "First", TextId.ACCEPT, person, "RequestAgreeToAddFriend", "ResponseAgreeToAddFriend")
        ShowChoice(row, "Second", TextId.REFUSE, person, "RequestRefuseToAddFriend", "ResponseRefuseToAddFriend")
    end,
    Find = function(row, person)
        ShowButton(row, "First")
        ShowButton(row, "Second", TextId.ADD, not person.isAsked and function()
            Friends.Add(person.FriendGuid)
            person.isAsked = true -- until the next search, or until he is one
            row:Show("Second", false)
        end)
    end,
}

local function ShowPerson(row, person)
    local rank = require("RankSteps").At(person.FriendScore)
    row:Text("Name", person.FriendName or "")
    row:Say("State", Friends.TextOfState(person.FriendState))
    row:Say("Rank", rank.NameDic)
    row:Picture("Shield", rank.Icon)
    Data.ReplacePlayerIcon(row:Widget("Head", "UISprite"), person.IconType, person.IconId, person.SocialIconUrl or "",
        person.IconBgId, true)
end

-- Who finds nobody looks again: somebody may come a moment later.
local function Search(screen)
    sought = screen:Written("Search/Name")
    if seeking then Routines.Stop(seeking) end
    seeking = Routines.Start(function()
        repeat
            Send("RequestSearchfriend", {FriendName = sought})
            Routines.Wait(SEEK_AGAIN)
        until IsNil(screen.node) or screen.tab ~= "Find" or #(lists.Find or {}) > 0
    end)
end

local function FindFriend(guid)
    for _, friend in ipairs(lists.Friends) do
        if friend.FriendGuid == guid then return friend end
    end
end

local function ShowPage(screen, name)
    if name == "Find" and screen.isTurning then Search(screen) end
    local people = lists[name] or {}
    screen:Show("Search", name == "Find")
    screen:Show("All", name == "Requests" and #people > 1)
    screen:Show("Empty", lists[name] and #people == 0 or false)
    screen:Say("Empty", name == "Find" and sought == "" and TextId.NOBODY_ELSE or EMPTY[name])
    screen:Fill("List/Rows", people, function(row, person)
        local friend = name == "Find" and FindFriend(person.FriendGuid) -- since he was found
        if friend then
            person.isAsked = false
            person = friend
        end
        ShowPerson(row, person)
        row:OnClick("", function() require("Profile").Open(person.FriendGuid) end)
        row:Show("First/Badge", false)
        pages[friend and "Friends" or name](row, person)
    end)
    screen:Show("Tabs/Requests/Badge", #lists.Requests > 0)
    screen:Text("Tabs/Requests/Badge/Text", #lists.Requests)
end

local function OnAnswerAll(screen, path, request, answer)
    screen:OnChoose(path, answer, function()
        local guids = {}
        for i, person in ipairs(lists.Requests) do
            guids[i] = person.FriendGuid
        end
        Tell(request, {RequestGuids = guids})
    end)
end

function Friends.Open()
    Screen.Open("FriendsScreen", Ask, function(screen)
        screen:Hint("Search/Name", TextId.NAME)
        screen:OnClick("Search/Go", function() Search(screen) end)
        screen:OnSubmit("Search/Name", function() Search(screen) end)
        OnAnswerAll(screen, "All/Accept", "RequestAgreeAllFriendRequest", "ResponseAgreeAllFriendRequest")
        OnAnswerAll(screen, "All/Refuse", "RequestRefuseAllFriendRequest", "ResponseRefuseAllFriendRequest")
        screen:Tabs({"Friends", "Requests", "Find"}, function(name) ShowPage(screen, name) end)
    end, "FriendsChanged", "FriendChannelMsgItem_GetNewMsgs", "GlobalControl_SetFriendMsgNum")
end

-- Requests. Of unread lines the chat tells.
function Friends.Waiting()
    return math.max(#lists.Requests, hasRequests and 1 or 0)
end

-- Whoever is there, by that field, stands before all others. Else they keep the order in which the server told them.
function Friends.SortByState(people, field)
    for i, person in ipairs(people) do
        person.place = person.place or i
    end
    table.sort(people, function(a, b)
        local isAThere, isBThere = a[field] > 0, b[field] > 0
        if isAThere ~= isBThere then return isAThere end
        return a.place < b.place
    end)
end

function Friends.TextOfState(state)
    return STATES[state] or STATES[0]
end

-- For other screens: those told last, and a fresh list.
function Friends.List()
    return lists.Friends
end
Friends.Ask = Ask

local function Change(page, people)
    lists[page] = people
    LuaRoot.OnEventListenByEventName("FriendsChanged")
end

local function Listen(name, func)
    LuaNetwork.Listen("LuaMsg_Lobby2Client_" .. name, func)
end

Listen("ResponseFriendList", function(message)
    hasRequests = message.IsHaveFriendRequest
    Friends.SortByState(message.Friends, "FriendState")
    Change("Friends", message.Friends)
end)
Listen("ResponseFriendRequestList", function(message)
    hasRequests = #message.Friends > 0
    Change("Requests", message.Friends)
end)
Listen("ResponseSearchfriend", function(message) Change("Find", message.SearchFriends) end)
Listen("ResponseAddfriend", function(message) Toast.Say(ANSWERS[message.Result]) end)
Listen("ResponseIsHaveFriendRequest", function(message)
    hasRequests = message.IsHaveFriendRequest
    Send("RequestFriendRequestList")
end)
Listen("UpdateFriendsState", function(message)
    for _, change in ipairs(message.FriendState) do
        for _, person in ipairs(lists.Friends) do
            if person.FriendGuid == change.Guid then
                person.FriendState = change.State
            end
        end
    end
    Friends.SortByState(lists.Friends, "FriendState")
    Change("Friends", lists.Friends)
end)
for _, answer in ipairs({"ResponseUnfriend", "ResponseAgreeToAddFriend", "ResponseRefuseToAddFriend",
    "ResponseAgreeAllFriendRequest", "ResponseRefuseAllFriendRequest"}) do
    Listen(answer, Ask)
end

return Friends
