-- How the tribes' people are dressed: which skins there are, which the player has, and which are worn.
local Skins = {}

local LuaNetwork = require("LuaNetwork")
local Screen = require("Screen")
local Resources = Game.ResourceManager
local Tables = Game.Table.TableManager

local MODEL = 1 -- where the people's templates lie
local NONE = 0  -- plain clothes

local owned = {} -- the server's records by skin id

-- Those of one tribe, plain clothes first.
function Skins.Of(tribeId)
    local skins = {{id = NONE, isOwned = true, isWorn = Skins.Worn(tribeId) == NONE}}
    for id, rows in Tables.GetTribeSkin():Each() do
        local row = rows[0]
        if Tables.GetItemShowByID(row.DataID, 0).TribeBaseId == tribeId then
            skins[#skins + 1] = {id = id, row = row, isOwned = owned[id] ~= nil, isWorn = id == Skins.Worn(tribeId)}
        end
    end
    return skins
end

function Skins.Worn(tribeId)
    for id, record in pairs(owned) do
        local row = record.IsUsing and Tables.GetTribeSkinByID(id, 0)
        if row and Tables.GetItemShowByID(row.DataID, 0).TribeBaseId == tribeId then return id end
    end
    return NONE
end

local function Paint(node, cloth, trim)
    local renderer = node:GetComponent("Renderer")
    if renderer then
        for _, material in renderer:Materials():Each() do
            if material:HasProperty("_ClothColor") then
                material:SetColor("_ClothColor", cloth)
                material:SetColor("_TrimColor", trim)
            end
        end
    end
    for i = 0, node.ChildCount - 1 do Paint(node:Child(i), cloth, trim) end
end

-- Somebody as the lobby shows him, in his tribe's colours. He stays until he is destroyed or his scene ends.
function Skins.NewPerson(path, tribeId, skinId)
    local show = skinId ~= NONE and Tables.GetItemShowByID(Tables.GetTribeSkinByID(skinId, 0).DataID, 0)
    local clothes = show and {show.ModelHead, show.ModelUpClothes, show.ModelHand, show.ModelDownClothes}
    local person = clothes and Resources.NewObject(path, clothes, MODEL, false, true)
        or Resources.NewObject(path, MODEL, false, true)
    local tribe = Tables.GetObjTribeBaseAttrByID(tribeId, 0)
    Paint(person, Game.Utils.GetColorForHex(tribe.ClothColor), Game.Utils.GetColorForHex(tribe.TrimColor))
    return person
end

function Skins.Wear(tribeId, skinId)
    LuaNetwork.Tell("LuaMsg_Client2Lobby_UseTribeSkin_Request", {ReplacedSkinId = Skins.Worn(tribeId), UseSkinId = skinId})
end

function Skins.Buy(skinId)
    LuaNetwork.Send("LuaMsg_Client2Lobby_BuyTribeSkin_Request", {SkinIdList = {skinId}})
end

function Skins.Ask()
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetTribeSkinList_Request")
end

-- ---- what the server tells

LuaRoot.AddListener("LuaMsg_Lobby2Client_GetTribeSkinList_Response", function(message)
    owned = {}
    for _, record in ipairs(message.TribeSkinList) do owned[record.SkinId] = record end
end)

local function OnChange(result)
    Screen.Sound(result == 0 and Screen.GAIN or Screen.REFUSED)
    Skins.Ask()
end
LuaRoot.AddListener("LuaMsg_Lobby2Client_UseTribeSkin_Response", function(message) OnChange(message.UseType) end)
LuaRoot.AddListener("LuaMsg_Lobby2Client_BuyTribeSkinList_Response", function(message) OnChange(message.BuyType) end)

return Skins
