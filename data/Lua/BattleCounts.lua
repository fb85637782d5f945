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

-- With its result, or when he leaves before.
function BattleCounts.End(isOver)
    if not running then return end
    local isWon = isOver and (Report.WaveCount() > 0 and Report.WavesOvercome() == Report.WaveCount() or Report.Rank() == 1)
    if isWon then
        Data.CountFinishedBattle(running)
    else
        Data.CountFaildBattle(running)
    end
    running = nil
end

return BattleCounts
