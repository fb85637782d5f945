-- The lobby's panel: who the player is, what he owns, the ways to all screens, and the fight.
local Lobby = {}

require("Invitations")
require("Waiting")
local RankSteps = require("RankSteps")
local Screen = require("Screen")
local Team = require("Team")
local TeamScreen = require("TeamScreen")
local TextId = require("Rows").TextId
local Toast = require("Toast")
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager
local TextHelper = Game.TextHelper

-- Each opens the script of that name, and shows once there is one. A script may answer a number for its red dot,
-- Waiting(), ask the server for what that needs, Ask(), and say that it works without a server, WORKS_ALONE.
local ways = {
    {script = "Tribes", text = TextId.TRIBES, icon = "Tent"},
    {script = "Cards", text = TextId.CARDS, icon = "Cards"},
    {script = "Backpack", text = TextId.BAG, icon = "Bag"},
    {script = "Missions", text = TextId.GOALS, icon = "Goals"},
    {script = "Friends", text = TextId.FRIENDS, icon = "Friends"},
    {script = "Ranks", text = TextId.RANKS, icon = "Podium"},
    {script = "Chat", text = TextId.CHAT, icon = "Talk"},
}
local news = { -- what may change the red dots
    "MainUIPanel_SetMissionRedPoint", "MainUIPanel_ShowLoginAwardPanel", "LoginAwardMessageBoxPanel_SetGetAwardResult",
    "GlobalControl_SetFriendMsgNum", "FriendsChanged", "MailsChanged", "TiedBoxesChanged"}
local LOGIN = 1 -- the layer
local modes = {11, 12, 14, 16, 13, 15, 17} -- rows of CopyScene
local LAST_MODE = "LastMode" -- a preference
local DOUBLE_TAP = 0.3 -- seconds
local chosen

local view

local function ScriptOf(name)
    local script = FindScript(name)
    return script and (Screen.IsOnline or script.WORKS_ALONE) and script
end

local function ShowBadge(part, path, script)
    local waiting = script.Waiting and script.Waiting() or 0
    part:Show(path, waiting > 0)
    part:Text(path .. "/Text", math.min(waiting, 99))
end

local function ShowWays()
    local there = {}
    for _, way in ipairs(ways) do
        if ScriptOf(way.script) then
            there[#there + 1] = way
        end
    end
    view:Fill("Ways", there, function(button, way)
        button:Picture("Icon", way.icon)
        button:Say("Text", way.text)
        button:OnClick("", function() ScriptOf(way.script).Open() end)
        ShowBadge(button, "Badge", ScriptOf(way.script))
    end)
    local mail = ScriptOf("Mail")
    view:Show("Mail", mail and true or false)
    if mail then
        view:OnClick("Mail", mail.Open)
        ShowBadge(view, "Mail/Badge", mail)
    end
end

local function ShowPlayer()
    view:Show("Player", Screen.IsOnline)
    if not Screen.IsOnline then return end
    local score = Data.GetPlayerScore()
    local rank = RankSteps.At(score)
    view:Text("Player/Name", Data.GetUserAccountDataNickName())
    view:Say("Player/Rank", rank.NameDic)
    view:Picture("Player/Shield", rank.Icon)
    view:Bar("Player/Bar", RankSteps.Part(rank, score))
    Data.ReplaceMainPlayerIcon(view:Widget("Player/Head", "UISprite"))
    local profile = ScriptOf("Profile")
    view:OnClick("Player", function() if profile then profile.Open() end end)
end

local function ShowMode(part, path, mode)
    local battle = Tables.GetCopySceneByID(mode, 0)
    local name = TextHelper.GetStrDicByID(battle.BattleNameTxtId)
    part:Text(path, battle.PlayerNumPerTeam > 1 and TextHelper.GetStrDicByID(TextId.IN_TEAMS, name) or name)
end

-- With friends in the team the next battle is theirs, too.
local function NextMode()
    return Team.HasMates() and Team.Mode() or chosen
end

local function OpenTeam()
    TeamScreen.Open(NextMode())
end

-- A lobby server finds other players, and the script Match shows that; without one it's a battle with bots.
local function Fight()
    local match = ScriptOf("Match") or ScriptOf("OnlineBattle")
    if match then
        match.Start(chosen)
    else
        Game.UI.LobbyPanel.FightBots(chosen)
    end
end

-- What comes next. Friends can be asked along where tribes fight in teams, and a server knows of them. Who is in a team
-- finds back to it from everywhere.
local function ShowNext()
    local hasTeams = Tables.GetCopySceneByID(chosen, 0).PlayerNumPerTeam > 1
    view:Show("Team", Screen.IsOnline and Team.IsKnown() and (hasTeams or Team.HasMates()))
    ShowMode(view, "Mode/Text", NextMode())
    if Team.HasMates() then
        TeamScreen.ShowNextStep(view, "Fight", OpenTeam)
    else
        view:Say("Fight/Text", TextId.FIGHT)
        view:OnClick("Fight", Fight)
    end
end

local function LastMode()
    local last = Preferences.GetInt(LAST_MODE, modes[1])
    for _, mode in ipairs(modes) do
        if mode == last then return mode end
    end
    return modes[1]
end

local function Choose(mode)
    if Team.HasMates() then
        Team.Choose(mode)
    end
    chosen = mode
    Preferences.SetInt(LAST_MODE, mode)
    Preferences.Save()
end

local function ShowModes(isOpen)
    ShowNext()
    if view:Find("Modes").IsActiveSelf ~= isOpen then
        require("GuidePanels").RestHand(isOpen)
        Game.UI.UITools.RestFingers(DOUBLE_TAP)
    end
    view:Show("Modes", isOpen)
    view:Show("BesideModes", isOpen)
    if not isOpen then return end
    view:Fill("Modes/List", modes, function(row, mode)
        local hasRoom = not Team.HasMates() or Team.HasRoom(mode)
        row:Picture("", mode == NextMode() and "RowChosen" or "Row")
        ShowMode(row, "Text", mode)
        row:Say("Rule", hasRoom and require("Match").Rule(mode) or TextId.TEAM_TOO_LARGE)
        row:Enable("", hasRoom)
        row:OnClick("", function()
            Choose(mode)
            ShowModes(false)
        end)
    end)
end

local function OpenModes()
    local leader = Team.HasMates() and Team.OtherLeader()
    if leader then
        Toast.Say(TextId.LEADER_CHOOSES, leader)
    else
        ShowModes(not view:Find("Modes").IsActive)
    end
end

-- What the list offers is another thing for who leads his friends, for who follows, and for who is alone.
local function OnTeamChanged()
    ShowModes(view:Find("Modes").IsActive and not (Team.HasMates() and Team.OtherLeader()))
end

local function ShowNews()
    ShowPlayer()
    ShowWays()
end

local isAsked = false -- the server, since the sign-in

-- What the screens' red dots need, and whatever else the player must know at once.
local function AskAll()
    isAsked = true
    for _, way in ipairs(ways) do
        local script = ScriptOf(way.script)
        if script and script.Ask then script.Ask() end
    end
    for _, name in ipairs(Screen.IsOnline and {"Mail", "Team", "Season", "Levels", "Camp", "OnlineBattle"} or {}) do
        require(name).Ask()
    end
end

-- The lobby is there, or its language has changed.
function Lobby.Show(node, isOnline)
    Screen.IsOnline = isOnline
    chosen = chosen or LastMode()
    for _, panel in ipairs({"LoginPanel", "RegisterPanel"}) do -- whoever came in through them is done with them
        Game.UI.UIManager.CloseUI("Prefab/Login/" .. panel, LOGIN)
    end
    require("ItemTip").Open()
    if not view or IsNil(view.node) or view.node ~= node then
        view = Screen.View(node)
        view:ShowPurse()
        view:OnClick("Settings", function() require("Settings").Open() end)
        view:OnClick("Mode", OpenModes)
        view:OnClick("BesideModes", function() ShowModes(false) end)
        view:OnClick("Team", OpenTeam)
        view:Listen("MainUIPanel_SetPlayerInfo", ShowPlayer)
        view:Listen("TeamChanged", OnTeamChanged)
        view:Follow(news, ShowWays)
        isAsked = false
    end
    if not isAsked then AskAll() end
    ShowNews()
    ShowModes(false)
    if isOnline then require("News").Offer() end
    require("Lesson").ShowWayToBattle()
end

-- Whoever has signed in finds all that has changed, and is led back into the battle that he lost. Before the lobby shows
-- it waits for that.
LuaRoot.AddListener("SignedIn", function()
    isAsked = false
    if view and not IsNil(view.node) and view.node.IsActiveSelf then
        AskAll()
        ShowNews()
    end
end)

local seenThrough = 0 -- screens that are open

-- Leaves the view to a screen that one sees through, until that has gone.
function Lobby.StepAside(screen)
    local function Count(change)
        seenThrough = seenThrough + change
        if view and not IsNil(view.node) then
            view.node.Parent:SetActive(seenThrough == 0)
        end
    end
    Count(1)
    screen:WhenGone(function() Count(-1) end)
end

-- For screens whose red dot has changed, and after a new name or head. A list that is open stays: the server's answers
-- may come while the player chooses.
function Lobby.Refresh()
    if view and not IsNil(view.node) then
        ShowNews()
    end
end

LuaRoot.AddListener("LuaMsg_Lobby2Client_CurrencyChanged_Response", function(message)
    Data.RefreshCurrencyData(message.Diamond, message.Gold, message.CardFragment, message.Source)
    LuaRoot.OnEventListenByEventName("GloblePanel_UpdateUserData")
end)

return Lobby
