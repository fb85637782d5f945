-- The player's team, and the friends whom he can invite.
local TeamScreen = {}

local Figures = require("Figures")
local Friends = require("Friends")
local LuaNetwork = require("LuaNetwork")
local Screen = require("Screen")
local Team = require("Team")
local Toast = require("Toast")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager

local NAME = "TeamScreen"
local AT_THE_CAMP, GETTING_READY = 1, 2 -- a friend's states
local INVITED = 1                       -- a result of invitations
local HINDRANCES = {[2] = TextId.FRIEND_AWAY, [3] = TextId.FRIEND_BUSY, [4] = TextId.TEAM_FULL}
local LINE, WIDTH = 3, 180              -- members side by side, and the room for each
-- Where their feet stand and how large they are, by the number of lines.
local LINES = {{size = 120, -84}, {size = 72, 84, -122}}

local friends = {}
local invited = {} -- into the team of that leader
local leader

local function FriendOf(guid)
    for _, person in ipairs(friends) do
        if person.FriendGuid == guid then return person end
    end
end

-- Side by side, in two lines if need be.
local function Place(row, i)
    local count = #Team.Members()
    local lines = LINES[count > LINE and 2 or 1]
    local line = math.ceil(i / LINE)
    local inLine = math.min(count - (line - 1) * LINE, LINE)
    row.node.LocalPosition = Vector3(((i - 1) % LINE - (inLine - 1) / 2) * WIDTH, lines[line], 0)
    row:Find("Figure").LocalScale = Vector3(lines.size, lines.size, 1)
end

-- The button for what the player can do for the next battle, on any screen. Without anything to do it calls instead(), if
-- there is that.
function TeamScreen.ShowNextStep(view, path, instead)
    local amReady, areOthersReady = Team.Readiness()
    local isLed = Team.IsLed()
    local text = isLed and (areOthersReady and TextId.FIGHT or TextId.WAITING_FOR_OTHERS)
        or amReady and TextId.NOT_READY or TextId.READY
    view:Say(path .. "/Text", text)
    view:Enable(path, text ~= TextId.WAITING_FOR_OTHERS or instead ~= nil)
    if not isLed then
        view:OnChoose(path, "TeamStateChange_Response", function() Team.SetReady(not amReady) end)
    elseif areOthersReady then
        view:OnAsk(path, "TeamStateChange_Response", Team.Call)
    elseif instead then
        view:OnClick(path, instead)
    end
end

local function ShowMembers(screen)
    screen:Say("Members/Mode", Tables.GetCopySceneByID(Team.Mode(), 0).BattleNameTxtId)
    screen:Fill("Members/Rows", Team.Members(), function(row, member, i)
        Place(row, i)
        Figures.Dress(row, "Figure", member.TribeSkinIds, member.SkinId > 0 and member.SkinId)
        Figures.Wave(row, "Figure", member.MemberState)
        row:Text("Name", member.FriendName or "")
        row:Show("Crown", i == 1)
        row:Show("Ready", i > 1 and member.MemberState)
        row:Show("Dismiss", Team.IsLed() and i > 1)
        row:OnChoose("Dismiss", "TeamStateChange_Response", function() Team.Dismiss(member.MemberGuid) end)
    end)
    TeamScreen.ShowNextStep(screen, "Members/Go")
end

local function ShowFriends(screen)
    screen:Show("Empty", #friends == 0)
    screen:Fill("List/Rows", friends, function(row, person)
        local isHere = person.State == AT_THE_CAMP or person.State == GETTING_READY
        local isMate = Team.Find(person.FriendGuid)
        row:Text("Name", person.FriendName or "")
        row:Say("State", isHere and isMate and TextId.IN_YOUR_TEAM or Friends.TextOfState(person.State))
        Data.ReplacePlayerIcon(row:Widget("Head", "UISprite"), person.IconType, person.IconId,
            person.SocialIconUrl or "", person.IconBgId, true)
        row:Show("Invite", isHere and not isMate)
        row:Say("Invite/Text", invited[person.FriendGuid] and TextId.INVITED or TextId.INVITE)
        row:OnChoose("Invite", "ReceivedTeamInvite_Response", function()
            LuaNetwork.Tell("LuaMsg_Client2Lobby_InviteFriend_Request",
                {FriendGuid = person.FriendGuid, battleType = Team.Mode()})
        end)
    end)
end

local function AskForFriends()
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetTeamFriendList_Request")
end

-- That of the player's team.
function TeamScreen.Show()
    Screen.Open(NAME, AskForFriends, function(screen)
        screen:OnClick("Members/Leave", Team.Leave)
        ShowMembers(screen)
        ShowFriends(screen)
    end, "TeamChanged", "TeamFriendsChanged")
end

-- For the mode that the lobby shows, unless that is no battle for teams.
function TeamScreen.Open(copySceneId)
    if #Team.Members() == 0 then
        Team.Create(copySceneId)
    elseif Tables.GetCopySceneByID(copySceneId, 0).PlayerNumPerTeam > 1 and Team.IsLed() then
        Team.Choose(copySceneId)
    end
    TeamScreen.Show()
end

LuaRoot.AddListener("TeamEnded", function() Screen.Close(NAME) end)

-- ---- what the server tells

local function Change()
    Friends.SortByState(friends, "State")
    LuaRoot.OnEventListenByEventName("TeamFriendsChanged")
end

LuaNetwork.Listen("LuaMsg_Client2Lobby_GetTeamFriendList_Response", function(message) -- named as if it were a question
    friends = message.FirendList
    Change()
end)

-- Friends come and go, and new ones are made, while the screen is open.
LuaNetwork.Hear("UpdateFriendsState", function(message)
    for _, change in ipairs(message.FriendState) do
        local person = FriendOf(change.Guid)
        if person then person.State = change.State end
        if change.State ~= AT_THE_CAMP and change.State ~= GETTING_READY then invited[change.Guid] = nil end
    end
    Change()
end)
for _, answer in ipairs({"ResponseAgreeToAddFriend", "ResponseAgreeAllFriendRequest", "ResponseUnfriend"}) do
    LuaNetwork.Hear(answer, function()
        if Screen.IsThere(NAME) then AskForFriends() end
    end)
end

LuaRoot.AddListener("TeamChanged", function()
    local first = Team.Members()[1]
    if leader ~= (first and first.MemberGuid) then
        leader, invited = first and first.MemberGuid, {}
    end
    for _, member in ipairs(Team.Members()) do invited[member.MemberGuid] = nil end
end)

-- The server tells anew who has yet to answer: an answer may have been lost with the line.
LuaRoot.AddListener("SignedIn", function() invited = {} end)

-- Whether somebody was invited, or what hinders him.
LuaNetwork.Hear("ReceivedTeamInvite_Response", function(message)
    local about, result = message.InviteFriendInfo, message.SendResult or 0
    if not about or result == 0 then return end
    local guid = about.InvitedFriendGuid
    local person = Team.Find(guid) or FriendOf(guid)
    invited[guid] = result == INVITED or nil
    if HINDRANCES[result] then Toast.Say(HINDRANCES[result], person and person.FriendName or "") end
    Change()
end)

-- What he has answered.
LuaNetwork.Hear("AccpetInvite_Response", function(message)
    local guid = message.AccpetInviteGuid
    if tostring(guid) == Data.GetPlayerGuid() then return end
    invited[guid] = nil
    local person = FriendOf(guid)
    if message.IsAccpet and message.IsTeamFull then
        Toast.Say(TextId.TEAM_FULL)
    elseif not message.IsAccpet and person then
        Toast.Say(TextId.CANT_COME, person.FriendName)
    end
    Change()
end)

return TeamScreen
