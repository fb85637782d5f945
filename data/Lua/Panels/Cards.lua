-- Weapon cards: what each does, how it gets better, and which the player carries into battles.
local Cards = {}

local Asking = require("Asking")
local Screen = require("Screen")
local LuaNetwork = require("LuaNetwork")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager

local MAIN_WEAPON = 5 -- slots, as TalentSlot numbers them; the others are blue, white, red and yellow
local SLOT_NAMES =
    {TextId.BLUE_WEAPON, TextId.WHITE_WEAPON, TextId.RED_WEAPON, TextId.YELLOW_WEAPON, TextId.MAIN_WEAPON}
local SLOT_COLOURS = {"8fd0ff", "ffffff", "ff8a6c", "ffd668", "ffb868"}
local TOP_LEVEL = 3
local SHARDS_FOR_NEW = 20

local owned = {}            -- the server's records by card id
local groups = {{}, {}, {}} -- of card ids
local group = 1             -- the one in use
local new = {}              -- ids of those that he hasn't looked at
local chosen                -- card id

local function Next(card) -- what the next level costs
    return Tables.GetTalentCardLevelByID(card.row:GetLvAttrbyIndex(card.level), 0)
end

local function CanRise(card)
    if not card.isOwned or card.level >= TOP_LEVEL then return false end
    local costs = Next(card)
    return card.exp >= costs.LvUpExp and tonumber(Data.GetPlayerGold()) >= costs.LvUpGold
end

-- Main weapons first, then by slot; within a slot as in the table.
local function AllCards()
    local cards = {}
    for id, rows in Tables.GetTalentCard():Each() do
        local record = owned[id]
        cards[#cards + 1] = {
            id = id, row = rows[0], place = #cards, isOwned = record ~= nil,
            level = record and record.CardLevel or 0, exp = record and record.CardExp or 0,
        }
    end
    table.sort(cards, function(a, b)
        local slotA, slotB = a.row.TalentSlot % MAIN_WEAPON, b.row.TalentSlot % MAIN_WEAPON
        if slotA ~= slotB then return slotA < slotB end
        return a.place < b.place
    end)
    return cards
end

local function IsCarried(card)
    for _, id in ipairs(groups[group]) do
        if id == card.id then return true end
    end
    return false
end

-- Whether copies are still of use to it.
function Cards.HasRoom(cardId)
    local record = owned[cardId]
    if not record then return true end
    local row, missing = Tables.GetTalentCardByID(cardId, 0), -record.CardExp
    for level = record.CardLevel, TOP_LEVEL - 1 do
        missing = missing + Tables.GetTalentCardLevelByID(row:GetLvAttrbyIndex(level), 0).LvUpExp
    end
    return missing > 0
end

-- What stands in place of its level.
function Cards.Level(cardId)
    local record = owned[cardId]
    return Game.TextHelper.GetStrDicByID(record and TextId.LEVEL or TextId.CARD_NOT_FOUND, record and record.CardLevel + 1)
end

-- Those that go into the next battle, by their ids.
function Cards.Carried()
    return groups[group]
end

local CARRIED = "SetCardGroupInfo_Response"

-- The group in use, once the server has heard all that he chose.
local function GroupToBe()
    local cards = groups[group]
    for _, choice in ipairs(Asking.Underway(CARRIED)) do
        if choice.GroupIndex == group - 1 then cards = choice.CardGroupList end
    end
    return cards
end

-- In place of the one that has its slot, once the server has agreed.
local function Carry(card)
    local list = {card.id}
    for _, id in ipairs(GroupToBe()) do
        if Tables.GetTalentCardByID(id, 0).TalentSlot ~= card.row.TalentSlot then
            list[#list + 1] = id
        end
    end
    return LuaNetwork.Tell("LuaMsg_Client2Lobby_SetCardGroupInfo_Request",
        {GroupIndex = group - 1, CardGroupList = list})
end

local function Part(card) -- of the way to the next level
    return card.level >= TOP_LEVEL and 1 or math.min(card.exp / Next(card).LvUpExp, 1)
end

-- Once he has chosen it.
local function Look(card)
    if not new[card.id] then return end
    new[card.id] = nil
    local ids = {}
    for id in pairs(new) do ids[#ids + 1] = id end
    LuaNetwork.Tell("LuaMsg_Client2Lobby_SetNewCardID_Request", {IdList = ids})
    require("Lobby").Refresh()
end

local function SpendShards(card, count)
    LuaNetwork.Send("LuaMsg_Client2Lobby_SynthesisCard_Request", {CardId = card.id, SynType = 1, SynNum = count})
end

-- What the orange button does: shells improve a card that has its copies, and shards make one that he lacks.
local function OfferRise(view, card)
    if not card.isOwned then
        view:Say("Rise/Text", TextId.MAKE)
        view:Price("Rise", "Card", SHARDS_FOR_NEW)
        view:Enable("Rise", tonumber(Data.GetPlayerCardFragment()) >= SHARDS_FOR_NEW)
        return view:OnAsk("Rise", "SynthesisCard_Response", function() SpendShards(card, SHARDS_FOR_NEW) end)
    end
    local missing = Next(card).LvUpExp - card.exp
    view:Say("Rise/Text", TextId.IMPROVE)
    view:Price("Rise", "Shell", Next(card).LvUpGold)
    view:Enable("Rise", CanRise(card), missing > 0 and Game.TextHelper.GetStrDicByID(TextId.COPIES_MISSING, missing))
    view:OnAsk("Rise", "LevelUpCard_Response", function()
        LuaNetwork.Send("LuaMsg_Client2Lobby_LevelUpCard_Request", {CardId = card.id})
    end)
end

-- Shards stand for missing copies. A button of its own spends them, so that nobody does who improves twice.
local function OfferCopies(view, card)
    local missing = card.isOwned and card.level < TOP_LEVEL and Next(card).LvUpExp - card.exp or 0
    view:Show("AddCopies", missing > 0)
    if missing <= 0 then return end
    local shards = tonumber(Data.GetPlayerCardFragment())
    local count = shards > 0 and math.min(missing, shards) or missing
    view:Price("AddCopies", "Card", count)
    view:Enable("AddCopies", shards > 0)
    view:OnAsk("AddCopies", "SynthesisCard_Response", function() SpendShards(card, count) end)
end

-- As far as the unit strikes that a stage sets up, or else as far as it is aimed; none for what isn't.
local function Reach(stage)
    if stage.SkillIndicatorID < 1 then return end
    local unit = Tables.GetObjSumBaseAttrByID(stage:GetParamValuebyIndex(0), 0)
    local own = Tables.GetSkillSumByID(unit.SkillID, 0).DamageRange
    return math.floor((own > 0 and own or stage.MaxDamageRange) + 0.5)
end

local function Range(least, most)
    return least == most and least or least .. "–" .. most
end

-- A weapon that can be drawn takes longer then, and reaches farther.
local function Figures(card)
    local level = Tables.GetTalentCardLevelByID(card.row:GetLvAttrbyIndex(card.level), 0)
    local skill = Tables.GetSkillTribeBaseByID(level.SkillId, 0)
    local first, last, drawn = Tables.GetSkillTribeStageByID(skill:GetSkillExStagebyIndex(0), 0), nil, 0
    for i = 0, skill:GetSkillExStageCount() - 1 do
        local stage = Tables.GetSkillTribeStageByID(skill:GetSkillExStagebyIndex(i), 0)
        if stage then
            last, drawn = stage, drawn + (last and last.FillingTime or 0)
        end
    end
    local seconds = Range(skill.CDTime / 1000, (skill.CDTime + drawn) / 1000)
    local reach = Reach(last)
    return Game.TextHelper.GetStrDicByID(reach and TextId.RESTS_AND_REACHES or TextId.RESTS, seconds,
        reach and Range(Reach(first), reach))
end

local function ShowDetails(view, card)
    view:Picture("Icon", card.row.SkillIcon)
    view:Say("Name", card.row.Name)
    view:Colour("Slot", SLOT_COLOURS[card.row.TalentSlot])
    view:Say("SlotText", SLOT_NAMES[card.row.TalentSlot])
    view:Say("Level", card.isOwned and TextId.LEVEL or TextId.CARD_NOT_FOUND, card.level + 1)
    view:Say("Words", card.row.DetailDesc)
    view:Text("Figures", Figures(card))

    local percent = math.floor(card.row:GetDetailPercentbyIndex(0) * 100 + 0.5) -- for each level
    local better = card.isOwned and card.level < TOP_LEVEL and " [9fdc6a]+" .. percent .. "%[-]" or ""
    view:Say("GainText", card.row:GetDetailbyIndex(0))
    view:Text("Gain", "+" .. percent * card.level .. "%" .. better)
    view:Bar("GainBar", card.level / TOP_LEVEL)
    local isTop = card.level >= TOP_LEVEL
    view:Text("Copies", isTop and Game.TextHelper.GetStrDicByID(TextId.MASTERED)
        or card.isOwned and card.exp .. "/" .. Next(card).LvUpExp
        or Data.GetPlayerCardFragment() .. "/" .. SHARDS_FOR_NEW)
    view:Bar("CopiesBar", card.isOwned and Part(card)
        or math.min(tonumber(Data.GetPlayerCardFragment()) / SHARDS_FOR_NEW, 1))

    view:Text("Shards", Data.GetPlayerCardFragment())
    view:Show("Carry", card.isOwned)
    view:Say("Carry/Text", IsCarried(card) and TextId.CARRIED or TextId.CARRY)
    view:Enable("Carry", not IsCarried(card))
    view:OnChoose("Carry", CARRIED, function() return Carry(card) end)
    view:Show("Rise", not isTop)
    if not isTop then OfferRise(view, card) end
    OfferCopies(view, card)
end

local function ShowCard(cell, card)
    cell:TellCard("", card.id)
    cell:Picture("", card.id == chosen and "RowChosen" or "Row")
    cell:Colour("Slot", SLOT_COLOURS[card.row.TalentSlot])
    cell:Picture("Icon", card.row.SkillIcon)
    cell:Widget("Icon", "UISprite").Alpha = card.isOwned and 1 or 0.35
    cell:Say("Name", card.isOwned and card.row.Name or TextId.CARD_NOT_FOUND)
    cell:Show("Level", card.isOwned)
    cell:Say("Level", TextId.LEVEL, card.level + 1)
    cell:Show("Carried", IsCarried(card))
    cell:Show("CanRise", CanRise(card))
    cell:Show("New", new[card.id] == true)
    cell:Show("Bar", card.isOwned)
    cell:Bar("Bar", Part(card))
end

local function Show(screen)
    local cards, count, shown = AllCards(), 0, nil
    chosen = chosen or cards[1].id
    for _, card in ipairs(cards) do
        count = count + (card.isOwned and 1 or 0)
        shown = card.id == chosen and card or shown
    end
    screen:Text("Count", count .. "/" .. #cards)
    screen:OnClick("Words", require("Words").Open)
    screen:Fill("Groups", groups, function(button, _, i)
        button:Text("Text", i)
        button:Show("Chosen", i == group)
        button:OnChoose("", "SetCardGroupIndex_Response", function()
            LuaNetwork.Tell("LuaMsg_Client2Lobby_SetCardGroupIndex_Request", {GroupIndex = i - 1})
        end)
    end)
    screen:Fill("List/Cards", cards, function(cell, card)
        ShowCard(cell, card)
        cell:OnClick("", function()
            chosen = card.id
            Look(card)
            Show(screen)
        end)
    end)
    ShowDetails(screen:Part("Details"), shown)
end

-- How many are new, or could get better: the red dot in the lobby.
function Cards.Waiting()
    local count = 0
    for _, card in ipairs(AllCards()) do
        count = count + ((CanRise(card) or new[card.id]) and 1 or 0)
    end
    return count
end

function Cards.Ask()
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetTalentCardList_Request")
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetCardGroup_Request")
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetNewCardID_Request")
end

function Cards.Open()
    Screen.Open("CardsScreen", Cards.Ask, Show, "LuaMsg_Lobby2Client_GetTalentCardList_Response",
        "LuaMsg_Lobby2Client_GetCardGroup_Response", "LuaMsg_Lobby2Client_SetCardGroupInfo_Response",
        "LuaMsg_Lobby2Client_SetCardGroupIndex_Response", "LuaMsg_Lobby2Client_LevelUpCard_Response",
        "LuaMsg_Lobby2Client_SynthesisCard_Response", "LuaMsg_Lobby2Client_GetNewCardID_Response", "GloblePanel_UpdateUserData")
end

-- ---- what the server tells

LuaNetwork.Hear("GetTalentCardList_Response", function(message)
    owned = {}
    for _, record in ipairs(message.CardList) do
        owned[record.CardId] = record
    end
    require("Lobby").Refresh()
end)

LuaNetwork.Hear("GetNewCardID_Response", function(message)
    new = {}
    for _, id in ipairs(message.GetNewCardID) do new[id] = true end
    require("Lobby").Refresh()
end)

LuaNetwork.Hear("GetCardGroup_Response", function(message)
    groups = {message.CardGroup1, message.CardGroup2, message.CardGroup3}
    group = message.GroupIndex + 1
end)

LuaNetwork.Hear("SetCardGroupIndex_Response", function(message) group = message.GroupIndex + 1 end)

LuaNetwork.Hear(CARRIED, function(message)
    if message.Type ~= 0 then return Screen.Sound(Screen.REFUSED) end
    local told = Asking.Underway(CARRIED)[1]
    if told then groups[told.GroupIndex + 1] = told.CardGroupList end
end)

local function OnBetterCard(isDone, record)
    if isDone then
        owned[record.CardId] = record
        Screen.Sound(Screen.GAIN)
        require("Lobby").Refresh()
    else
        Screen.Sound(Screen.REFUSED)
    end
end
LuaNetwork.Hear("LevelUpCard_Response", function(message)
    OnBetterCard(message.levelUpResult, message)
    if message.levelUpResult then Data.CountLevelUpCard(message.CardId, message.CardLevel) end
end)
LuaNetwork.Hear("SynthesisCard_Response", function(message)
    OnBetterCard(message.SynResult, message)
    if message.SynResult then Data.CountMakeCard(message.CardId, 1) end
end)

return Cards
