-- Friends who fight together, again and again. Who opens a team leads it, and starts once the others are ready. This is
-- what the player knows of his own one; TeamScreen shows it, and Invitations lead to others.
--
-- The events TeamChanged and TeamEnded tell the others. He hasn't left one that ended himself.
local Team = {}

local LuaNetwork = require("LuaNetwork")
local Screen = require("Screen")
local Toast = require("Toast")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil

local MINE = 0                      -- the number of one's own team
local DISMISS, CHANGE_BATTLE = 1, 2 -- kinds of changes

local members = {}       -- the first one leads
local mode               -- a row of CopyScene
local called = 0         -- members when he last called for its battle
local isAnswered = false -- there is a server that knows of teams

local function Send(name, message)
    LuaNetwork.Send("LuaMsg_Client2Lobby_" .. name, message)
end

local function Tell(name, message)
    LuaNetwork.Tell("LuaMsg_Client2Lobby_" .. name, message)
end

local function Raise(event)
    LuaRoot.OnEventListenByEventName(event)
end

local function IsInLobby()
    return Game.Scene.SceneManager.Instance():IsOnLobbyScene()
end

local function SizeFor(battle)
    return Game.Table.TableManager.GetCopySceneByID(battle, 0).PlayerNumPerTeam
end

local function Change(operation, battle, guid)
    Tell("TeamStateChange_Request", {TeamNo = MINE, OperatingType = operation, BattleId = battle, ChangePlayerGuid = guid,
        TeamType = SizeFor(battle)})
end

local function IsMe(member)
    return member and tostring(member.MemberGuid) == Data.GetPlayerGuid() -- short numbers are no texts
end

-- ---- what it is

-- Whether the lobby offers teams: a server has to answer.
function Team.IsKnown()
    return isAnswered
end

function Team.Members()
    return members
end

function Team.Find(guid)
    for _, member in ipairs(members) do
        if member.MemberGuid == guid then return member end
    end
end

function Team.HasMates()
    return Screen.IsOnline and #members > 1
end

function Team.IsLed() -- by the player
    return IsMe(members[1])
end

-- The name of who leads it, unless it is the player.
function Team.OtherLeader()
    return not Team.IsLed() and (members[1].FriendName or "")
end

-- The battle that it fights next.
function Team.Mode()
    return mode
end

function Team.HasRoom(copySceneId)
    return SizeFor(copySceneId) >= #members
end

-- Whether the player is ready, and whether all others are.
function Team.Readiness()
    local areOthersReady, amReady = true, false
    for i, member in ipairs(members) do
        areOthersReady = areOthersReady and (i == 1 or member.MemberState)
        amReady = amReady or IsMe(member) and member.MemberState
    end
    return amReady, areOthersReady
end

-- ---- what the player does with it

function Team.Ask()
    Send("RequestTeamInfo")
end

-- For that battle, unless he is in one.
function Team.Create(copySceneId)
    mode = copySceneId
    Send("CreateTeam_Request", {TeamType = SizeFor(mode), BattleId = mode})
end

function Team.Choose(copySceneId)
    if copySceneId ~= mode then Change(CHANGE_BATTLE, copySceneId) end
end

function Team.Dismiss(guid)
    Change(DISMISS, mode, guid)
end

function Team.SetReady(isReady)
    Tell("TeamReady_Request", {Ready = isReady, BattleId = mode})
end

-- The server tells who hinders them.
function Team.Call()
    called = #members
    Send("StartTeamMatch_Request", {TeamNo = MINE, BattleId = mode, VersionId = Data.GetGameVersionNum()})
end

-- At once, or the lobby's button would still be the team's.
function Team.Leave()
    Tell("LeaveTeam_Request")
    members = {}
    Raise("TeamEnded")
    Raise("TeamChanged")
end

-- Nobody waits for him. Who fights may come back, to his battle and his team.
LuaRoot.AddListener("SignsOut", function()
    if #members > 0 and IsInLobby() then Team.Leave() end
end)

-- ---- what the server tells

local function Listen(name, func)
    LuaNetwork.Hear(name, function(message)
        func(message)
        Raise("TeamChanged")
    end)
end

-- Who fights would take it for his team there; the lobby asks again when he is back.
local function OnEnd()
    if #members == 0 or not IsInLobby() then return end
    if #members > 1 then Toast.Say(TextId.TEAM_LEFT) end
    members = {}
    Raise("TeamEnded")
end

Listen("CreateTeam_Response", function(message) members = message.TeamInfo end)
Listen("TeamStateChange_Response", function(message)
    isAnswered = true
    if #message.TeamInfo == 0 then return OnEnd() end
    members = message.TeamInfo
end)
Listen("DeleteTeam_Response", OnEnd)
Listen("LeaveTeam_Response", function() members = {} end)
-- The members' message has no room for their battle: an invitation about nobody tells it.
Listen("ReceivedTeamInvite_Response", function(message)
    if not message.InviteFriendInfo then mode = message.battleType end
end)
Listen("StartTeamMatch_Response", function()
    if not IsInLobby() then return end
    if Team.IsLed() and #members < called then -- somebody left before he could see it
        require("Match").Cancel()
        return Toast.Say(TextId.CALL_ENDED)
    end
    require("Match").Open(mode)
end)

return Team
