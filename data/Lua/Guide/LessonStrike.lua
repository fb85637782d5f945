local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")
local EventId = require("Rows").EventId

local BUTTON = "Right/MainWeapon/Button"

return Lesson.Step("LessonStrike", {
    picture = 2,
    Start = function(guide)
        guide:ScriptAddCombatEvent(0, EventId.LESSON_BOAR)
        guide:ScriptGuideKillClosestNpcObj(300) -- its death finishes the step
        guide:ScriptShowSkillBtnGuideUI(0, true, Lesson.SKILLS, BUTTON, false, false)
        GuidePanels.PointTo(Lesson.PLACE.BOAR)
    end,
    Finish = function(guide)
        guide:ScriptShowSkillBtnGuideUI(0, false, Lesson.SKILLS, BUTTON, false, false)
    end,
})
