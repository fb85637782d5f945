-- What a held finger tells of an item or a card (View.TellItem, View.TellCard): its panel, which lies above all others,
-- and what only scripts know of an item.
local ItemTip = {}

local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager
local UIManager = Game.UI.UIManager

local CARD, WORDS = 3, 5 -- Types of Item
local PANEL, ABOVE_ALL = "Prefab/Common/CommonTip", 9 -- the layer

-- Once for all screens; it stays.
function ItemTip.Open()
    if IsNil(UIManager.Instance():GetUIObjByPath("CommonTip")) then
        UIManager.ShowUI(PANEL, ABOVE_ALL)
    end
end

-- What he has of it.
local function Owned(item, itemId)
    if item.Type == CARD then return require("Cards").Level(item.TypeId) end
    local purse = {Shell = Data.GetPlayerGold, Crystal = Data.GetPlayerDiamond, Shard = Data.GetPlayerCardFragment}
    local count = purse[item.Icon] and purse[item.Icon]()
        or item.Type == WORDS and (require("Words").Has(item.TypeId) and 1 or 0)
        or Data.GetBackpackItemCountByID(itemId) + require("TiedBoxes").Count(itemId)
    return Game.TextHelper.GetStrDicByID(TextId.YOU_HAVE, count)
end

LuaRoot.AddListener("GlobalControl_SetCommonItemInfo", function(icon, itemId)
    local item = Tables.GetItemByID(itemId, 0)
    for _, part in ipairs({"Item", "Count", "Level", "TypeWeapon"}) do
        icon:Find(part):SetActive(part == "Item" or part == "Count")
    end
    icon:Find("Item"):GetComponent("UISprite").SpriteName = item.Icon
    icon:Find("Count"):GetComponent("UILabel"):SetText(Owned(item, itemId))
end)

return ItemTip
