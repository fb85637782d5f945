-- Friends who fight together. Who opens a team leads it, and starts once the others are ready.
local Team = {}

local Figures = require("Figures")
local Friends = require("Friends")
local LuaNetwork = require("LuaNetwork")
local Screen = require("Screen")
local Toast = require("Toast")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager

local RESULTS = {[2] = TextId.FRIEND_AWAY, [3] = TextId.FRIEND_BUSY, [4] = TextId.TEAM_FULL} -- of an invitation
local MINE = 0                                          -- the number of one's own team
local DISMISS, CHANGE_BATTLE = 1, 2                     -- kinds of changes
local AT_THE_CAMP = 1                                   -- a friend's state
local LINE, WIDTH = 3, 180                              -- members side by side, and the room for each
-- Where their feet stand and how large they are, by the number of lines.
local LINES = {{size = 120, -84}, {size = 72, 84, -122}}

local members, friends, invited = {}, {}, {}
local mode         -- a row of CopyScene
local panel        -- while it is open
local isAnswered = false -- there is a server that knows of teams

local function Send(name, message)
    LuaNetwork.Send("LuaMsg_Client2Lobby_" .. name, message)
end

local function Change(operation, guid)
    Send("TeamStateChange_Request", {TeamNo = MINE, OperatingType = operation, BattleId = mode, ChangePlayerGuid = guid,
        TeamType = Tables.GetCopySceneByID(mode, 0).PlayerNumPerTeam})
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

local function ShowMembers(screen)
    local isLeader, areAllReady, amReady = IsMe(members[1]), true, false
    screen:Say("Members/Mode", Tables.GetCopySceneByID(mode, 0).BattleNameTxtId)
    screen:Fill("Members/Rows", members, function(row, member, i)
        areAllReady = areAllReady and (i == 1 or member.MemberState)
        amReady = amReady or IsMe(member) and member.MemberState
        Place(row, i)
        Figures.Dress(row, "Figure", member.TribeSkinIds, member.SkinId > 0 and member.SkinId)
        Figures.Wave(row, "Figure", member.MemberState)
        row:Text("Name", member.FriendName or "")
        row:Show("Crown", i == 1)
        row:Show("Ready", i > 1 and member.MemberState)
        row:Show("Dismiss", isLeader and i > 1)
        row:OnClick("Dismiss", function() Change(DISMISS, member.MemberGuid) end)
    end)
    if isLeader then
        screen:Say("Members/Go/Text", areAllReady and TextId.FIGHT or TextId.WAITING_FOR_OTHERS)
    else
        screen:Say("Members/Go/Text", amReady and TextId.NOT_READY or TextId.READY)
    end
    screen:OnClick("Members/Go", function()
        if not isLeader then
            Send("TeamReady_Request", {Ready = not amReady, BattleId = mode})
        elseif areAllReady then
            Send("StartTeamMatch_Request", {TeamNo = MINE, BattleId = mode, VersionId = Data.GetGameVersionNum()})
        end
    end)
end

local function ShowFriends(screen)
    screen:Show("Empty", #friends == 0)
    screen:Fill("List/Rows", friends, function(row, person)
        row:Text("Name", person.FriendName or "")
        row:Say("State", Friends.TextOfState(person.State))
        Data.ReplacePlayerIcon(row:Widget("Head", "UISprite"), person.IconType, person.IconId,
            person.SocialIconUrl or "", person.IconBgId, true)
        row:Show("Invite", person.State == AT_THE_CAMP)
        row:Say("Invite/Text", invited[person.FriendGuid] and TextId.INVITED or TextId.INVITE)
        row:OnClick("Invite", function()
            invited[person.FriendGuid] = true
            Send("InviteFriend_Request", {FriendGuid = person.FriendGuid, battleType = mode})
            ShowFriends(screen)
        end)
    end)
end

local function Show()
    Send("GetTeamFriendList_Request")
    Screen.Open("TeamScreen", function(screen)
        panel = screen
        screen:OnClick("Members/Leave", function()
            Send("LeaveTeam_Request")
            screen:Close()
        end)
        ShowMembers(screen)
        ShowFriends(screen)
    end, "TeamChanged")
end

-- For the mode that the lobby shows.
function Team.Open(copySceneId)
    if #members == 0 then
        mode, invited = copySceneId, {}
        Send("CreateTeam_Request", {TeamType = Tables.GetCopySceneByID(mode, 0).PlayerNumPerTeam, BattleId = mode})
    elseif mode ~= copySceneId and IsMe(members[1]) then
        mode = copySceneId
        Change(CHANGE_BATTLE)
    end
    Show()
end

-- Whether the lobby offers teams: a server has to answer.
function Team.IsKnown()
    return isAnswered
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

Listen("CreateTeam_Response", function(message) members = message.TeamInfo end)
Listen("TeamStateChange_Response", function(message)
    isAnswered = true
    members = message.TeamInfo
end)
Listen("DeleteTeam_Response", function() members = {} end)
Listen("LeaveTeam_Response", function() members = {} end)
Listen("StartTeamMatch_Response", function()
    if panel and not IsNil(panel.node) and panel.node.IsActive then
        panel:Close()
    end
    require("Match").Open(mode)
end)
LuaNetwork.Listen("LuaMsg_Client2Lobby_GetTeamFriendList_Response", function(message) -- named as if it were a question
    friends = message.FirendList
    LuaRoot.OnEventListenByEventName("TeamChanged")
end)

-- Somebody invites the player, or the server tells what came of his own invitation.
Listen("ReceivedTeamInvite_Response", function(message)
    local from = message.InviteFriendInfo
    if RESULTS[message.SendResult] then
        Toast.Say(RESULTS[message.SendResult])
    elseif from and message.SendResult == 0 then
        local function Answer(isAccepted)
            mode = isAccepted and message.battleType or mode
            Send("AccpetInvite_Request", {SendInviteGuid = from.SendInviteGuid, IsAccpet = isAccepted})
            if isAccepted then Show() end
        end
        local battle = Game.TextHelper.GetStrDicByID(Tables.GetCopySceneByID(message.battleType, 0).BattleNameTxtId)
        Game.UI.CMessageBoxLogic.OpenOKCancelBox(
            Game.TextHelper.GetStrDicByID(TextId.INVITATION, from.SendInviteName or "", battle), "",
            function() Answer(true) end, function() Answer(false) end)
    end
end)

return Team
