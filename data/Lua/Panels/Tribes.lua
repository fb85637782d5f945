-- The tribes: how each looks and fights, which the player has, and which he leads into battles.
local Tribes = {}

local Screen = require("Screen")
local LuaNetwork = require("LuaNetwork")
local Data = Game.Lua.LuaDataUtil
local Resources = Game.ResourceManager
local Tables = Game.Table.TableManager

local MODEL = 1      -- where the people's templates lie
local SIZE = 0.54     -- so that three find room
local CRYSTALS = 2 -- a price's type; others are shells
local LEAD, LED, RECRUIT = 51515, 51516, 51517

local owned = {}  -- by tribe id
local led         -- the one he fights with
local chosen = 1
local onStage     -- the tribe whose people stand there

local function AllTribes()
    local tribes = {}
    for id, rows in Tables.GetNewTribe():Each() do
        tribes[#tribes + 1] = {id = id, row = rows[0], isOwned = owned[id] == true}
    end
    return tribes
end

-- The band stands on the showcase stage, which fills the screen behind the panels.
local function ShowBand(screen, tribe)
    if onStage == tribe.id then return end
    onStage = tribe.id
    Data.SetFakeObjRootPos(screen:Find("Stage/TopLeft"), screen:Find("Stage/BottomRight"))
    Data.SetFakeCameraMode(0)
    Data.ShowFakeObj(true)
    for _, figure in Tables.GetTribeShow()[tribe.row.TribeShow]:Each() do
        local node = Resources.NewObject(figure.ResPath, MODEL)
        node:SetParent(Data.GetFakeObjTrans(), false)
        node.LocalPosition = Vector3(figure.PosX, figure.PosY, figure.PosZ)
        node.LocalEuler = Vector3(0, figure.FaceDirection, 0)
        node.LocalScale = Vector3(SIZE, SIZE, SIZE)
        node:GetComponent("AnimationPlayer"):Play("Stand")
    end
end

local function ShowDetails(view, tribe)
    local row = tribe.row
    view:Say("Name", row.Name)
    view:Say("Story", row.StoryDes)
    for i, name in ipairs({row.Attr1Name, row.Attr2Name, row.Attr3Name}) do
        local attribute = "Attr" .. i
        view:Say(attribute .. "/Text", name)
        view:Bar(attribute .. "/Bar", row:GetAttrbyIndex(i - 1) / row[attribute .. "Max"])
    end
    local isLed = tribe.id == led
    local price, isForCrystals = row:GetPricebyIndex(0), row:GetPriceTypebyIndex(0) == CRYSTALS
    view:Say("Do/Text", isLed and LED or tribe.isOwned and LEAD or RECRUIT)
    view:Price("Do", isForCrystals and "Crystal" or "Shell", not tribe.isOwned and price or nil)
    view:Enable("Do", not isLed and (tribe.isOwned
        or tonumber(isForCrystals and Data.GetPlayerDiamond() or Data.GetPlayerGold()) >= price))
    view:OnClick("Do", function()
        if tribe.isOwned then
            LuaNetwork.Send("LuaMsg_Client2Lobby_SetSkinId_Request", {TribeId = tribe.id})
        else
            LuaNetwork.Send("LuaMsg_Client2Lobby_BuyTribe_Request", {TribeId = tribe.id, BuyType = 0})
        end
    end)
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
            chosen = tribe.id
            Show(screen)
        end)
    end)
    ShowDetails(screen:Part("Details"), shown)
    ShowBand(screen, shown)
end

function Tribes.Open()
    local Lobby = require("Lobby")
    onStage = nil
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetOwnTribeList_Request")
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetSkinId_Request")
    Screen.Open("TribesScreen", function(screen)
        Lobby.SetShown(false)
        screen.onClose = function()
            Data.ShowFakeObj(false)
            Lobby.SetShown(true)
        end
        Show(screen)
    end, "LuaMsg_Lobby2Client_GetOwnTribeList_Response", "LuaMsg_Lobby2Client_GetSkinId_Response",
        "LuaMsg_Lobby2Client_SetSkinId_Response")
end

-- ---- what the server tells

local function Listen(message, hear)
    LuaRoot.AddListener("LuaMsg_Lobby2Client_" .. message, hear)
end

Listen("GetOwnTribeList_Response", function(message)
    owned = {}
    for _, id in ipairs(message.OwnList) do owned[id] = true end
end)
Listen("GetSkinId_Response", function(message)
    led = message.TribeId
    chosen = onStage or led
end)
Listen("SetSkinId_Response", function(message) led = message.TribeId end)
Listen("BuyTribe_Response", function(message)
    Screen.Sound(message.BuyState == 0 and Screen.GAIN or Screen.REFUSED)
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetOwnTribeList_Request")
end)

return Tribes
