-- Calls other tribes for a battle. Torches round the fire show who waits; the way out goes once all are found.
local Match = {}

local Camp = require("Camp")
local LuaNetwork = require("LuaNetwork")
local Routines = require("Routines")
local Screen = require("Screen")
local Toast = require("Toast")
local Rows = require("Rows")
local TextId = Rows.TextId
local Tables = Game.Table.TableManager
local UIManager = Game.UI.UIManager

local TORCHES, FIRST, LAST, WIDTH, DEPTH = 32, -25, 205, 6.1, 4.9 -- on an arc in degrees, open to the camera
local BEST = 19 -- the torch that is lit first
local ASK_AGAIN, GIVE_UP = 2, 30                                  -- seconds
local NAME, BASE = "MatchPanel", 2                                -- and the layer of what lies over it

local altar, last = {icon = "Altar", text = TextId.RULE_ALTARS}, {icon = "Crown", text = TextId.RULE_LAST}
local rules = { -- what to know, by BattleType; the second one tells them apart
    [2] = {altar, last, {icon = "Grass", text = TextId.RULE_GRASS}},
    [3] = {altar, {icon = "Mist", text = TextId.RULE_MIST}, last},
    [4] = {altar, {icon = "Flame", text = TextId.RULE_SUN}, last},
    [5] = {altar, {icon = "Skull", text = TextId.RULE_WAVES}},
    [6] = {altar, {icon = "Star", text = TextId.RULE_COINS}},
}

-- What the server says holds from the call on, also while its screen is still being loaded.
local call  -- the last one: its battle's row, ask() and isFound
local panel -- which shows it
local isGivingUp = false -- and the server hasn't answered yet
local torches = {}

local function Send(name, message)
    LuaNetwork.Send("LuaMsg_Client2Lobby_" .. name, message)
end

local function SetUpTorches()
    local ring = Node.FindActive("Torches")
    for i = 1, ring and TORCHES or 0 do
        if IsNil(torches[i]) then
            local angle = math.rad(FIRST + (LAST - FIRST) * (i - 1) / (TORCHES - 1))
            torches[i] = Node.Copy(ring:Child(0), ring)
            torches[i].LocalPosition = Vector3(math.cos(angle) * WIDTH, 0, math.sin(angle) * DEPTH)
        end
        torches[i]:SetActive(true)
    end
end

-- From one that can be seen well to both sides.
local function Light(count)
    for i, torch in ipairs(torches) do
        if not IsNil(torch) then
            local place = 2 * math.abs(i - BEST) + (i > BEST and 0 or 1)
            torch:Find("Flame"):SetActive(place <= count or count >= TORCHES)
        end
    end
end

local function PutOut()
    for _, torch in ipairs(torches) do
        if not IsNil(torch) then
            torch:SetActive(false)
        end
    end
end

-- The text that says what a battle is about.
function Match.Rule(copySceneId)
    return rules[Tables.GetCopySceneByID(copySceneId, 0).BattleType][2].text
end

local function ShowRules(battle)
    panel:Say("Rules/Name", battle.BattleNameTxtId)
    panel:Say("Rules/Players", battle.PlayerNumPerTeam > 1 and TextId.TEAMS_OF or TextId.ALONE, battle.PlayerNumPerTeam)
    panel:Fill("Rules/List", rules[battle.BattleType] or {altar, last}, function(row, rule)
        row:Picture("Icon", rule.icon)
        row:Say("Text", rule.text)
    end)
    local cards = FindScript("Cards")
    local carried = cards and cards.Carried() or {}
    panel:Show("Rules/Carry", #carried > 0)
    panel:Fill("Rules/Carry/Weapons", carried, function(weapon, id)
        weapon:Picture("Icon", Tables.GetTalentCardByID(id, 0).SkillIcon)
        weapon:TellCard("", id)
    end)
end

local function ShowWaiting(count)
    Light(count)
    panel:Say("Calling/Waiting/Text", TextId.TRIBES_COMING, count)
end

-- As long as the screen is there.
local function Wait(screen)
    local seconds, foundAt = 0
    while not IsNil(screen.node) and screen.node.IsActive do
        screen:Text("Calling/Waiting/Time", Game.TextHelper.GetFromatTimeMMSS(seconds))
        if seconds % ASK_AGAIN == 0 and not call.isFound then
            Send("GetCurMatchUserCount")
        end
        foundAt = foundAt or call.isFound and seconds
        if foundAt and seconds - foundAt > GIVE_UP then -- the battle can't be reached
            screen:Show("Back", true)
        end
        Routines.Wait(1)
        seconds = seconds + 1
    end
end

local function End()
    PutOut()
    Camp.Rest()
    UIManager.CloseUI("Prefab/BattleBase/DoubleExpRoot", BASE)
end

local function Close()
    Screen.Close(NAME)
end

local function ShowFound()
    for _, part in ipairs({"Calling", "Rules", "Back"}) do panel:Show(part, false) end
    panel:Show("Found", true)
    panel:Say("Found", TextId.TRIBES_FOUND)
    Light(TORCHES)
    Screen.Sound(Rows.SoundId.FOES_FOUND)
end

-- A battle that was found stays his as long as it runs: his band stands there beside his friends', and the next call
-- leads him back.
local function GiveUp()
    if call.isFound then
        Game.NetWork.NetWorkManager.QuitBattleServer()
    else
        Match.Cancel()
    end
    Close()
end

function Match.Cancel()
    isGivingUp = true
    Send("RequestCancelMatch")
end

-- ask() sends the request; without it, a team's leader has sent one.
function Match.Open(copySceneId, ask)
    call = {ask = ask, isFound = false}
    Screen.OpenAlone(NAME, function(screen) -- a friend may call the tribes at any time
        panel = screen
        panel:Show("Back", true)
        panel:Say("Calling/Text", TextId.CALLING_TRIBES)
        panel:OnClick("Back", GiveUp)
        require("Lobby").StepAside(screen)
        SetUpTorches()
        Camp.Call()
        ShowRules(Tables.GetCopySceneByID(copySceneId, 0))
        Light(1)
        panel:Text("Calling/Waiting/Text", "") -- nobody knows before the server has answered
        Routines.Start(Wait, screen)
        require("UIRootControl").OfferDoubleExperience()
        screen:WhenGone(function()
            if panel == screen then End() end -- else he calls anew already
        end)
        if call.isFound then
            ShowFound()
        elseif ask then
            ask()
        end
    end)
end

function Match.Start(copySceneId)
    Match.Open(copySceneId, function() require("OnlineBattle").Start(copySceneId) end)
end

local function IsCalling()
    return call ~= nil and Screen.IsThere(NAME)
end

local function IsShown()
    return not UIManager.IsOpening(NAME)
end

local function Listen(name, func)
    LuaRoot.AddListener("LuaMsg_Lobby2Client_" .. name, function(message)
        if IsCalling() then func(message) end
    end)
end

Listen("RequestMatchResult", function(message)
    if message.MatchResultCode ~= 0 then
        Close()
        Toast.Say(TextId.NO_BATTLES)
    end
end)
Listen("GetCurMatchUserCountResult", function(message)
    if IsShown() and not call.isFound then
        ShowWaiting(math.max(message.Count, 1))
    end
end)
Listen("CancelMatchResult", function()
    if isGivingUp then return end -- he may call anew already
    Close()
    Toast.Say(TextId.CALL_ENDED)
end)
LuaNetwork.Hear("CancelMatchResult", function() isGivingUp = false end)
Listen("MatchResult", function()
    call.isFound = true
    if IsShown() then ShowFound() end
end)

LuaRoot.AddListener("BattleUnreachable", function()
    if IsCalling() then GiveUp() end
    require("Team").Ask() -- he is in the lobby again
end)

-- The server has forgotten who lost his connection, unless it has just found a battle for him. A team's leader calls anew.
LuaRoot.AddListener("SignedIn", function()
    if isGivingUp then Match.Cancel() end
    if not IsCalling() or call.isFound then return end
    if not call.ask then
        Close()
    elseif IsShown() then
        call.ask()
    end
end)

return Match
