-- Tells a level that was reached, and takes what it brings.
local Levels = {}

local LuaNetwork = require("LuaNetwork")
local Moments = require("Moments")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager

-- Whether experience brings him nothing more.
function Levels.IsHighest()
    local row = Tables.GetUserExpByID(tonumber(Data.GetPlayerLevel()), 0)
    return row ~= nil and row.LvUpNeedExp <= 0
end

-- Which the player has not been told of.
function Levels.Ask()
    LuaNetwork.Send("LuaMsg_Client2Lobby_RequestGetAwardBadgeLevels")
end

function Levels.Open(level)
    Moments.Tell("Prefab/Lobby/LevelPanel", function(view)
        view:Say("Title", TextId.LEVEL_RISE, level)
        view:Text("Flame/Number", level)
    end, function()
        LuaNetwork.Tell("LuaMsg_Client2Lobby_RequestGetBadgeAward", {Level = level}) -- it comes once
    end)
end

-- The highest brings what the others do, too.
LuaNetwork.Listen("LuaMsg_Lobby2Client_ResponseGetAwardBadgeLevels", function(message)
    local level = message.BadgeLevels[#message.BadgeLevels]
    if level then Levels.Open(level) end
end)

return Levels
