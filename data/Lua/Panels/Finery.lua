-- Heads, frames and titles: which there are, which the player has, and what brings the others.
local Finery = {HEAD = 6, FRAME = 7, TITLE = 8} -- Types of Item

local Toast = require("Toast")
local TextId = require("Rows").TextId
local Tables = Game.Table.TableManager
local TextHelper = Game.TextHelper

-- Each with its id, which is a row of its own table.
function Finery.All(type)
    local all = {}
    for item, rows in Tables.GetItem():Each() do
        if rows[0].Type == type then
            all[#all + 1] = {id = rows[0].TypeId, item = item, quality = rows[0].Quality,
                isOwned = Game.Lua.LuaDataUtil.GetBackpackItemCountByID(item) > 0}
        end
    end
    table.sort(all, function(a, b)
        if a.quality ~= b.quality then return a.quality < b.quality end
        return a.id < b.id
    end)
    return all
end

local function Source(item)
    for level, rows in Tables.GetBadgeAwardList():Each() do
        if rows[0].ItemId == item then return TextId.LEVEL_BRINGS, level end
    end
    for _, rows in Tables.GetStarBonus():Each() do
        for i = 0, rows[0]:GetBonusCount() - 1 do
            if rows[0]:GetBonusbyIndex(i) == item then return TextId.STARS_BRING, rows[0].StarNum end
        end
    end
    for _, rows in Tables.GetRank():Each() do
        for i = 0, rows[0]:GetRewardCount() - 1 do
            if rows[0]:GetRewardbyIndex(i) == item then
                return TextId.RANK_BRINGS, TextHelper.GetStrDicByID(rows[0].NameDic)
            end
        end
    end
end

function Finery.TellSource(entry)
    Toast.Say(Source(entry.item))
end

return Finery
