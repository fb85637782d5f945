-- The tribes: how each looks and fights, which the player has, and which he leads into battles.
local Tribes = {}

local Screen = require("Screen")
local LuaNetwork = require("LuaNetwork")
local Skins = require("Skins")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager

local SIZE = 0.54  -- so that three find room
local CRYSTALS = 2 -- a price's type; others are shells

local owned = {}  -- by tribe id
local led         -- the one he fights with
local chosen = 1
local onStage     -- the tribe and the skin whose people stand there
local tried       -- the skin that is looked at, if not the one that is worn

local function AllTribes()
    local tribes = {}
    for id, rows in Tables.GetNewTribe():Each() do
        tribes[#tribes + 1] = {id = id, row = rows[0], isOwned = owned[id] == true}
    end
    return tribes
end

-- The band stands on the showcase stage, which fills the screen behind the panels, and shows itself.
local function ShowBand(screen, tribe, skin)
    local wanted = tribe.id .. " " .. skin.id
    if onStage == wanted then return end
    onStage = wanted
    Data.SetFakeObjRootPos(screen:Find("Stage/TopLeft"), screen:Find("Stage/BottomRight"))
    Data.SetFakeCameraMode(0)
    Data.ShowFakeObj(true)
    for _, figure in Tables.GetTribeShow()[tribe.row.TribeShow]:Each() do
        local node = Skins.NewPerson(figure.ResPath, tribe.id, skin.id)
        node:SetParent(Data.GetFakeObjTrans(), false)
        node.LocalPosition = Vector3(figure.PosX, figure.PosY, figure.PosZ)
        node.LocalEuler = Vector3(0, figure.FaceDirection, 0)
        node.LocalScale = Vector3(SIZE, SIZE, SIZE)
        node:GetComponent("AniActionTx"):ChangeAniState()
    end
end

-- The orange button of both tabs.
local function Offer(view, text, coin, price, isEnabled)
    view:Say("Do/Text", text)
    view:Price("Do", coin, price)
    view:Enable("Do", isEnabled)
end

local function OfferTribe(view, tribe)
    local isLed = tribe.id == led
    local price, isForCrystals = tribe.row:GetPricebyIndex(0), tribe.row:GetPriceTypebyIndex(0) == CRYSTALS
    local purse = tonumber(isForCrystals and Data.GetPlayerDiamond() or Data.GetPlayerGold())
    local offer = isLed and TextId.TRIBE_LED or tribe.isOwned and TextId.LEAD_TRIBE or TextId.RECRUIT
    Offer(view, offer, isForCrystals and "Crystal" or "Shell",
        not tribe.isOwned and price or nil, not isLed and (tribe.isOwned or purse >= price))
    if tribe.isOwned then
        return view:OnChoose("Do", "SetSkinId_Response", function()
            LuaNetwork.Tell("LuaMsg_Client2Lobby_SetSkinId_Request", {TribeId = tribe.id})
        end)
    end
    view:OnAsk("Do", "BuyTribe_Response", function()
        LuaNetwork.Send("LuaMsg_Client2Lobby_BuyTribe_Request", {TribeId = tribe.id, BuyType = 0})
    end, isForCrystals and TextId.CRYSTALS_QUESTION, Game.TextHelper.GetStrDicByID(tribe.row.Name), price)
end

local function ShowSkills(view, row)
    view:Say("Skills/Story", row.StoryDes)
    for i, name in ipairs({row.Attr1Name, row.Attr2Name, row.Attr3Name}) do
        local attribute = "Attr" .. i
        view:Say("Skills/" .. attribute .. "/Text", name)
        view:Bar("Skills/" .. attribute .. "/Bar", row:GetAttrbyIndex(i - 1) / row[attribute .. "Max"])
    end
end

local function ShowLooks(view, tribe, skins, shown, choose)
    view:Fill("Looks", skins, function(row, skin)
        row:Show("Chosen", skin == shown)
        row:Picture("Icon", skin.row and skin.row.HeadIcon or "skin_plain")
        row:Say("Name", skin.row and skin.row.NameTxtId or TextId.PLAIN_CLOTHES)
        row:Show("Worn", skin.isWorn)
        row:Show("Locked", not skin.isOwned)
        row:OnClick("", function() choose(skin) end)
    end)
    if not tribe.isOwned then return OfferTribe(view, tribe) end -- before it gets new clothes
    local price = not shown.isOwned and shown.row.GoldPrice or nil
    Offer(view, shown.isWorn and TextId.WORN or shown.isOwned and TextId.WEAR or TextId.GET_SKIN, "Shell", price,
        not shown.isWorn and (shown.isOwned or tonumber(Data.GetPlayerGold()) >= price))
    if shown.isOwned then
        view:OnChoose("Do", "UseTribeSkin_Response", function() Skins.Wear(tribe.id, shown.id) end)
    else
        view:OnAsk("Do", "BuyTribeSkinList_Response", function() Skins.Buy(shown.id) end)
    end
end

local function Show(screen)
    local tribes, shown = AllTribes(), nil
    for _, tribe in ipairs(tribes) do
        shown = tribe.id == chosen and tribe or shown
    end
    screen:Fill("List", tribes, function(row, tribe)
        local base = Tables.GetObjTribeBaseAttrByID(tribe.id, 0)
        row:Show("Chosen", tribe.id == chosen)
        row:Picture("Head", base.HeadIcon)
        row:Say("Name", tribe.row.Name)
        row:Show("Locked", not tribe.isOwned)
        row:Show("Led", tribe.id == led)
        row:OnClick("", function()
            chosen, tried = tribe.id, nil
            Show(screen)
        end)
    end)
    local skins, skin = Skins.Of(shown.id), nil
    for _, each in ipairs(skins) do
        if each.id == (tried or Skins.Worn(shown.id)) then skin = each end
    end
    local view = screen:Part("Details")
    view:Say("Name", shown.row.Name)
    view:Tabs({"Skills", "Looks"}, function(tab)
        view:Show("Skills", tab == "Skills")
        view:Show("Looks", tab == "Looks")
        if tab == "Skills" then
            ShowSkills(view, shown.row)
            return OfferTribe(view, shown)
        end
        ShowLooks(view, shown, skins, skin, function(other)
            tried = other.id
            Show(screen)
        end)
    end)
    ShowBand(screen, shown, skin)
end

local function Ask()
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetOwnTribeList_Request")
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetSkinId_Request")
    Skins.Ask()
end

function Tribes.Open()
    onStage, tried = nil, nil
    Screen.Open("TribesScreen", Ask, function(screen)
        require("Lobby").StepAside(screen)
        screen:WhenGone(function() Data.ShowFakeObj(false) end)
        Show(screen)
    end, "LuaMsg_Lobby2Client_GetOwnTribeList_Response", "LuaMsg_Lobby2Client_GetSkinId_Response",
        "LuaMsg_Lobby2Client_SetSkinId_Response", "LuaMsg_Lobby2Client_GetTribeSkinList_Response")
end

-- ---- what the server tells

LuaNetwork.Hear("GetOwnTribeList_Response", function(message)
    owned = {}
    for _, id in ipairs(message.OwnList) do owned[id] = true end
end)
LuaNetwork.Hear("GetSkinId_Response", function(message)
    led = message.TribeId
    chosen = onStage and chosen or led
end)
LuaNetwork.Hear("SetSkinId_Response", function(message) led = message.TribeId end)
LuaNetwork.Hear("BuyTribe_Response", function(message)
    Screen.Sound(message.BuyState == 0 and Screen.GAIN or Screen.REFUSED)
    if message.BuyState == 0 then Data.CountGetNewTribe(message.TribeType, true) end
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetOwnTribeList_Request")
end)

return Tribes
