local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")
local EventId = require("Rows").EventId
local Report = Game.UI.BattleReport

local BUTTON = "Right/MainWeapon/Button"
local MANY, LONG = 8, 90 -- blows and ticks: whom the boar survives goes on without having felled it

local ticks, before

return Lesson.Step("LessonStrike", {
    picture = 2,
    Start = function(guide)
        ticks, before = 0, Report.Blows()
        guide:ScriptAddCombatEvent(0, EventId.LESSON_BOAR)
        guide:ScriptGuideKillClosestNpcObj(300) -- its death finishes the step
        guide:ScriptShowSkillBtnGuideUI(0, true, Lesson.SKILLS, BUTTON, false, false)
        GuidePanels.PointTo(Lesson.PLACE.BOAR)
    end,
    Tick = function()
        ticks = ticks + 1
        local isInVain = Report.Blows() - before >= MANY
        GuidePanels.Insist(isInVain)
        return isInVain and ticks >= LONG
    end,
    Finish = function(guide)
        guide:ScriptShowSkillBtnGuideUI(0, false, Lesson.SKILLS, BUTTON, false, false)
    end,
})
