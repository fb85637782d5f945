-- The way into an online battle and out of it. Whoever wants one sends LuaMsg_Client2Lobby_RequestMatch; from the lobby
-- server's match on, all goes by itself.
local OnlineBattle = {}

local LuaNetwork = require("LuaNetwork")
local Routines = require("Routines")
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager

-- Whether one still runs that the player has lost his way out of. Then he is led back.
function OnlineBattle.Ask()
    Game.NetWork.NetWorkManager.TryCheckRoomInfo()
end

function OnlineBattle.Start(copySceneId)
    LuaNetwork.Send("LuaMsg_Client2Lobby_RequestMatch",
        {BattleId = copySceneId, IsAutoFilling = true, VersionId = Data.GetGameVersionNum()})
end

local function IsInLobby()
    return Game.Scene.SceneManager.Instance():IsOnLobbyScene()
end

-- Nobody is torn out of a battle. Who is on his way to the lobby asks there.
LuaNetwork.Listen("LuaMsg_Lobby2Client_MatchResult", function(match)
    if IsInLobby() then
        Game.NetWork.NetWorkManager.StartConnectBattleServer(match.Ip, match.Port, match.AuthKey)
    end
end)

-- The tribes may have been found meanwhile.
LuaNetwork.Listen("LuaMsg_Lobby2Client_CancelMatchResult", function()
    if IsInLobby() then Game.NetWork.NetWorkManager.QuitBattleServer() end
end)

-- The battle server has told who fights.
LuaRoot.AddListener("MainUIPanel_AllUserReady", function()
    local battle = Tables.GetCopySceneByID(Data.GetCurBattleCopySceneId(), 0)
    Game.Procedure.GameProcedure.ChangeScene(battle.SceneId)
end)

local function Beaten()
    local names = {}
    for _, name in Game.UI.BattleReport.Beaten():Each() do names[#names + 1] = name end
    return table.concat(names, ", ")
end

local told -- deeds, since the sign-in

local function TellNewDeeds()
    local Report = Game.UI.BattleReport
    local deeds = {EliminateTribeNum = Report.EliminateTribeNum(), EliminateMerNum = Report.EliminateMerNum(),
        Rank = Report.WavesOvercome(), UserName = Beaten()}
    for name, number in pairs(deeds) do
        if told[name] ~= number then
            LuaNetwork.Send("LuaMsg_PlayerCombatSettlementData", deeds)
            told = deeds
            break
        end
    end
end

-- Whoever leaves early is paid for what he did until then, so the lobby hears of it on the way. Only so it learns of
-- waves, which stand in the place of the rank.
function OnlineBattle.TellDeeds()
    told = {EliminateTribeNum = 0, EliminateMerNum = 0, Rank = 0, UserName = ""}
    while Game.Scene.SceneManager.Instance():IsOnBattleScene() do
        TellNewDeeds()
        Routines.Wait(2)
    end
    told = nil
end

-- Nobody knows what a lost connection took along, so the next one hears all of it, and before it is asked for the
-- result. The battle may have ended meanwhile, and have paid him.
LuaRoot.AddListener("SignedIn", function()
    if not told or not Game.Scene.SceneManager.Instance():IsOnBattleScene() then return end
    told = {}
    TellNewDeeds()
    LuaNetwork.Send("LuaMsg_Client2Lobby_RequestBattleSettlement")
end)

-- What the battle has brought. The purse hears of it by itself.
LuaNetwork.Listen("LuaMsg_Lobby2Client_ResponseBattleSettlement", function(settlement)
    Data.SetPlayerLevel(settlement.CurLevel)
    Data.SetPlayerExp(settlement.CurExp)
    local own, Network = settlement.PlayerSettlementDataList[1], Game.NetWork.NetWorkManager
    Data.SetPlayerScore(own.Score)
    if Game.UI.BattleReport.HasFallen() then
        Network.StayForResult()
        require("BattleResult").Show(settlement)
    elseif own.AddGold > 0 then -- who was torn out of it at once has earned nothing
        Network.OnPaid()
    end
end)

return OnlineBattle
