-- The player's own tribe at the lobby's fire, dressed as it fights. While other tribes are called it can't wait.
local Camp = {}

local LuaNetwork = require("LuaNetwork")
local Skins = require("Skins")
local Tables = Game.Table.TableManager

local SEATS = {4, 5, 3} -- of the stage; those behind the fire look at the player
local SIZE = 0.8        -- beside the camp's other people
local LINE = {{-1.5, -3.4}, {-0.7, -3.1}, {-2.2, -3.1}} -- where they wait, so that the fire is seen

local led              -- the tribe he fights with
local seated = {}      -- its people, and how they are dressed
local eager = {}

local function People()
    local people = {}
    for _, figure in Tables.GetTribeShow()[Tables.GetNewTribeByID(led, 0).TribeShow]:Each() do
        local person = Skins.NewPerson(figure.ResPath, led, Skins.Worn(led))
        person.LocalScale = Vector3(SIZE, SIZE, SIZE)
        people[#people + 1] = person
    end
    return people
end

local function Seat()
    local wanted = led and led .. " " .. Skins.Worn(led)
    if not led or IsNil(Node.FindActive("Lobby")) or seated.dress == wanted and not IsNil(seated[1]) then return end
    seated = People()
    seated.dress = wanted
    for i, person in ipairs(seated) do
        Game.UI.LobbyPanel.Seat(SEATS[i], person)
    end
end

function Camp.Ask()
    Skins.Ask()
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetSkinId_Request")
end

function Camp.Call()
    local stage = Node.FindActive("Lobby")
    if not led or IsNil(stage) or #eager > 0 then return end
    eager = People()
    for i, person in ipairs(eager) do
        person:SetParent(stage, false)
        person.LocalPosition = Vector3(LINE[i][1], 0, LINE[i][2])
        person.LocalEuler = Vector3(0, 180, 0)
        person:GetComponent("AniActionTx"):ChangeMatchAniState()
    end
end

function Camp.Rest()
    for _, person in ipairs(eager) do
        if not IsNil(person) then Game.ResourceManager.DestroyResource(person, false) end
    end
    eager = {}
end

for _, name in ipairs({"GetSkinId_Response", "SetSkinId_Response"}) do
    LuaRoot.AddListener("LuaMsg_Lobby2Client_" .. name, function(message)
        led = message.TribeId
        Seat()
    end)
end
LuaRoot.AddListener("LuaMsg_Lobby2Client_GetTribeSkinList_Response", Seat)

return Camp
