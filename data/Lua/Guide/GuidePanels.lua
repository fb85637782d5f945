-- What guides show over all else. A hand does first what the player shall do: it goes when he touches the same
-- place, and returns when nothing came of it. The words whose turn it is are gold.
local GuidePanels = {}

local Routines = require("Routines")
local TextId = require("Rows").TextId
local TextHelper = Game.TextHelper
local UIManager = Game.UI.UIManager
local UITools = Game.UI.UITools
local Utils = Game.Utils

local PANEL, BASE = "Prefab/Guide/GuidePanel", 2 -- a layer below what pops up
local IDLE, MISS = 6, 1.5 -- seconds until the hand returns: after the last touch, and after a blow
local REACH = 72          -- of a stick's knob
local LOW = -230          -- below the screen's middle: too low for a whole hand
local ASIDE = 40
local SKIP, FROM_EDGE = 80, 100 -- from the right edge to the button there; too near for a whole hand
local SMALL = 0.55        -- the glow round a small button
local INSIDE = 20         -- a low button's left edge, where it leaves free what stands on and above the button
local HEAD = 2.4          -- how high people's are, in the scene
local STEPS = 6
local GOLD = "[ffd070]%s[-]"

local panel                       -- the panel's node while it is open
local hand                        -- what the hand shows
local words = {parts = {}, turn = 0}
local target                      -- to what in the scene all points: a place, or a node
local speaker                     -- who spoke last
local isSpeaking = false
local touched = {}                -- what follows a touch on a part of the panel
local moving                      -- the routine that moves all that the panel shows
local waiting = {}                -- for the panel, which is on its way
local shown = {}                  -- what the hand has done already: there it waits until the player hesitates

local function Find(path)
    return panel:Find(path)
end

local function Show(path, isShown)
    local node = Find(path)
    if node.IsActiveSelf ~= isShown then node:SetActive(isShown) end
end

-- ---- words

local function ShowTurn(turn)
    if words.turn == turn or IsNil(panel) then return end
    words.turn = turn
    local text = {}
    for i, part in ipairs(words.parts) do
        local said, comma = part:match("^(.-)([，, ]*)$")
        text[i] = i == turn and GOLD:format(said) .. comma or part
    end
    Find("Low/Words/Text"):GetComponent("UILabel"):SetText(table.concat(text))
end

-- What stands between commas has its turn together; the commas stay plain.
local function ShowWords(isShown, id)
    Show("Low/Words", isShown)
    Show("Low/Words/Done", false)
    if not isShown then return end
    local text = TextHelper.GetStrDicByID(id):gsub("，", "，\n"):gsub(", ", ", \n")
    words = {parts = {}}
    for part in text:gmatch("[^\n]+") do words.parts[#words.parts + 1] = part end
    ShowTurn(0)
end

-- ---- how much is done of what takes several times

local WIDTH, EDGE = 56, 8 -- of each part's picture, and beside them all
local parts               -- Done() tells how many of them are

-- A picture for each part, below those of the steps.
function GuidePanels.Count(all, Done)
    if IsNil(panel) then return end
    parts = {Done = Done, shown = {}}
    local row = Find("Top/Count")
    row:GetComponent("UISprite").Width = WIDTH * all + 2 * EDGE
    for i = 1, all do
        local part = i <= row.ChildCount and row:Child(i - 1) or Node.Copy(row:Child(0), row)
        part.LocalPosition = Vector3(WIDTH * (i - (all + 1) / 2), 0, 0)
        parts.shown[i] = part:Find("Done")
    end
end

local Lift -- tells how high the words stand, and how far aside

-- The words make room for what lies below, and for the hand on the left stick; and what is counted for them.
function GuidePanels.LiftWords(Height)
    Lift = Height
end

local function MakeRoom()
    local height, aside = 0, nil
    if Lift then height, aside = Lift() end
    Find("Low/Words").LocalPosition = Vector3(aside or ASIDE, height, 0)
    Show("Top/Count", parts ~= nil and height == 0)
end

local function ShowCount()
    if not parts then return end
    local done = parts.Done()
    for i, part in ipairs(parts.shown) do
        if i <= done and not part.IsActiveSelf then part:SetActive(true) end
    end
end

-- ---- the hand

local function Smooth(from, to, time)
    local part = math.min(math.max((time - from) / (to - from), 0), 1)
    return part * part * (3 - 2 * part)
end

-- By the time since it began: how far the finger has slid, how high it is over the screen, and the words' turn.
local gestures = {
    drag = function(time)
        time = time % 2.6
        return Smooth(0.6, 1.2, time), 1 - Smooth(0, 0.35, time) + Smooth(1.9, 2.2, time),
            time < 0.6 and 1 or time < 1.8 and 2 or 3
    end,
    tap = function(time)
        time = time % 1.5
        return 0, 1 - Smooth(0, 0.4, time) + Smooth(0.7, 1.1, time), 1
    end,
}

local function IsAlive(node)
    return not IsNil(node) and node.IsActive
end

-- The right one, from the screen's middle.
local function ScreenEdge()
    return Find("Skip").LocalPosition.x + SKIP
end

local function MoveHand(now)
    if hand and hand.isStick and Game.Lua.LuaDataUtil.IsMainPlayerMoving() then -- by keys, it may be
        hand.from = math.max(hand.from, now + IDLE)
        ShowTurn(2)
    end
    local isShown = hand ~= nil and IsAlive(hand.part) and now >= hand.from
    Show("Hand", isShown)
    Show("Halo", isShown and hand.isGlowing)
    Show("Way", isShown and hand.isGlowing and hand.way ~= nil)
    if not isShown then return end
    local place = hand.part.Position
    local node = Find("Hand")
    node.Position = place
    local from = node.LocalPosition
    local isAtEdge = from.x > ScreenEdge() - FROM_EDGE -- there it comes from the middle, and slides back
    Find("Halo").Position = place
    Find("Halo").LocalScale = Vector3(hand.size, hand.size, 1)
    local way = hand.way or isAtEdge and Vector3(-1, 0, 0) or Vector3(0, 1, 0)
    Find("Way").Position = place
    Find("Way").LocalEuler = Vector3(0, 0, math.deg(math.atan2(way.y, way.x)) - 90)
    local slid, height, turn = hand.gesture(now - hand.from)
    local isLow = from.y < LOW -- there the hand comes from above
    local button = isLow and hand.gesture == gestures.tap and hand.part:GetComponent("UIWidget")
    local side, edge = (button or isAtEdge) and -1 or 1, button and button.Width / 2 - INSIDE or 0
    node.LocalPosition = Vector3(from.x - edge + way.x * REACH * slid + side * height * 26,
                                 from.y + way.y * REACH * slid + height * (isLow and 30 or -30), 0)
    node.LocalEuler = Vector3(0, 0, isLow and side * 90 or 0)
    node.LocalScale = Vector3(side * (1 + height * 0.12), 1 + height * 0.12, 1)
    ShowTurn(turn)
end

local function DropHand()
    if hand and not IsNil(hand.touched) then
        UITools.RemoveListenPressEvent(hand.touched, hand.OnPress)
    end
    hand = nil
    ShowTurn(0)
end

-- On a part of a panel, of which `touched` hears the finger.
local function ShowHand(gesture, part, touched, isGlowing, onRelease, size)
    DropHand()
    if IsNil(part) then return end
    local isNew = not shown[part.Path]
    shown[part.Path] = true
    local own = {gesture = gestures[gesture], part = part, touched = touched, isGlowing = isGlowing, size = size or 1,
                 isStick = gesture == "drag" and not isGlowing, from = Routines.Now() + (isNew and 0 or IDLE)}
    function own.OnPress(_, isPressed)
        local pause = own.isInsisting and 0 or isPressed and math.huge or isGlowing and gesture == "drag" and MISS or IDLE
        own.from = Routines.Now() + pause
        ShowTurn(isPressed and 2 or 0)
        if not isPressed and onRelease then onRelease() end
    end
    if not IsNil(touched) then UITools.AddListenPressEvent(touched, own.OnPress) end
    hand = own
end

-- At once, and until another one is offered or none: for a step that goes on when the button is pressed.
function GuidePanels.OfferButton(path, part)
    local button = path and UITools.FindSubPathObj(path, part) or nil
    local offered = hand and hand.isOffered and hand.part or nil
    if IsNil(panel) or button == offered then return end
    if not button then return DropHand() end
    shown[button.Path] = nil
    ShowHand("tap", button, button, true)
    hand.isOffered = true
end

-- For who tries in vain: the hand goes on showing it while he presses.
function GuidePanels.Insist(isInsisting)
    if not hand then return end
    hand.isInsisting = isInsisting
    if isInsisting then hand.from = math.min(hand.from, Routines.Now()) end
end

-- While something lies over what it points to.
function GuidePanels.RestHand(isCovered)
    if hand then hand.from = isCovered and math.huge or Routines.Now() + IDLE end
end

-- ---- what points into the scene

local TRIBE = -36                              -- how high the camera keeps the player's tribe
local HALF = 360                               -- of the screen's height
local EDGE_X, EDGE_TOP, EDGE_BOTTOM = 96, 96, 210
local DASHES, FIRST, STEP, AWAY = 8, 118, 30, 76 -- of the arrow on the ground

-- It runs from the tribe to the target, as the finger on the button shall.
local function MoveLead(way, length)
    local isShown = way ~= nil and hand ~= nil and hand.isGlowing and length > FIRST + AWAY
    Show("Lead", isShown)
    if not isShown then return end
    local lead = Find("Lead")
    lead.LocalPosition = Vector3(0, TRIBE, 0)
    lead.LocalEuler = Vector3(0, 0, math.deg(math.atan2(way.y, way.x)) - 90)
    local last = math.min(length - AWAY, FIRST + STEP * DASHES)
    for i = 1, DASHES do
        Show("Lead/Dash" .. i, FIRST + STEP * (i - 1) < last - STEP)
    end
    Find("Lead/Head").LocalPosition = Vector3(0, last, 0)
end

-- Sticks steer on the ground, which the screen shows shortened: a finger that followed the arrow would miss.
local function WayOfFinger(place)
    local from = Game.Lua.LuaDataUtil.GetMainPlayerPos()
    local x, y = from and place.x - from.x or 0, from and place.z - from.z or 0
    local length = math.sqrt(x ^ 2 + y ^ 2)
    return length > 0 and Vector3(x / length, y / length, 0) or nil
end

-- Over the target, or at the screen's edge on the way there.
local function MoveMark()
    if target == speaker and not IsAlive(speaker) then target = nil end
    Show("Mark", target ~= nil and not (target == speaker and isSpeaking)) -- his words point at him already
    if not target then
        if hand then hand.way = nil end
        return MoveLead()
    end
    local mark = Find("Mark")
    local place = target == speaker and speaker.Position or target
    local height = target == speaker and HEAD or target.y
    mark.Position = Utils.WorldPosToUIPos(Vector3(place.x, 0, place.z))
    local ground = mark.LocalPosition
    local length = math.max(math.sqrt(ground.x ^ 2 + (ground.y - TRIBE) ^ 2), 1)
    local way = Vector3(ground.x / length, (ground.y - TRIBE) / length, 0)
    if hand then hand.way = WayOfFinger(place) or way end
    MoveLead(way, length)
    mark.Position = Utils.WorldPosToUIPos(Vector3(place.x, height, place.z))
    local x, y = mark.LocalPosition.x, mark.LocalPosition.y
    local right = ScreenEdge() - EDGE_X
    local top = HALF - (y > 0 and EDGE_TOP or EDGE_BOTTOM)
    local shrink = math.min(1, right / math.max(math.abs(x), 1), top / math.max(math.abs(y), 1))
    mark.LocalPosition = Vector3(x * shrink, y * shrink, 0)
    mark.LocalEuler = Vector3(0, 0, shrink < 1 and math.deg(math.atan2(y, x)) + 90 or 0)
end

-- What he says is read while he still comes from the screen's edge.
local BUBBLE_SIDE, BUBBLE_TOP = 140, 130 -- from the right edge; below what stands in the upper corners

local function MoveBubble()
    local isShown = isSpeaking and IsAlive(speaker)
    Show("Bubble", isShown)
    if not isShown then return end
    local place, bubble = speaker.Position, Find("Bubble")
    bubble.Position = Utils.WorldPosToUIPos(Vector3(place.x, HEAD, place.z))
    local at, side = bubble.LocalPosition, ScreenEdge() - BUBBLE_SIDE
    bubble.LocalPosition = Vector3(math.max(-side, math.min(at.x, side)), math.min(at.y, BUBBLE_TOP), 0)
end

-- ---- opening

-- Whatever belongs to a panel goes with it.
local function Forget()
    DropHand()
    for path, action in pairs(IsNil(panel) and {} or touched) do UITools.RemoveListenClickEvent(Find(path), action) end
    if moving then Routines.Stop(moving) end
    panel, moving, target, speaker, parts, Lift, shown, touched, waiting = nil, nil, nil, nil, nil, nil, {}, {}, {}
end

local function Run()
    while not IsNil(panel) do
        MoveMark()
        MoveHand(Routines.Now())
        MoveBubble()
        MakeRoom()
        ShowCount()
        Routines.Wait()
    end
    Forget()
end

GuidePanels.isAlone = false -- whether he plays without a server

-- In the camp of who has lost his sign-in, the panel would take the place of the only way on.
local function IsWelcome()
    return GuidePanels.isAlone or Game.Lua.LuaDataUtil.IsLogin() or
        Game.Scene.SceneManager.Instance():IsOnBattleScene()
end

function GuidePanels.Open(onOpened)
    if not IsNil(panel) then return onOpened() end
    if not IsWelcome() then return end
    if moving then Forget() end -- the last one has gone with its scene
    if not UIManager.IsOpening("GuidePanel") then waiting = {} end -- or that went before it came
    waiting[#waiting + 1] = onOpened
    if #waiting > 1 then return end
    local isComing = UIManager.ShowUI(PANEL, BASE, function(isOpen)
        local all = waiting
        waiting = {}
        if not isOpen then return end
        panel = UITools.FindSubPathObj(PANEL, "Top").Parent
        for _, onOpen in ipairs(all) do Guard(onOpen) end
        moving = Routines.Start(Run)
    end)
    if not isComing then waiting = {} end
end

-- The panel opens with the first thing to show. What ends while it is on its way shows no more when it comes.
local function Listen(event, action)
    LuaRoot.AddListener("UI_GuideEvent_" .. event, function(isShown, ...)
        if not IsNil(panel) then return action(isShown, ...) end
        if not isShown and not UIManager.IsOpening("GuidePanel") then return end
        local arguments, count = {...}, select("#", ...)
        GuidePanels.Open(function() action(isShown, unpack(arguments, 1, count)) end)
    end)
end

function GuidePanels.IsOpen()
    return not IsNil(panel)
end

-- Be it there, or on its way.
function GuidePanels.Close()
    Forget()
    UIManager.CloseUI(PANEL, BASE)
end

-- A place in the scene, as high as what stands there; without one nothing points anywhere.
function GuidePanels.PointTo(place)
    target = place
end
function GuidePanels.PointToSpeaker()
    target = speaker
end

function GuidePanels.OfferSkip(onSkip)
    Show("Skip", true)
    UITools.AddListenClickEvent(Find("Skip"), onSkip)
end

-- ---- what guides ask for

local function OnTouch(path, action)
    local part = Find(path)
    if touched[path] then UITools.RemoveListenClickEvent(part, touched[path]) end
    touched[path] = action
    UITools.AddListenClickEvent(part, action)
end

Listen("ShowStepTextGuide", function(isShown, numberId, textId)
    Show("Top/Steps", isShown)
    ShowWords(isShown, textId)
    if not isShown then return end
    local number = tonumber(TextHelper.GetStrDicByID(numberId))
    for i = 1, STEPS do
        local step = "Top/Steps/Step" .. i
        Show(step .. "/On", i <= number)
        Show(step .. "/Now", i == number)
        Show(step .. "/Done", i < number)
    end
end)

local function Finish(event)
    Game.Events.GameEventDispatch.DispatchEventToCGuide(event, nil)
end

-- A touch on the words says that he has read them.
Listen("ShowCommonTextGuide", function(isShown, finish, textId)
    ShowWords(isShown, textId)
    Show("Low/Words/Done", isShown)
    if isShown then OnTouch("Low/Words/Done", function() Finish(finish) end) end
end)

Listen("ShowBubbleTextGuide", function(isShown, textId, anchor)
    speaker, isSpeaking = anchor, isShown
    if isShown then Find("Bubble/Face/Text"):GetComponent("UILabel"):SetText(TextHelper.GetStrDicByID(textId)) end
end)

-- The stick hears its whole corner, the hand stands on its ring.
Listen("ShowMoveGuide", function(isShown, path, part)
    if not isShown then return DropHand() end
    local stick = UITools.FindSubPathObj(path, part)
    ShowHand("drag", stick, stick.Parent, false)
end)

Listen("ShowSkillGuide", function(isShown, path, part, isClickFinish, isDragEndFinish, finish)
    if not isShown then return DropHand() end
    local button = UITools.FindSubPathObj(path, part)
    ShowHand("drag", button, button, true, (isClickFinish or isDragEndFinish) and function()
        Finish(finish)
    end)
end)

-- Without a panel's path the part is one of the scene.
Listen("ShowCommonFingerGuide", function(isShown, finish, path, part)
    if not isShown then return DropHand() end
    local button
    if path == "" then button = Node.FindActive(part) else button = UITools.FindSubPathObj(path, part) end
    if IsNil(button) then return end
    ShowHand("tap", button, button, true, function()
        Finish(finish)
    end)
end)

Listen("ShowFullScreenMaskUI", function(isShown) Show("Mask", isShown) end)
Listen("ShowBlackBox", function(isShown) Show("Bars", isShown) end)

-- ---- cards

local function ShowCard(isShown, icon, text, onTouch)
    Show("Card", isShown)
    if not isShown then return end
    Find("Card/Icon"):GetComponent("UISprite").SpriteName = icon
    Find("Card/Text"):GetComponent("UILabel"):SetText(text)
    Show("Card/Hand", onTouch == nil)
    Show("Card/Self", onTouch == nil)
    OnTouch("Card/Shade", onTouch or function() end)
end

-- Who has read it touches it away.
local function ShowNews(isShown, finish, icon, text)
    ShowCard(isShown, icon, text, function()
        Show("Card", false)
        Finish(finish)
    end)
end

local news = {
    ShowBaseOperateGuide = {"StickRing", TextId.GUIDE_CONTROLS},
    ShowMeatResDescGuide = {"Meat", TextId.GUIDE_MEAT},
    ShowHeartResDescGuide = {"Heal", TextId.GUIDE_HEARTS},
    ShowTribeResDescGuide = {"Recruit", TextId.GUIDE_TRIBE},
    ShowScissorsDescGuide = {"altar_1", TextId.GUIDE_COLOURS},
    ShowDodgeDescGuide = {"skill_roll", TextId.GUIDE_ROLL},
}
for event, card in pairs(news) do
    Listen(event, function(isShown, finish)
        ShowNews(isShown, finish, card[1], TextHelper.GetStrDicByID(card[2]))
    end)
end

-- The weapon in the given place among those that the player has.
Listen("ShowWeaponDescGuide", function(isShown, finish, index)
    local cards = Game.Lua.LuaDataUtil.GetMainPlayerTalentCardList()
    local row = isShown and Game.Table.TableManager.GetTalentCardByID(cards[index - 1] or cards[0] or 0, 0)
    if row then
        ShowNews(true, finish, row.SkillIcon, TextHelper.GetStrDicByID(row.Desc))
    else
        ShowNews(isShown, finish, "Wheel", TextHelper.GetStrDicByID(TextId.GUIDE_CHANGE_WEAPON))
    end
end)

Listen("ShowSelectOperateModeGuide", function(isShown, finish)
    ShowCard(isShown, "skill_javelin", TextHelper.GetStrDicByID(TextId.GUIDE_HOW_TO_AIM))
    if not isShown then return end
    for button, mode in pairs({["Card/Hand"] = 1, ["Card/Self"] = 2}) do
        OnTouch(button, function()
            Game.GlobeData.UserPreferenceData.SkillControlType = mode
            Show("Card", false)
            Finish(finish)
        end)
    end
end)

-- ---- what a button does, shown on it: who does the same is done. Where there is no such button, a card tells of it.

local buttons = {
    ShowAttackAnimGuide = {"Right/MainWeapon/Button", "drag", "skill_stone", TextId.GUIDE_STRIKE},
    ShowDodgeAnimGuide = {"Right/Dodge/Button", "tap", "skill_roll", TextId.GUIDE_ROLL},
    ShowWeaponChangeAnimGuide = {"Wheel", "drag", "Wheel", TextId.GUIDE_CHANGE_WEAPON},
}

-- Lessons hide buttons by their size.
local function IsToBeSeen(node)
    if not IsAlive(node) then return false end
    while not IsNil(node) do
        if node.LocalScale.x == 0 then return false end
        node = node.Parent
    end
    return true
end

for event, guide in pairs(buttons) do
    local path, gesture, icon, text = unpack(guide)
    Listen(event, function(isShown, finish)
        local bar = Game.UI.UIManager.Instance():GetUIObjByPath("SkillBarRoot")
        local button = not IsNil(bar) and bar:Find(path) or nil
        if not IsToBeSeen(button) then
            return ShowNews(isShown, finish, icon, TextHelper.GetStrDicByID(text))
        end
        ShowWords(isShown, text)
        if not isShown then return DropHand() end
        ShowHand(gesture, button, button, true, function() Finish(finish) end)
    end)
end

-- The wheel itself says which weapon was taken.
Listen("ShowWeaponChangeDragGuide", function(isShown, _, path, part)
    ShowWords(isShown, TextId.GUIDE_CHANGE_WEAPON)
    if not isShown then return DropHand() end
    local wheel = UITools.FindSubPathObj(path, part)
    ShowHand("drag", wheel, wheel, true, nil, SMALL)
end)

return GuidePanels
