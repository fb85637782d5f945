-- The analytics know battles as levels: begun, won, or not.
local BattleCounts = {}

local Data, Report = Game.Lua.LuaDataUtil, Game.UI.BattleReport
local GUIDE = 1 -- a BattleType, which is counted by itself

local running -- the row of CopyScene

function BattleCounts.Begin()
    if not Report.HasPlayer() or Data.GetCurChooseBattle() == GUIDE then return end
    running = Data.GetCurBattleCopySceneId()
    Data.CountStartBattle(running)
end

-- With his place, or without when he leaves before.
function BattleCounts.End(place)
    if not running then return end
    if place == 1 then
        Data.CountFinishedBattle(running)
    else
        Data.CountFaildBattle(running)
    end
    running = nil
end

return BattleCounts
