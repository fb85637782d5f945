-- The scripts' own messages, as tables. Each also comes as an event of its name (LuaRoot.AddListener).
--     LuaNetwork.Listen("LuaMsg_Lobby2Client_MatchResult", function(message) ... end)
--     LuaNetwork.Send("LuaMsg_Client2Lobby_RequestMatch", {BattleId = 11})
local LuaNetwork = {}

local listeners = {} -- one function for each message name

function LuaNetwork.Listen(name, listener)
    listeners[name] = listener
end

-- What the lobby server answers, named without its beginning. As many may hear it as want to.
function LuaNetwork.Hear(answer, hear)
    LuaRoot.AddListener("LuaMsg_Lobby2Client_" .. answer, hear)
end

-- To the lobby server. Without a table it is an empty message.
function LuaNetwork.Send(name, message)
    local bytes, id = pb.Encode(name, message or {})
    Game.NetWork.NetWorkManager.SendLobbyLuaMessage(id, bytes)
end

-- The same for what is answered at once. Whoever waits for that over a dead line soon gets another one.
function LuaNetwork.Ask(name, message)
    LuaNetwork.Send(name, message)
    Game.NetWork.NetWorkManager.ExpectLobbyAnswer()
end

local function Receive(fullName, id, buffer)
    if not fullName then
        Game.LogUtil.ErrorLog("There is no script message {0}", id)
        return
    end
    local name = fullName:match("[^.]+$")
    Game.LogUtil.DebugLog("receive {0}", name)
    local message = pb.Decode(fullName, buffer:ReadBuffer())
    if listeners[name] then
        Guard(listeners[name], message)
    end
    LuaRoot.OnEventListenByEventName(name, message)
end

function LuaNetwork.ReceiveLobbyMessage(id, buffer)
    Receive(pb.LobbyMessageName(id), id, buffer)
end

function LuaNetwork.ReceiveBattleMessage(id, buffer)
    Receive(pb.BattleMessageName(id), id, buffer)
end

return LuaNetwork
