-- Tells once how a season ended.
local Season = {}

local LuaNetwork = require("LuaNetwork")
local Moments = require("Moments")
local RankSteps = require("RankSteps")
local Data = Game.Lua.LuaDataUtil

function Season.Ask()
    if Data.CanSettleSeasonEnd() then
        Data.SetCanSettleSeasonEnd(false)
        LuaNetwork.Send("LuaMsg_Client2Lobby_RequestSettleSeasonData")
    end
end

-- The scores at its end and at the next one's start.
function Season.Open(old, new)
    Moments.Tell("Prefab/Lobby/SeasonPanel", function(view)
        for part, score in pairs({Old = old, New = new}) do
            local rank = RankSteps.At(score)
            view:Picture("Box/" .. part .. "Shield", rank.Icon)
            view:Say("Box/" .. part, rank.NameDic)
        end
    end)
end

LuaNetwork.Listen("LuaMsg_Lobby2Client_ResponseSettleSeasonData", function(message)
    if #message.Score > 1 then
        Season.Open(message.Score[1], message.Score[2])
    end
end)

return Season
