-- A supply box shakes, bursts open, and its cards come one after the other. A tap shows them all at once.
local BoxOpening = {}

local Screen = require("Screen")
local Routines = require("Routines")
local Rows = require("Rows")
local TextId = Rows.TextId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager
local UIManager = Game.UI.UIManager
local UITools = Game.UI.UITools

local PANEL, MESSAGE = "Prefab/Lobby/BoxOpening", 6
local WORDS = 5 -- a Type of Item: what one can say in battles
local SHAKES, SHAKE, CARD_DELAY, GROWTH = 9, 0.06, 0.28, 0.14 -- how many, and seconds

local isHurried = false

-- Ends sooner when he is in a hurry, or has left.
local function Wait(node, seconds, onFrame)
    local start = Routines.Now()
    repeat
        Routines.Wait()
        if IsNil(node) then return end
        local part = isHurried and 1 or math.min((Routines.Now() - start) / seconds, 1)
        if onFrame then onFrame(part) end
    until part == 1
end

local function Grow(node)
    Wait(node, GROWTH, function(part)
        local size = 1 - (1 - part) ^ 3
        node.LocalScale = Vector3(size, size, 1)
    end)
end

local function ShowCard(view, card)
    local item = Tables.GetItemByID(card.TalentCardId, 0)
    view:Picture("Icon", item.Icon)
    view:TellItem("", card.TalentCardId)
    view:Say("Name", item.NameTxtId)
    local isNew = card.Type == 1
    local gain = item.Type == WORDS and TextId.NEW_WORDS or isNew and TextId.NEW_CARD
        or card.Type == 2 and TextId.MORE_COPIES or TextId.MORE_SHARDS
    view:Say("Gain", gain, item.TranslateToExp)
    view:Show("Glow", isNew)
    view.node.LocalScale = Vector3(0, 0, 1)
end

local function Play(view, cards)
    local box = view:Find("Box")
    for i = 1, SHAKES do
        if IsNil(box) then return end
        box.LocalEuler = Vector3(0, 0, (i % 2 * 2 - 1) * i)
        Wait(box, SHAKE)
    end
    if IsNil(box) then return end
    Screen.Sound(Rows.SoundId.BOX_OPENS)
    view:Show("Box", false)
    view:Fill("Cards", cards, ShowCard)
    for i = 1, #cards do
        Wait(box, CARD_DELAY)
        if IsNil(box) then return end
        if not isHurried then Screen.Sound(Screen.GAIN) end
        Grow(view.rows.Cards[i].node)
    end
    if not IsNil(box) then view:Show("Take", true) end
end

local opened -- the box that the server was last asked to open, and the player's shells then

-- At once: else a second tap opens the next box before these cards cover the button.
local function Show(cards)
    UIManager.ShowUI(PANEL, MESSAGE, function(isOpen)
        if not isOpen then return end
        local view = Screen.Panel(PANEL, UITools.FindSubPathObj(PANEL, "Box").Parent)
        view:Picture("Box", Tables.GetItemByID(opened.id, 0).Icon)
        local shells = tonumber(Data.GetPlayerGold()) - opened.shells
        view:Show("Take/Shells", shells > 0)
        view:Text("Take/Shells/Count", "+" .. shells)
        isHurried = false
        view:OnClick("Shade", function() isHurried = true end)
        view:OnClick("Take", function() UIManager.CloseUI(PANEL, MESSAGE) end)
        Routines.Start(Play, view, cards)
    end, nil, false)
end

-- The key is that of a tied box.
function BoxOpening.Open(boxId, key)
    opened = {id = boxId, shells = tonumber(Data.GetPlayerGold())}
    Data.SendMsgOpenSupplyBox(boxId, key or 0)
end

LuaRoot.AddListener("NewBoxOpenPanel_UpdateSupplyBoxCrad", function()
    if opened then
        require("Cards").Ask() -- what he has by now
        require("Words").Ask()
        Show(Screen.List(Data.GetSupplyBoxProCards()))
    end
end)

return BoxOpening
