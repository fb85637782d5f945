-- Receives the scripts' own messages and hands them out as tables:
--     require("LuaNetwork").Listen("LuaMsg_Lobby2Client_MatchResult", function(message) ... end)
local LuaNetwork = {}

local listeners = {} -- one function for each message name

function LuaNetwork.Listen(name, listener)
    listeners[name] = listener
end

local function Receive(fullName, id, buffer)
    if not fullName then
        Game.LogUtil.ErrorLog("There is no script message {0}", id)
        return
    end
    local listener = listeners[fullName:match("[^.]+$")]
    if listener then
        listener(pb.Decode(fullName, buffer:ReadBuffer()))
    end
end

function LuaNetwork.ReceiveLobbyMessage(id, buffer)
    Receive(pb.LobbyMessageName(id), id, buffer)
end

function LuaNetwork.ReceiveBattleMessage(id, buffer)
    Receive(pb.BattleMessageName(id), id, buffer)
end

return LuaNetwork
