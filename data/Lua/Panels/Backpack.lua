-- What the player owns, the shop for supply boxes, and the tied boxes that battles bring.
local Backpack = {}

local Asking = require("Asking")
local Screen = require("Screen")
local BoxOpening = require("BoxOpening")
local LuaNetwork = require("LuaNetwork")
local TiedBoxes = require("TiedBoxes")
local Toast = require("Toast")
local TextHelper = Game.TextHelper
local TextId, BoxPartId = require("Rows").TextId, require("Rows").BoxPartId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager

local SUPPLY_BOX, WORDS = 4, 5 -- Types of Item
local CRYSTALS = 2   -- a BuyType of BuyBox

local new = {} -- ids of what came since he last opened the bag
local chosen -- in each tab: an item's id or a shop's row
local bought -- what the shop shall sell
local first  -- the tab that shall open next

local function ShowItem(view, item)
    view:Picture("Icon", item.Icon)
    view:Say("Name", item.NameTxtId)
end

local function ChooseFrom(entries, key)
    for _, entry in ipairs(entries) do
        if entry[key] == chosen then return entry end
    end
    chosen = entries[1] and entries[1][key]
    return entries[1]
end

-- What supply boxes hold, each part with how many things the player can still use. Words come once, cards until they
-- have all their copies.
local function Parts()
    local parts = {}
    for id, text in pairs({[BoxPartId.COMMON] = TextId.COMMON_ODDS, [BoxPartId.RARE] = TextId.RARE_ODDS,
        [BoxPartId.RAREST] = TextId.RAREST_ODDS, [BoxPartId.WORDS] = TextId.WORDS_ODDS}) do
        local row, left = Tables.GetTreasureBoxByID(id, 0), 0
        for itemId in row.ItemList:gmatch("%d+") do
            local item = Tables.GetItemByID(tonumber(itemId), 0)
            local isOfUse = item.Type == WORDS and not require("Words").Has(item.TypeId)
                or item.Type ~= WORDS and require("Cards").HasRoom(item.TypeId)
            left = left + (isOfUse and 1 or 0)
        end
        parts[id] = {text = text, weight = row.BaseWeight, left = left, share = 0}
    end
    return parts
end

local function HasSomethingNew(parts)
    for _, part in ipairs(parts) do
        if part.left > 0 then return true end
    end
    return false
end

-- Adds up how many of so many things each part gives on average, as the server draws them: nothing comes twice, so the
-- odds change from one to the next. Returns how many are left to be shards.
local function Share(parts, count, chance)
    local sum, shards = 0, 0
    for _, part in ipairs(parts) do sum = sum + (part.left > 0 and part.weight or 0) end
    if count == 0 or sum == 0 then return count * chance end
    for _, part in ipairs(parts) do
        if part.left > 0 then
            local own = chance * part.weight / sum
            part.share, part.left = part.share + own, part.left - 1
            shards = shards + Share(parts, count - 1, own)
            part.left = part.left + 1
        end
    end
    return shards
end

-- Of each thing in a supply box, in hundredths. One of a rare kind may be sure; then these are the others.
local function Odds(box)
    local parts, count, words = Parts(), box.Quality + 1, {}
    if not HasSomethingNew(parts) then return TextHelper.GetStrDicByID(TextId.NOTHING_NEW_IN_BOX) end
    local sure = parts[box:GetTreasureLevelIdbyIndex(0)]
    if sure then sure.left, count = 0, count - 1 end
    parts[#parts + 1] = {text = TextId.SHARDS_ODDS, weight = 0, left = 0, share = Share(parts, count, 1)}
    for _, part in ipairs(parts) do
        if part.share > 0 then
            words[#words + 1] = TextHelper.GetStrDicByID(part.text, math.floor(part.share * 100 / count + 0.5))
        end
    end
    local odds = Screen.Join(words)
    return sure and TextHelper.GetStrDicByID(TextId.OTHER_ODDS, odds) or odds
end

local function ShowDetails(screen, item, count, empty)
    screen:Show("Details", item ~= nil)
    screen:Show("Empty", item == nil)
    screen:Say("Empty", empty or TextId.BAG_EMPTY)
    if not item then return end
    local view = screen:Part("Details")
    ShowItem(view, item)
    view:Say("Count", TextId.YOU_HAVE, count)
    local words = TextHelper.GetStrDicByID(tonumber(item.Des))
    view:Text("Words", item.Type == SUPPLY_BOX and words .. "\n" .. Odds(item) or words)
    return view
end

-- He sees it now. The server is told first, as it is told of what he hasn't seen.
local function MarkSeen()
    local isAnyNew = false
    for _, held in Data.GetBackpackItems():Each() do
        if not held.ItemBeLookOvered then
            new[held.ItemId], isAnyNew = true, true
        end
    end
    if not isAnyNew then return end
    Data.SendMsgUpdateItemBeLookOveredState()
    for _, held in Data.GetBackpackItems():Each() do held.ItemBeLookOvered = true end
    require("Lobby").Refresh()
end

local function ShowBag(screen)
    MarkSeen()
    local items = {}
    for _, held in Data.GetBackpackItems():Each() do
        local row = Tables.GetItemByID(held.ItemId, 0)
        if row then
            items[#items + 1] = {id = held.ItemId, count = held.ItemCount, isNew = new[held.ItemId], row = row}
        end
    end
    table.sort(items, function(a, b) return a.id < b.id end) -- what has changed keeps its place
    local shown = ChooseFrom(items, "id")
    screen:Fill("List/Items", items, function(cell, item)
        cell:Picture("", item == shown and "RowChosen" or "Row")
        ShowItem(cell, item.row)
        cell:TellItem("", item.id)
        cell:Text("Count", item.count)
        cell:Show("New", item.isNew or false)
        cell:OnClick("", function()
            chosen = item.id
            ShowBag(screen)
        end)
    end)
    local view = ShowDetails(screen, shown and shown.row, shown and shown.count)
    if not view then return end
    local isBox = shown.row.Type == SUPPLY_BOX
    view:Show("Do", isBox or shown.row.CanBeUse == 1)
    view:Say("Do/Text", isBox and TextId.OPEN or TextId.USE)
    view:Price("Do")
    view:Enable("Do", isBox or not require("Levels").IsHighest())
    view:OnAsk("Do", isBox and "ResponseOpenSupplyBox" or "ResponseUseItem", function()
        if isBox then
            BoxOpening.Open(shown.id)
        else
            Data.SendMsgRequestUseItem(shown.id, 1)
        end
    end)
    view:Show("Sell", shown.row.CanBeSale == 1)
    view:Say("Sell/Text", TextId.SELL, shown.row.OutPrice)
    view:OnAsk("Sell", "ResponseSellItem", function() Data.SendMsgRequestSellItem(shown.id, 1) end,
        TextId.SELL_QUESTION, TextHelper.GetStrDicByID(shown.row.NameTxtId), shown.row.OutPrice)
end

local function ShowShop(screen)
    local offers = {}
    for _, offer in Data.GetSupplyBoxShopItems():Each() do
        offers[#offers + 1] = {id = offer.Id, offer = offer, row = Tables.GetItemByID(offer.BoxId, 0)}
    end
    local shown = ChooseFrom(offers, "id")
    screen:Fill("List/Items", offers, function(cell, entry)
        cell:Picture("", entry == shown and "RowChosen" or "Row")
        ShowItem(cell, entry.row)
        cell:TellItem("", entry.offer.BoxId)
        cell:Text("Count", entry.offer.BoxNumber > 1 and entry.offer.BoxNumber or "")
        cell:Show("New", false)
        cell:OnClick("", function()
            chosen = entry.id
            ShowShop(screen)
        end)
    end)
    local view = ShowDetails(screen, shown and shown.row, shown and Data.GetBackpackItemCountByID(shown.offer.BoxId))
    if not view then return end
    local isForCrystals = shown.offer.BuyType == CRYSTALS
    view:Show("Sell", false)
    view:Show("Do", true)
    view:Say("Do/Text", TextId.BUY)
    view:Price("Do", isForCrystals and "Crystal" or "Shell", shown.offer.BuyNumber)
    local purse = isForCrystals and Data.GetPlayerDiamond() or Data.GetPlayerGold()
    view:Enable("Do", tonumber(purse) >= shown.offer.BuyNumber and HasSomethingNew(Parts()))
    view:OnAsk("Do", "BuySupplyBox_Response", function()
        bought = shown.id
        LuaNetwork.Send("LuaMsg_Client2Lobby_BuySupplyBox_Request", {ShopItemId = shown.id, ShopNum = 1})
    end, isForCrystals and TextId.CRYSTALS_QUESTION, Game.TextHelper.GetStrDicByID(shown.row.NameTxtId), shown.offer.BuyNumber)
end

-- How many tied boxes have something to tell.
local function ShowNews(screen)
    local count = TiedBoxes.Waiting()
    screen:Show("Tabs/Tied/Badge", count > 0)
    screen:Text("Tabs/Tied/Badge/Text", count)
end

local function ShowTied(screen)
    local boxes = TiedBoxes.All()
    local shown = ChooseFrom(boxes, "id")
    screen:Fill("List/Items", boxes, function(cell, box)
        cell:Picture("", box == shown and "RowChosen" or "Row")
        cell:TellItem("", box.item)
        cell:Picture("Icon", box.row.BoxIcon)
        cell:Say("Name", box.row.DesDic)
        cell:Text("Count", TiedBoxes.State(box))
        cell:Show("New", TiedBoxes.IsNew(box))
        cell:OnClick("", function()
            chosen = box.id
            ShowTied(screen)
        end)
    end)
    local view = ShowDetails(screen, shown and Tables.GetItemByID(shown.item, 0), 0, TextId.NO_TIED_BOXES)
    if not view then return end
    if TiedBoxes.IsNew(shown) then
        TiedBoxes.Look(shown)
        ShowNews(screen)
        require("Lobby").Refresh()
    end
    view:Show("Sell", false)
    TiedBoxes.ShowDetails(view, shown)
end

local shows = {Bag = ShowBag, Shop = ShowShop, Tied = ShowTied}

local function Show(screen)
    ShowNews(screen)
    screen.tab, first = first or screen.tab, nil
    screen:Tabs({"Bag", "Tied", "Shop"}, function(tab)
        screen:Part("Details"):Enable("Do", true)
        shows[tab](screen)
    end)
end

local function CountNew()
    local count = 0
    for _, item in Data.GetBackpackItems():Each() do
        count = count + (item.ItemBeLookOvered and 0 or 1)
    end
    return count
end

-- What he hasn't looked at yet.
function Backpack.Waiting()
    return TiedBoxes.Waiting() + CountNew()
end

function Backpack.Ask()
    TiedBoxes.Ask()
end

local function AskAll()
    TiedBoxes.Ask()
    require("Words").Ask()
    require("Cards").Ask()
end

function Backpack.Open()
    new = {}
    first = CountNew() == 0 and TiedBoxes.Waiting() > 0 and "Tied" or "Bag" -- where the news is
    Screen.Open("BackpackScreen", AskAll, Show, "BackpackPanel_UpdateItemDataList", "GloblePanel_UpdateUserData",
        "TiedBoxesChanged", "LuaMsg_Lobby2Client_GetTalentCardList_Response",
        "LuaMsg_Lobby2Client_GetCommunicationList_Response")
end

LuaRoot.AddListener("LuaMsg_Lobby2Client_BuySupplyBox_Response", function(message)
    Screen.Sound(message.Result == 0 and Screen.GAIN or Screen.REFUSED)
    if bought and message.Result == 0 then Data.CountBuyBox(bought, 1) end
end)

-- All that one uses is double experience. Of two the second one is kept.
LuaRoot.AddListener("BackpackPanel_UpdateItemDataList", function()
    if Asking.IsWaiting("ResponseUseItem") then Toast.Say(TextId.EXPERIENCE_DOUBLED) end
end)

return Backpack
