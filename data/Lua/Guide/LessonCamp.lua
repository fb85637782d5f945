local Lesson = require("Lesson")

local FIRE = "CampBtn/Start"

return Lesson.Step("LessonCamp", {
    picture = 4,
    Start = function(guide)
        guide:ScriptShowCommonFingerGuideUI(0, true, Lesson.SKILLS, FIRE) -- who presses it finishes the step
    end,
    Finish = function(guide)
        guide:ScriptShowCommonFingerGuideUI(0, false, Lesson.SKILLS, FIRE)
    end,
})
