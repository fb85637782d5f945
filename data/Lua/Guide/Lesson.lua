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
Lesson.PLACE = {LIGHT = Vector3(-10, 0, -5.5), BOAR = Vector3(-16, 2, -0.5), MEAT = Vector3(-4, 0, -3),
                ALTAR = Vector3(3, 3, 2), FOES = Vector3(-5, 0, 2.5), WOODS = Vector3(-14, 0, 21)}

local START = "GuideStartEvent_"
local WHOLE = START .. "OpenCombatGuide"
local TICK = 500       -- milliseconds
local ABOVE_CAMP = 492 -- the words make room for what a camp offers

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

-- The battle opens its panels one after the other.
function Lesson.HasControls()
    local panels = Game.UI.UIManager.Instance()
    for _, control in ipairs(controls) do
        if IsNil(panels:GetUIObjByPath(control.panel:match("[^/]+$"))) then return false end
    end
    return true
end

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
-- too, so only who plays alone is led from here. Afterwards a hand shows where battles begin, once he is in the camp:
-- whoever hasn't signed in yet would lose the way there.
function Lesson.Offer(isAlone)
    GuidePanels.isAlone = isAlone
    if IsDone("OpenCombatGuide") then
        if not IsDone("ShowStartMatchGuide") and (isAlone or Battle.IsLogin()) then
            Dispatch(START .. "ShowStartMatchGuide", nil)
        end
    elseif isAlone and not isOffered then
        Lesson.Begin()
    end
end

-- At the step at which he left.
function Lesson.Continue()
    for _, name in ipairs(steps) do
        if not IsDone(name) then return Dispatch(START .. name, nil) end
    end
    Dispatch(START .. "LessonOver", nil)
end

-- Back to the camp; he need not come again, but may.
function Lesson.Finish(guide)
    for _, name in ipairs(steps) do SetDone(name, false) end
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

local function IsCampShown()
    local camp = Game.UI.UITools.FindSubPathObj(Lesson.SKILLS, "Camp")
    return camp.IsActiveSelf and camp.LocalScale.x > 0
end

-- A step's guide. `step` may have Start, Tick (twice a second; true when the step is done) and Finish, which get the
-- guide, and its picture's number.
function Lesson.Step(name, step)
    local place
    for i, other in ipairs(steps) do
        if other == name then place = i end
    end
    local guides = {}

    function guides.OnGuideActionStart(guide)
        ShowControls(place)
        guide:ScriptShowStepTextGuideUI(0, true, TextId.LESSON_NUMBER + step.picture - 1, TextId.LESSON_WORDS + place - 1)
        if step.Start then step.Start(guide) end
        guide:ScriptEnableGuideActionTick(0, true, TICK)
    end

    function guides.OnGuideActionTick(guide)
        if not Lesson.HasControls() then return end
        GuidePanels.LiftWords(IsCampShown() and ABOVE_CAMP or 0)
        if step.Tick and step.Tick(guide) then
            Dispatch("GuideFinishEvent_" .. name, nil)
        end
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
