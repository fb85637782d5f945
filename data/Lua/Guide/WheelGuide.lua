-- In a battle, once: the hand shows how the wheel changes the second weapon. It waits for a quiet moment in which there
-- are several to choose from, and goes when that is over. Who has found the wheel by himself is never told.
local GuidePanels = require("GuidePanels")
local Dispatch = Game.Events.GameEventDispatch.DispatchEventToCGuide
local Preferences = Game.GlobeData.UserPreferenceData
local Report = Game.UI.BattleReport

local START, FINISH = "GuideStartEvent_WheelGuide", "GuideFinishEvent_WheelGuide"
local SKILLS, WHEEL = "Prefab/BattleBase/SkillBarRoot", "Wheel"
local ASIDE = -66            -- of the words, between the stick and the roll
local TICK = 500             -- milliseconds
local READ, ENOUGH = 16, 7   -- ticks: the hand does it three times; once will do when somebody comes
local FURTHER = 2            -- than who fights: beyond the screen's edge, as long as the hand isn't shown

local WheelGuide = {}
local seen        -- ticks
local isShown

function WheelGuide.Offer()
    if not Preferences.GetNewPlayerGuideFinishFlag(START) then Dispatch(START, nil) end
end

local function Show(guide, isNow)
    if isNow == isShown then return end
    isShown = isNow
    guide:ScriptShowWeaponChangeDragGuideUI(0, isNow, SKILLS, WHEEL, SKILLS, WHEEL)
    if isNow then
        GuidePanels.LiftWords(function() return 0, ASIDE end)
    else
        GuidePanels.Close()
    end
end

function WheelGuide.OnGuideActionStart(guide)
    seen, isShown = 0, false
    guide:ScriptEnableGuideActionTick(0, true, TICK)
end

function WheelGuide.OnGuideActionTick(guide)
    local hasFallen = Report.HasFallen()
    local isQuiet = not hasFallen and guide:HasWeaponsToChoose() and not guide:IsFoeNear(isShown and 0 or FURTHER)
    if seen >= (isQuiet and READ or ENOUGH) and not hasFallen then return Dispatch(FINISH, nil) end
    seen = isQuiet and GuidePanels.IsOpen() and seen + 1 or 0
    Show(guide, isQuiet)
end

function WheelGuide.OnGuideActionFinish(guide)
    Show(guide, false)
    Preferences.SetNewPlayerGuideFinishFlag(START, true)
end

LuaRoot.AddListener("WeaponChosen", function()
    Preferences.SetNewPlayerGuideFinishFlag(START, true)
    Dispatch(FINISH, nil)
end)

return WheelGuide
