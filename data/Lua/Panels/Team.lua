-- Friends who fight together, again and again. Who opens a team leads it, and starts once the others are ready.
local Team = {}

local Figures = require("Figures")
local Friends = require("Friends")
local LuaNetwork = require("LuaNetwork")
local Routines = require("Routines")
local Screen = require("Screen")
local Toast = require("Toast")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local MessageBox = Game.UI.CMessageBoxLogic
local Tables = Game.Table.TableManager

-- Why somebody can't come, or hinders the others.
local RESULTS = {[2] = TextId.FRIEND_AWAY, [3] = TextId.FRIEND_BUSY, [4] = TextId.TEAM_FULL}
local MINE = 0                                          -- the number of one's own team
local DISMISS, CHANGE_BATTLE = 1, 2                     -- kinds of changes
local AT_THE_CAMP, GETTING_READY = 1, 2                 -- a friend's states
local LINE, WIDTH = 3, 180                              -- members side by side, and the room for each
-- Where their feet stand and how large they are, by the number of lines.
local LINES = {{size = 120, -84}, {size = 72, 84, -122}}

local members, friends, invited = {}, {}, {}
local mode         -- a row of CopyScene
local panel        -- while it is open
local isComing = false   -- he has accepted an invitation, and isn't there yet
local called = 0         -- members of his team when he last called for its battle
local invitations = {}   -- that he hasn't answered; he reads the first one
local asking             -- the routine that shows them
local isAnswered = false -- there is a server that knows of teams

local function Send(name, message)
    LuaNetwork.Send("LuaMsg_Client2Lobby_" .. name, message)
end

local function Ask(name, message)
    LuaNetwork.Ask("LuaMsg_Client2Lobby_" .. name, message)
end

local function IsInLobby()
    return Game.Scene.SceneManager.Instance():IsOnLobbyScene()
end

local function SizeFor(battle)
    return Tables.GetCopySceneByID(battle, 0).PlayerNumPerTeam
end

local function Change(operation, battle, guid)
    Send("TeamStateChange_Request", {TeamNo = MINE, OperatingType = operation, BattleId = battle, ChangePlayerGuid = guid,
        TeamType = SizeFor(battle)})
end

local function IsMe(member)
    return member and tostring(member.MemberGuid) == Data.GetPlayerGuid() -- short numbers are no texts
end

-- Side by side, in two lines if need be.
local function Place(row, i)
    local lines = LINES[#members > LINE and 2 or 1]
    local line = math.ceil(i / LINE)
    local inLine = math.min(#members - (line - 1) * LINE, LINE)
    row.node.LocalPosition = Vector3(((i - 1) % LINE - (inLine - 1) / 2) * WIDTH, lines[line], 0)
    row:Find("Figure").LocalScale = Vector3(lines.size, lines.size, 1)
end

-- What the player can do for the next battle, if anything: its text, and what sends it.
local function NextStep()
    local areAllReady, amReady = true, false
    for i, member in ipairs(members) do
        areAllReady = areAllReady and (i == 1 or member.MemberState)
        amReady = amReady or IsMe(member) and member.MemberState
    end
    if not IsMe(members[1]) then
        return amReady and TextId.NOT_READY or TextId.READY, function()
            Ask("TeamReady_Request", {Ready = not amReady, BattleId = mode})
        end
    elseif areAllReady then
        return TextId.FIGHT, function() -- the server tells who hinders them
            called = #members
            Ask("StartTeamMatch_Request", {TeamNo = MINE, BattleId = mode, VersionId = Data.GetGameVersionNum()})
        end
    end
    return TextId.WAITING_FOR_OTHERS
end

-- The button for that, on any screen. Without anything to do it calls instead(), if there is that.
function Team.ShowNextStep(view, path, instead)
    local text, send = NextStep()
    view:Say(path .. "/Text", text)
    view:Enable(path, (send or instead) ~= nil)
    if send then
        view:OnAsk(path, "TeamStateChange_Response", send)
    elseif instead then
        view:OnClick(path, instead)
    end
end

local function ShowMembers(screen)
    local isLeader = IsMe(members[1])
    screen:Say("Members/Mode", Tables.GetCopySceneByID(mode, 0).BattleNameTxtId)
    screen:Fill("Members/Rows", members, function(row, member, i)
        Place(row, i)
        Figures.Dress(row, "Figure", member.TribeSkinIds, member.SkinId > 0 and member.SkinId)
        Figures.Wave(row, "Figure", member.MemberState)
        row:Text("Name", member.FriendName or "")
        row:Show("Crown", i == 1)
        row:Show("Ready", i > 1 and member.MemberState)
        row:Show("Dismiss", isLeader and i > 1)
        row:OnClick("Dismiss", function() Change(DISMISS, mode, member.MemberGuid) end)
    end)
    Team.ShowNextStep(screen, "Members/Go")
end

local function Find(list, key, guid)
    for _, person in ipairs(list) do
        if person[key] == guid then return person end
    end
end

local function ShowFriends(screen)
    screen:Show("Empty", #friends == 0)
    screen:Fill("List/Rows", friends, function(row, person)
        local isHere = person.State == AT_THE_CAMP or person.State == GETTING_READY
        local isMate = Find(members, "MemberGuid", person.FriendGuid)
        row:Text("Name", person.FriendName or "")
        row:Say("State", isHere and isMate and TextId.IN_YOUR_TEAM or Friends.TextOfState(person.State))
        Data.ReplacePlayerIcon(row:Widget("Head", "UISprite"), person.IconType, person.IconId,
            person.SocialIconUrl or "", person.IconBgId, true)
        row:Show("Invite", isHere and not isMate)
        row:Say("Invite/Text", invited[person.FriendGuid] and TextId.INVITED or TextId.INVITE)
        row:OnClick("Invite", function()
            invited[person.FriendGuid] = true
            Send("InviteFriend_Request", {FriendGuid = person.FriendGuid, battleType = mode})
            ShowFriends(screen)
        end)
    end)
end

local function AskForFriends()
    Send("GetTeamFriendList_Request")
end

local function IsOpen()
    return panel and not IsNil(panel.node) and panel.node.IsActive
end

local function Close()
    if IsOpen() then panel:Close() end
end

-- At once, or the lobby's button would still be the team's.
local function Leave()
    Send("LeaveTeam_Request")
    members = {}
    Close()
    LuaRoot.OnEventListenByEventName("TeamChanged")
end

-- Nobody waits for him. Who fights may come back, to his battle and his team.
LuaRoot.AddListener("SignsOut", function()
    if #members > 0 and IsInLobby() then Leave() end
end)

local function Show()
    AskForFriends()
    Screen.Open("TeamScreen", function(screen)
        panel = screen
        screen:OnClick("Members/Leave", Leave)
        ShowMembers(screen)
        ShowFriends(screen)
    end, "TeamChanged")
end

-- For the mode that the lobby shows, unless that is no battle for teams.
function Team.Open(copySceneId)
    if #members == 0 then
        mode, invited = copySceneId, {}
        Send("CreateTeam_Request", {TeamType = SizeFor(mode), BattleId = mode})
    elseif SizeFor(copySceneId) > 1 and IsMe(members[1]) then
        Team.Choose(copySceneId)
    end
    Show()
end

-- Whether the lobby offers teams: a server has to answer.
function Team.IsKnown()
    return isAnswered
end

function Team.HasMates()
    return Screen.IsOnline and #members > 1
end

-- The one that it fights next.
function Team.Mode()
    return mode
end

-- The name of who chooses that, unless it is the player.
function Team.OtherLeader()
    return not IsMe(members[1]) and (members[1].FriendName or "")
end

function Team.HasRoom(copySceneId)
    return SizeFor(copySceneId) >= #members
end

function Team.Choose(copySceneId)
    if copySceneId ~= mode then Change(CHANGE_BATTLE, copySceneId) end
end

function Team.Ask()
    Send("RequestTeamInfo")
end

local function Listen(name, func)
    LuaNetwork.Listen("LuaMsg_Lobby2Client_" .. name, function(message)
        func(message)
        LuaRoot.OnEventListenByEventName("TeamChanged")
    end)
end

-- He hasn't left it himself. Who fights would take it for his team there; the lobby asks again when he is back.
local function OnEnd()
    if #members == 0 or not IsInLobby() then return end
    if #members > 1 then Toast.Say(TextId.TEAM_LEFT) end
    members = {}
    Close()
end

Listen("CreateTeam_Response", function(message) members = message.TeamInfo end)
Listen("TeamStateChange_Response", function(message)
    isAnswered = true
    if #message.TeamInfo == 0 then return OnEnd() end
    members = message.TeamInfo
    for _, member in ipairs(members) do
        invited[member.MemberGuid] = nil
    end
    if isComing then
        isComing, invited = false, {}
        Show()
    end
end)
Listen("DeleteTeam_Response", OnEnd)
Listen("LeaveTeam_Response", function() members = {} end)
Listen("StartTeamMatch_Response", function()
    if not IsInLobby() then return end
    if IsMe(members[1]) and #members < called then -- somebody left before he could see it
        Send("RequestCancelMatch")
        return Toast.Say(TextId.CALL_ENDED)
    end
    Close()
    require("Match").Open(mode)
end)
LuaNetwork.Listen("LuaMsg_Client2Lobby_GetTeamFriendList_Response", function(message) -- named as if it were a question
    friends = message.FirendList
    Friends.SortByState(friends, "State")
    LuaRoot.OnEventListenByEventName("TeamChanged")
end)

-- Friends come and go, and new ones are made, while the screen is open.
LuaNetwork.Hear("UpdateFriendsState", function(message)
    for _, change in ipairs(message.FriendState) do
        local person = Find(friends, "FriendGuid", change.Guid)
        if person then person.State = change.State end
        if change.State ~= AT_THE_CAMP and change.State ~= GETTING_READY then invited[change.Guid] = nil end
    end
    Friends.SortByState(friends, "State")
    LuaRoot.OnEventListenByEventName("TeamChanged")
end)
for _, answer in ipairs({"ResponseAgreeToAddFriend", "ResponseAgreeAllFriendRequest", "ResponseUnfriend"}) do
    LuaNetwork.Hear(answer, function()
        if IsOpen() then AskForFriends() end
    end)
end

-- What came of an invitation. Who has accepted one hears only that he came too late.
Listen("AccpetInvite_Response", function(message)
    local guid = message.AccpetInviteGuid
    if tostring(guid) == Data.GetPlayerGuid() then
        isComing = false
        return Toast.Say(message.IsTeamFull and TextId.TEAM_FULL or TextId.TEAM_GONE)
    end
    invited[guid] = nil
    local person = Find(friends, "FriendGuid", guid)
    if message.IsAccpet and message.IsTeamFull then
        Toast.Say(TextId.TEAM_FULL)
    elseif not message.IsAccpet and person then
        Toast.Say(TextId.CANT_COME, person.FriendName)
    end
end)

local function Answer(invitation, isAccepted)
    isComing = isComing or isAccepted
    Send("AccpetInvite_Request", {SendInviteGuid = invitation.guid, IsAccpet = isAccepted})
end

local function RefuseAll()
    for _, invitation in ipairs(invitations) do Answer(invitation, false) end
    invitations = {}
end

-- Of whoever is in his team by now.
local function ForgetMates()
    for i = #invitations, 1, -1 do
        if Find(members, "MemberGuid", invitations[i].guid) then
            if MessageBox.IsShown(invitations[i].text) then MessageBox.CloseBox() end
            table.remove(invitations, i)
        end
    end
end

local function ShowInvitation()
    MessageBox.OpenOKCancelBox(invitations[1].text, "",
        function()
            Answer(table.remove(invitations, 1), true)
            RefuseAll()
        end,
        function() Answer(table.remove(invitations, 1), false) end)
end

-- One after the other, and only at the fire. None pushes away what he reads just now, and one that is pushed away
-- comes back.
local function ShowInvitations()
    while #invitations > 0 do
        if not Data.IsLogin() then
            invitations = {}
        elseif not IsInLobby() then
            RefuseAll()
        elseif not MessageBox.IsShown() then
            ShowInvitation()
        end
        Routines.Wait()
        ForgetMates()
    end
    asking = nil
end

-- Who asks twice is answered once.
local function OnInvitation(from, battle)
    if Find(invitations, "guid", from.SendInviteGuid) then return end
    local name = Game.TextHelper.GetStrDicByID(Tables.GetCopySceneByID(battle, 0).BattleNameTxtId)
    local text = Game.TextHelper.GetStrDicByID(TextId.INVITATION, from.SendInviteName or "", name)
    invitations[#invitations + 1] = {guid = from.SendInviteGuid, text = text}
    asking = asking or Routines.Start(ShowInvitations)
end

-- Somebody invites the player, or the server tells about whom he has invited; about nobody, what battle his team is
-- for.
Listen("ReceivedTeamInvite_Response", function(message)
    local about, result = message.InviteFriendInfo, message.SendResult or 0
    if not about then
        mode = message.battleType
    elseif result == 0 then
        OnInvitation(about, message.battleType)
    elseif RESULTS[result] then
        local guid = about.InvitedFriendGuid
        local person = Find(members, "MemberGuid", guid) or Find(friends, "FriendGuid", guid)
        invited[guid] = nil
        Toast.Say(RESULTS[result], person and person.FriendName or "")
    end
end)

return Team
