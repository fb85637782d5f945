-- Tells once how a season ended.
local Season = {}

local LuaNetwork = require("LuaNetwork")
local Screen = require("Screen")
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager

function Season.Ask()
    if Data.CanSettleSeasonEnd() then
        Data.SetCanSettleSeasonEnd(false)
        LuaNetwork.Send("LuaMsg_Client2Lobby_RequestSettleSeasonData")
    end
end

-- The scores at its end and at the next one's start.
function Season.Open(old, new)
    Screen.Open("SeasonPanel", function(screen)
        for part, score in pairs({Old = old, New = new}) do
            local rank = Tables.GetRankByID(Game.Utils.GetRankByScore(score), 0)
            screen:Picture("Box/" .. part .. "Shield", rank.Icon)
            screen:Say("Box/" .. part, rank.NameDic)
        end
    end)
end

LuaNetwork.Listen("LuaMsg_Lobby2Client_ResponseSettleSeasonData", function(message)
    if #message.Score > 1 then
        Season.Open(message.Score[1], message.Score[2])
    end
end)

return Season
