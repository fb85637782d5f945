-- Where a score stands among the ranks.
local RankSteps = {}

local Tables = Game.Table.TableManager

function RankSteps.At(score)
    return Tables.GetRankByID(Game.Utils.GetRankByScore(score), 0)
end

-- How much of the way through a rank it has gone. The highest one has no end.
function RankSteps.Part(rank, score)
    if rank.HighSection <= 0 then return 1 end
    return math.max(math.min((score - rank.LowSection) / (rank.HighSection + 1 - rank.LowSection), 1), 0)
end

return RankSteps
