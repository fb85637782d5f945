-- The first lesson: a battle in which a newcomer learns by doing, one thing after the other. Each step is a guide of
-- its own; who leaves begins again at his last one.
local Lesson = {}

local GuidePanels = require("GuidePanels")
local Rows = require("Rows")
local TextId = Rows.TextId
local Battle = Game.Lua.LuaDataUtil
local Dispatch = Game.Events.GameEventDispatch.DispatchEventToCGuide
local Preferences = Game.GlobeData.UserPreferenceData

Lesson.STICK, Lesson.SKILLS, Lesson.TEAM =
    "Prefab/BattleBase/MoveJoyStickRoot", "Prefab/BattleBase/SkillBarRoot", "Prefab/BattleBase/TeamDataRoot"
Lesson.FIRE = "CampBtn/Start"
Lesson.PLACE = {LIGHT = Vector3(-10, 0, -5.5), BOAR = Vector3(-16, 2, -0.5), ALTAR = Vector3(3, 3, 2),
                FOES = Vector3(-5, 0, 2.5), WOODS = Vector3(-14, 0, 21)}

local START = "GuideStartEvent_"
local WHOLE = START .. "OpenCombatGuide"
local TICK = 500       -- milliseconds
local ABOVE_CAMP = 492 -- the words make room for what a camp offers
local GATHER = TextId.LESSON_WORDS + 2

local isOffered = false
local steps = {"LessonWalk", "LessonStrike", "LessonGather", "LessonCamp", "LessonEat", "LessonAltar", "LessonWin"}

-- ---- controls: each comes with the step that needs it

local controls = {
    {path = "Window", panel = Lesson.STICK, step = 1},
    {path = "Right/MainWeapon", panel = Lesson.SKILLS, step = 2},
    {path = "Corner", panel = Lesson.TEAM, step = 3},
    {path = "CampBtn", panel = Lesson.SKILLS, step = 4, without = 6}, -- a camp calls companions, too
    {path = "Camp", panel = Lesson.SKILLS, step = 4, without = 6},
    {path = "Right/SubWeapon", panel = Lesson.SKILLS},
    {path = "Right/Dodge", panel = Lesson.SKILLS},
    {path = "Social", panel = Lesson.SKILLS},
    {path = "Wheel", panel = Lesson.SKILLS},
}

-- By size: the panels themselves switch some of them on and off.
local function ShowControls(step)
    for _, control in ipairs(controls) do
        local size = control.step and control.step <= step and control.without ~= step and 1 or 0
        Game.UI.UITools.FindSubPathObj(control.panel, control.path).LocalScale = Vector3(size, size, 1)
    end
end

-- ---- how far he is

local function IsDone(name)
    return Preferences.GetNewPlayerGuideFinishFlag(START .. name)
end

local function SetDone(name, isDone)
    Preferences.SetNewPlayerGuideFinishFlag(START .. name, isDone)
end

function Lesson.Begin()
    isOffered = true
    Dispatch(WHOLE, nil)
end

-- Once in each run of the client, until it is finished: who left it is not sent back at once. Signing in leads there,
-- too, so only who plays alone is led from here.
function Lesson.Offer(isAlone)
    GuidePanels.isAlone = isAlone
    if isAlone and not isOffered and not IsDone("OpenCombatGuide") then Lesson.Begin() end
end

-- Afterwards a hand shows where battles begin, each time that he comes into the camp without having found it. Whoever
-- has fought, be it on another device, needs none.
function Lesson.ShowWayToBattle()
    local hasFought = IsDone("ShowStartMatchGuide") or Game.GlobeData.UserGameData.BattleCount > 0
    if IsDone("OpenCombatGuide") and not hasFought then
        Dispatch(START .. "ShowStartMatchGuide", nil)
    end
end

function Lesson.SetWayFound()
    SetDone("ShowStartMatchGuide", true)
end

-- At the step at which he left.
function Lesson.Continue()
    for _, name in ipairs(steps) do
        if not IsDone(name) then return Dispatch(START .. name, nil) end
    end
    Dispatch(START .. "LessonSkipped", nil)
end

-- He need not come again, but may.
function Lesson.SetLearned()
    for _, name in ipairs(steps) do SetDone(name, false) end
    SetDone("OpenCombatGuide", true)
end

-- Back to the camp.
function Lesson.Finish(guide)
    Lesson.SetLearned()
    GuidePanels.Close()
    guide:ScriptFinishGuideCombat()
end

function Lesson.OfferSkip()
    GuidePanels.OfferSkip(function()
        Game.UI.CMessageBoxLogic.OpenOKCancelBox(TextId.SKIP_LESSON_QUESTION, TextId.NOTICE, function()
            Dispatch(START .. "LessonSkipped", nil)
        end, nil)
    end)
end

-- ---- what several steps need

-- The hand that walks.
function Lesson.ShowStick(guide, isShown)
    guide:ScriptShowMoveGuideUI(0, isShown, Lesson.STICK, "Window/Stick/Ring")
end

function Lesson.Meat()
    return Battle.GetBattleResourceCount(Rows.SceneItemId.MEAT)
end

function Lesson.Companions()
    return Battle.GetMainPlayerCurMerCount()
end

local LANDED, AGAIN = 3, 12 -- ticks without any: the boar's lies there by then, and what was thrown anew
local ABOVE_MEAT = 1
local missing

-- To the nearest piece. New ones come when none is left.
local function LeadToMeat(guide)
    local place = Battle.GetClosestItemPos()
    GuidePanels.PointTo(place and Vector3(place.x, ABOVE_MEAT, place.z))
    missing = place and 0 or missing + 1
    if missing % AGAIN == LANDED then guide:ScriptAddCombatEvent(0, Rows.EventId.LESSON_MEAT) end
end

-- The words stay for a moment when he leaves, and the battle's panels don't.
local function IsShown(camp)
    return not IsNil(camp) and camp.IsActive and camp.LocalScale.x > 0
end

-- A step's guide. `step` may have Start, Tick (twice a second; true when the step is done) and Finish, which get the
-- guide, its picture's number, and the meat that he needs for it: while he has less, Tick is told that he is poor.
function Lesson.Step(name, step)
    local place
    for i, other in ipairs(steps) do
        if other == name then place = i end
    end
    local guides = {}
    local said

    local function Say(guide, words)
        if said == words then return end
        said = words
        guide:ScriptShowStepTextGuideUI(0, true, TextId.LESSON_NUMBER + step.picture - 1, words)
    end

    function guides.OnGuideActionStart(guide)
        said, missing = nil, 0
        ShowControls(place)
        local camp = Game.UI.UITools.FindSubPathObj(Lesson.SKILLS, "Camp")
        GuidePanels.LiftWords(function() return IsShown(camp) and ABOVE_CAMP or 0 end)
        Say(guide, TextId.LESSON_WORDS + place - 1)
        if step.Start then step.Start(guide) end
        guide:ScriptEnableGuideActionTick(0, true, TICK)
    end

    function guides.OnGuideActionTick(guide)
        local isPoor = Lesson.Meat() < (step.meat or 0)
        if step.Tick and step.Tick(guide, isPoor) then
            return Dispatch("GuideFinishEvent_" .. name, nil)
        end
        Say(guide, isPoor and GATHER or TextId.LESSON_WORDS + place - 1)
        if isPoor then LeadToMeat(guide) end
    end

    function guides.OnGuideActionFinish(guide)
        SetDone(name, true)
        GuidePanels.PointTo(nil)
        guide:ScriptPlaySound(0, Rows.SoundId.GAIN)
        if step.Finish then step.Finish(guide) end
    end

    return guides
end

return Lesson
