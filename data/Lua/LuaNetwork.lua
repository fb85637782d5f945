-- The scripts' own messages, as tables. Each also comes as an event of its name (LuaRoot.AddListener).
--     LuaNetwork.Listen("LuaMsg_Lobby2Client_MatchResult", function(message) ... end)
--     LuaNetwork.Send("LuaMsg_Client2Lobby_RequestMatch", {BattleId = 11})
local LuaNetwork = {}

local listeners = {} -- one function for each message name

function LuaNetwork.Listen(name, listener)
    listeners[name] = listener
end

local ANSWER = "LuaMsg_Lobby2Client_"

-- What the lobby server answers, named without its beginning. As many may hear it as want to. Of the client's own
-- messages they hear once it has handled them, without a table.
function LuaNetwork.Hear(answer, hear)
    LuaRoot.AddListener(ANSWER .. answer, hear)
end
LuaRoot.AddListener("WaitingPanel_InMessagesCTL", function(id)
    local name = pb.ClientMessageName(id)
    if name then LuaRoot.OnEventListenByEventName(ANSWER .. (name:match("_Lobby2Client_(.+)") or name:match("Msg_(.+)"))) end
end)

-- Whether the lobby server hears him just now, over a line that isn't known to be dead.
function LuaNetwork.IsSignedIn()
    return Game.NetWork.NetWorkManager.IsSignedIn()
end

-- To the lobby server. Without a table it is an empty message. It is lost with its connection.
function LuaNetwork.Send(name, message)
    local bytes, id = pb.Encode(name, message or {})
    Game.NetWork.NetWorkManager.SendLobbyLuaMessage(id, bytes)
end

-- The same for what the player has chosen or said: it arrives, if need be over the next connection, and may do so
-- twice. So it is nothing that costs. Returns the table, for View.OnChoose.
function LuaNetwork.Tell(name, message)
    local bytes, id = pb.Encode(name, message or {})
    Game.NetWork.NetWorkManager.TellLobbyLuaMessage(id, bytes)
    return message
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
