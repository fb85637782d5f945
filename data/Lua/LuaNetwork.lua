-- The scripts' own messages, as tables. Each also comes as an event of its name (LuaRoot.AddListener).
--     LuaNetwork.Listen("LuaMsg_Lobby2Client_MatchResult", function(message) ... end)
--     LuaNetwork.Send("LuaMsg_Client2Lobby_RequestMatch", {BattleId = 11})
local LuaNetwork = {}

local Routines = require("Routines")

local SILENCE = 6 -- seconds

local listeners = {} -- one function for each message name
local patience       -- the routine that waits for any word of the lobby server, also after its end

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

-- The same for what is answered at once. A dead line doesn't say so, and the connection gives it up after a minute only:
-- whoever waits for the answer gets a new line sooner.
function LuaNetwork.Ask(name, message)
    LuaNetwork.Send(name, message)
    patience = patience or Routines.Start(function()
        Routines.Wait(SILENCE)
        Game.NetWork.NetWorkManager.DisconnectLobbyServer()
    end)
end

local function EndPatience()
    if patience then Routines.Stop(patience) end
    patience = nil
end
LuaRoot.AddListener("SignedIn", EndPatience)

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
    EndPatience()
    Receive(pb.LobbyMessageName(id), id, buffer)
end

function LuaNetwork.ReceiveBattleMessage(id, buffer)
    Receive(pb.BattleMessageName(id), id, buffer)
end

return LuaNetwork
