-- A lobby server for the tests of screens: it answers the scripts' messages with the longest that players may see.
local SampleLobby = {}

local LuaNetwork = require("LuaNetwork")

local isAtFire = true

-- What each scene has can be shown, unless the player has left the fire.
Game.Scene.SceneManager = {Instance = function()
    return {IsOnBattleScene = function() return true end, IsOnLobbyScene = function() return isAtFire end}
end}

function SampleLobby.SetAtFire(answer) isAtFire = answer == "yes" end

local hearing = 0 -- listeners
for name, change in pairs({AddListener = 1, RemoveListener = -1}) do
    local func = LuaRoot[name]
    LuaRoot[name] = function(...)
        hearing = hearing + change
        func(...)
    end
end
local heardBefore

-- Whether as many listen as when it was asked first.
function SampleLobby.ExpectSameListeners()
    heardBefore = heardBefore or hearing
    assert(hearing == heardBefore, hearing .. " listen in place of " .. heardBefore)
end

local NAME = "追月亮的大狐狸和小水獭们" -- as long as names may be
local OTHER_SCRIPTS = {"صياد الليل", "שומר האש", "ผู้พิทักษ์ไฟ", "हिन्दी शिकारी", "🔥🐺 Oak 😀"}

local function People(count, isForTeam, before)
    local people = {}
    for i = 1, count do
        local person = {FriendGuid = tostring((before or 0) + i), FriendName = OTHER_SCRIPTS[i - 1] or NAME, IconType = 1, IconId = 9 + i % 8, IconBgId = 1 + i % 2}
        person[isForTeam and "State" or "FriendState"] = i % 4
        person[isForTeam and "Lv" or "FriendLevel"] = 30
        person.FriendScore = not isForTeam and 3000 - i * 150 or nil
        people[i] = person
    end
    return people
end

local function Team(count)
    local team = {}
    for i = 1, count do
        team[i] = {MemberGuid = i == 1 and "77" or tostring(i), FriendName = NAME, MemberState = i % 2 == 0, SkinId = i % 4 + 1,
            TribeSkinIds = i > 1 and {2 * i - 1} or {}}
    end
    return team
end

local function Rank(place)
    return {Guid = tostring(place), IsMyself = place == 3, Rank = place, Score = 12800 - place * 900, Name = NAME,
        IconType = 1, IconId = 9 + place % 8, IconBgId = 1 + place % 2}
end

local function Ranks(count)
    local ranks = {}
    for i = 1, count do
        ranks[i] = Rank(i)
    end
    return ranks
end

local letters = {
    {MailGuid = "1", CreateTime = "2026-12-23 20:15", Title = "51321", Info = "51322", IsHaveAttachment = true,
        AttatchItems = {{ItemId = 10001, ItemNum = 12000}, {ItemId = 10002, ItemNum = 300}, {ItemId = 40002, ItemNum = 1},
            {ItemId = 10003, ItemNum = 340}, {ItemId = 30001, ItemNum = 12}, {ItemId = 30002, ItemNum = 3}}},
    {MailGuid = "2", CreateTime = "2026-12-22 08:00", Title = "51321", Info = string.rep("All is well at the fire. ", 40),
        IsRead = true},
    {MailGuid = "3", CreateTime = "2026-12-21 08:00", Title = "51321", Info = "51322"},
}

local function Cards()
    local cards = {}
    for i, id in ipairs({1, 2, 3, 11, 12, 13, 15}) do
        cards[i] = {CardGuid = tostring(id), CardId = id, CardLevel = i % 4, CardExp = 9 * i}
    end
    return cards
end

local function Sentences()
    local sentences = {}
    for i, id in ipairs({1, 2, 3, 11, 4, 5, 6, 7, 8, 12, 13, 14, 15, 16}) do
        sentences[i] = {CardId = id, CardIndex = i <= 4 and i - 1 or -1}
    end
    return sentences
end

local function Titles()
    local titles = {}
    for id = 1, 8 do
        titles[id] = {TagId = id, TagIndex = id - 1, GetTime = 0, IsUsing = id <= 3}
    end
    return titles
end

-- One list for each fact.
local function Battles()
    local battles = {}
    for name, facts in pairs({Mode = {12, 17, 15}, Time = {"2026-12-24 11:40\n" .. NAME .. ", " .. NAME, "2026-12-23 20:15",
        "2026-12-22 19:20\nOak x2, Ash"}, UseTribe = {1, 2, 3, 4},
        KillCount = {12, 0, 3}, Rank = {1, 24, 4}, ChangeScore = {24, -24, 0}}) do
        local list = {}
        for i = 1, 20 do list[i] = facts[(i - 1) % #facts + 1] end
        battles["BattleRecord" .. name] = list
    end
    return battles
end

local season = {PlayCount = 12345, AceCount = 1234, KillCount = 23456, RankOverlay = 200000, SurviveOverlay = 3000000,
    DodgeCount = 99999, GetResOverlay = 500000, SacrificeCount = 12345}
local player = {PlayerGuid = "77", PlayerName = NAME, PlayerSex = 1, Lv = 3, Exp = 120, Likes = 123456, IconType = 1, IconId = 10,
    IconBgId = 2, SelfIntroduction = "", AllSeasonsData = {season}, TribeSkinIds = {7}}

local answers = {
    GetTalentCardList_Request = {"GetTalentCardList_Response", {CardList = Cards()}},
    GetCardGroup_Request = {"GetCardGroup_Response", {CardGroup1 = {2, 11, 13, 15}}},
    GetOwnTribeList_Request = {"GetOwnTribeList_Response", {OwnList = {1, 2}}},
    GetSkinId_Request = {"GetSkinId_Response", {TribeId = 1}},
    GetTribeSkinList_Request = {"GetTribeSkinList_Response", {TribeSkinList = {{SkinId = 1, IsUsing = true}}}},
    GetCommunicationList_Request = {"GetCommunicationList_Response", {CommunicationList = Sentences()}},
    GetTimeBoxInfo_Request = {"GetTimeBoxInfo_Response", {ResultNewBoxIndex = 3, TimeBoxList = {
        {BoxIndex = 0, BoxKey = 3, OpenTime = "6543", State = 1}, {BoxIndex = 1, BoxKey = 2, OpenTime = "0", State = 2},
        {BoxIndex = 3, BoxKey = 1, OpenTime = "0", State = 0}}}},
    GetPlayerInfo_Request = {"GetPlayerInfo_Response", player},
    GetPlayerBattleRecords_Request = {"GetPlayerBattleRecords_Response", Battles()},
    GetNewCardID_Request = {"GetNewCardID_Response", {GetNewCardID = {12, 15}}},
    GetTagInfo_Request = {"GetTagInfo_Response", {TagIdList = Titles()}},
    GetPlayerIconFrameList_Request = {"GetPlayerIconFrameList_Response",
        {PlayerIconFrameList = {{IconFrameId = 1}, {IconFrameId = 2, IsUsing = true}}}},
    RequestUserMailList = {"ResponseUserMailList", {UserMails = letters}},
    RequestFriendList = {"ResponseFriendList", {Friends = People(9), IsHaveFriendRequest = true}},
    RequestFriendRequestList = {"ResponseFriendRequestList", {Friends = People(3)}},
    RequestSearchfriend = {"ResponseSearchfriend", {SearchFriends = People(5, false, 100)}},
    CreateTeam_Request = {"CreateTeam_Response", {IsSuccess = true, TeamInfo = Team(5)}},
    GetTeamFriendList_Request = {"LuaMsg_Client2Lobby_GetTeamFriendList_Response", {FirendList = People(9, true)}},
    LevelUpCard_Request = {"LevelUpCard_Response", {levelUpResult = true, CardId = 1, CardLevel = 4}},
    SynthesisCard_Request = {"SynthesisCard_Response", {SynResult = true, CardId = 14, CardLevel = 1}},
    BuyTribe_Request = {"BuyTribe_Response", {BuyState = 0, TribeType = 3}},
    SetCardGroupInfo_Request = {"SetCardGroupInfo_Response", {Type = 0}},
    SetTimeBoxInfo_Request = {"SetTimeBoxInfo_Response", {Type = 0}},
    SetCommunicationList_Request = {"SetCommunicationList_Response", {Type = 0}},
    BuySupplyBox_Request = {"BuySupplyBox_Response", {Result = 0}},
    RequestRankList = {"ResponseRankList", {RankList = Ranks(50), MyRankInfo = Rank(3), RankPlayerNum = 12345}},
}

local sent, held = {}, nil -- how often each was asked; answers, as long as they are held back
local last = {}            -- the last question of each name, without what all names begin with

function LuaNetwork.Send(name, message)
    pb.Encode(name, message or {}) -- it has to be one
    sent[name] = (sent[name] or 0) + 1
    last[name:match("Client2Lobby_(.+)")] = message or {}
    if held then
        held[#held + 1] = function() LuaNetwork.Send(name, message) end
        return
    end
    player.PlayerGuid = message and message.PlayerGuid or player.PlayerGuid
    local answer = answers[name:match("Client2Lobby_(.+)")]
    if answer then
        local isWhole = answer[1]:find("LuaMsg")
        local bytes, id = pb.Encode(isWhole and answer[1] or "LuaMsg_Lobby2Client_" .. answer[1], answer[2])
        LuaNetwork.ReceiveLobbyMessage(id, {ReadBuffer = function() return bytes end})
    end
end

function LuaNetwork.Tell(name, message)
    LuaNetwork.Send(name, message)
    return message
end

function LuaNetwork.IsSignedIn() return true end

-- What the player has: "id:level:copies" of each card, and the ids of words.
function SampleLobby.OwnCards(text)
    local cards = {}
    for id, level, copies in text:gmatch("(%d+):(%d+):(%d+)") do
        cards[#cards + 1] = {CardGuid = id, CardId = tonumber(id), CardLevel = tonumber(level), CardExp = tonumber(copies)}
    end
    answers.GetTalentCardList_Request[2].CardList = cards
end
function SampleLobby.KnowWords(text)
    local words = {}
    for id in text:gmatch("%d+") do
        words[#words + 1] = {CardId = tonumber(id), CardIndex = -1}
    end
    answers.GetCommunicationList_Request[2].CommunicationList = words
end

-- This one isn't a script's own message.
function Game.Lua.LuaDataUtil.SendMsgRequestSellItem(id, count)
    last.RequestSellItem = {ItemId = id, ItemCount = count}
end

-- "Name", or "Name Field value". What was asked is forgotten.
function SampleLobby.ExpectAsked(text)
    local name, field, value = text:match("(%S+) ?(%S*) ?(%S*)")
    local question = last[name]
    last[name] = nil
    assert(question, name .. " was not asked")
    assert(field == "" or tostring(question[field]) == value, name .. " asks for " .. field .. " " .. tostring(question[field]))
end
function SampleLobby.ExpectNotAsked(text)
    local name = text:match("%S+")
    assert(not last[name], name .. " was asked without a question to the player")
end

-- What the next improvement leaves of a card: its id, level and copies.
function SampleLobby.LeaveCard(text)
    local id, level, copies = text:match("(%d+) (%d+) (%d+)")
    answers.LevelUpCard_Request[2] = {levelUpResult = true, CardId = tonumber(id), CardLevel = tonumber(level),
        CardExp = tonumber(copies)}
end

-- No tied box is being untied.
function SampleLobby.TieBoxes()
    for _, box in ipairs(answers.GetTimeBoxInfo_Request[2].TimeBoxList) do box.State = 0 end
end

function SampleLobby.Invite()
    local bytes, id = pb.Encode("LuaMsg_Lobby2Client_ReceivedTeamInvite_Response", {battleType = 13, SendResult = 0,
        InviteFriendInfo = {SendInviteGuid = "5", SendInviteName = NAME}})
    LuaNetwork.ReceiveLobbyMessage(id, {ReadBuffer = function() return bytes end})
end

-- The server says so by itself.
local function Tell(name, message)
    local bytes, id = pb.Encode("LuaMsg_Lobby2Client_" .. name, message)
    LuaNetwork.ReceiveLobbyMessage(id, {ReadBuffer = function() return bytes end})
end
function SampleLobby.Say(name)
    Tell(name, {})
end
-- Who was found first becomes a friend, or is one no more.
function SampleLobby.ChangeFriends(text)
    local friends = answers.RequestFriendList[2].Friends
    if text == "more" then
        table.insert(friends, answers.RequestSearchfriend[2].SearchFriends[1])
    else
        table.remove(friends)
    end
    Tell(text == "more" and "ResponseAgreeToAddFriend" or "ResponseUnfriend", {})
end
function SampleLobby.Refuse(name)
    Tell(name, {ResultCode = 1})
end

-- Over a new connection.
function SampleLobby.ShakeHands()
    LuaRoot.OnEventListenByEventName("LuaMsg_Lobby2Client_ShakeHandsRet")
end
function SampleLobby.SignIn()
    SampleLobby.ShakeHands()
    LuaRoot.OnEventListenByEventName("SignedIn")
end

function SampleLobby.HoldAnswers()
    sent, held = {}, {}
end

-- It was asked this once, and answers now.
function SampleLobby.AnswerOnce(name)
    assert(sent[name] == 1 and #held == 1, name .. " was asked " .. (sent[name] or 0) .. " times")
    local answer = held[1]
    held = nil
    answer()
end

-- One after the other.
function SampleLobby.AnswerAll()
    local all = held
    held = nil
    for _, answer in ipairs(all) do answer() end
end

-- A guide asks for its panel, and is over before that comes.
function SampleLobby.BreakOffGuide()
    local GuidePanels = require("GuidePanels")
    GuidePanels.isAlone = true
    GuidePanels.Open(function() error("it is over") end)
    GuidePanels.Close()
end
-- Of two things that the next one shows the first is over before the panel comes.
function SampleLobby.Guide()
    for _, isShown in ipairs({true, false}) do
        LuaRoot.OnEventListenByEventName("UI_GuideEvent_ShowBlackBox", isShown)
    end
    LuaRoot.OnEventListenByEventName("UI_GuideEvent_ShowFullScreenMaskUI", true)
end

-- The open letter is cleared.
function SampleLobby.ClearLetter()
    table.remove(letters, 1)
    LuaNetwork.Send("LuaMsg_Client2Lobby_RequestUserMailList")
end

-- The player calls for tribes, and his line is cut meanwhile.
function SampleLobby.Call()
    sent = {}
    require("Match").Start(13)
end

function SampleLobby.Reconnect()
    LuaRoot.OnEventListenByEventName("SignedIn")
    assert(sent.LuaMsg_Client2Lobby_RequestMatch == 2, "he calls no more")
end

local function Settlement()
    local records = {}
    for i = 1, 5 do
        records[i] = {UserGuid = tostring(i), UserName = NAME, EliminateTribeNum = 12, AddScore = 120, Score = 1450,
            AddGold = 1200, IconType = 1, IconId = 9 + i, IconBgId = 2}
    end
    return {Rank = 24, AddExp = 1200, OldLevel = 1, OldExp = 0, CurLevel = 4, CurExp = 250,
        PlayerSettlementDataList = records}
end

-- The next routine runs through without any wait; those that it starts take their time.
local function HurryNextRoutine()
    local Routines = require("Routines")
    local start, wait, now = Routines.Start, Routines.Wait, Routines.Now
    Routines.Start = function(play, ...)
        local time = now()
        Routines.Wait = function() time = time + 1 end
        Routines.Now = function() return time end
        Routines.Start = function(...)
            Routines.Start, Routines.Wait = start, wait
            return start(...)
        end
        play(...)
        Routines.Start, Routines.Wait, Routines.Now = start, wait, now
        return {}
    end
end

-- What isn't opened by the function Open of its script.
local others = {}

function others.Lobby()
    local path, POP_UP = "Prefab/Lobby/LobbyPanel", 3
    Game.UI.UIManager.ShowUI(path, POP_UP, function()
        local content = Game.UI.UITools.FindSubPathObj(path, "Content")
        content.Parent:GetComponent("LobbyPanel").IsEnabled = false -- which waits for the launch
        content:SetActive(true)
        require("Lobby").Show(content, true)
    end)
end

function others.Register()
    Game.UI.UIManager.ShowUI("Prefab/Login/RegisterPanel", 1)
end

function others.Friend()
    player.SelfIntroduction = "I hunt at night, and whoever comes along shares what we catch."
    require("Profile").Open("5")
end

function others.Team()
    require("TeamScreen").Open(13)
end

function others.BoxOpening()
    HurryNextRoutine()
    require("BoxOpening").Open(30002)
    LuaRoot.OnEventListenByEventName("NewBoxOpenPanel_UpdateSupplyBoxCrad")
end

function SampleLobby.Buy()
    require("Cards")
    require("Tribes")
    LuaNetwork.Send("LuaMsg_Client2Lobby_LevelUpCard_Request", {CardId = 1})
    LuaNetwork.Send("LuaMsg_Client2Lobby_SynthesisCard_Request", {CardId = 14, SynType = 1, SynNum = 1})
    LuaNetwork.Send("LuaMsg_Client2Lobby_BuyTribe_Request", {TribeId = 3, BuyType = 0})
end

function SampleLobby.Open(script)
    if script == "BattleResult" then
        HurryNextRoutine()
        return require(script).Show(Settlement())
    end
    local arguments = {Match = {13}, Season = {2500, 1300}, Levels = {12}}
    require("Screen").IsOnline = true
    if others[script] then return others[script]() end
    require(script).Open(unpack(arguments[script] or {}))
end

return SampleLobby
