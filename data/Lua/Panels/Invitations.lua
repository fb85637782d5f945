-- Invitations into friends' teams, which the player reads at the fire, one after the other.
local Invitations = {}

local LuaNetwork = require("LuaNetwork")
local Routines = require("Routines")
local Team = require("Team")
local Toast = require("Toast")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local MessageBox = Game.UI.CMessageBoxLogic
local TextHelper = Game.TextHelper

local waiting = {}     -- for his answer; he reads the first one
local asking           -- the routine that shows them
local isComing = false -- he has accepted one, and isn't there yet

local function Answer(invitation, isAccepted)
    isComing = isComing or isAccepted
    LuaNetwork.Tell("LuaMsg_Client2Lobby_AccpetInvite_Request",
        {SendInviteGuid = invitation.guid, IsAccpet = isAccepted})
end

local function RefuseAll()
    for _, invitation in ipairs(waiting) do Answer(invitation, false) end
    waiting = {}
end

-- Of whoever is in his team by now.
local function ForgetMates()
    for i = #waiting, 1, -1 do
        if Team.Find(waiting[i].guid) then
            if MessageBox.IsShown(waiting[i].text) then MessageBox.CloseBox() end
            table.remove(waiting, i)
        end
    end
end

local function Show()
    MessageBox.OpenOKCancelBox(waiting[1].text, "",
        function()
            Answer(table.remove(waiting, 1), true)
            RefuseAll()
        end,
        function() Answer(table.remove(waiting, 1), false) end)
end

-- None pushes away what he reads just now, and one that is pushed away comes back.
local function ShowAll()
    while #waiting > 0 do
        if not Data.IsLogin() then
            waiting = {}
        elseif not Game.Scene.SceneManager.Instance():IsOnLobbyScene() then
            RefuseAll()
        elseif not MessageBox.IsShown() then
            Show()
        end
        Routines.Wait()
        ForgetMates()
    end
    asking = nil
end

local function IsWaiting(guid)
    for _, invitation in ipairs(waiting) do
        if invitation.guid == guid then return true end
    end
end

-- ---- what the server tells

-- Who asks twice is answered once. Other results are about whom the player has invited.
LuaNetwork.Hear("ReceivedTeamInvite_Response", function(message)
    local from = message.InviteFriendInfo
    if not from or (message.SendResult or 0) ~= 0 or IsWaiting(from.SendInviteGuid) then return end
    local battle = Game.Table.TableManager.GetCopySceneByID(message.battleType, 0)
    local text = TextHelper.GetStrDicByID(TextId.INVITATION, from.SendInviteName or "",
        TextHelper.GetStrDicByID(battle.BattleNameTxtId))
    waiting[#waiting + 1] = {guid = from.SendInviteGuid, text = text}
    asking = asking or Routines.Start(ShowAll)
end)

LuaNetwork.Hear("TeamStateChange_Response", function(message)
    if isComing and #message.TeamInfo > 0 then
        isComing = false
        require("TeamScreen").Show()
    end
end)

-- Who has accepted one hears only that he came too late.
LuaNetwork.Hear("AccpetInvite_Response", function(message)
    if tostring(message.AccpetInviteGuid) ~= Data.GetPlayerGuid() then return end
    isComing = false
    Toast.Say(message.IsTeamFull and TextId.TEAM_FULL or TextId.TEAM_GONE)
end)

return Invitations
