local Lesson = require("Lesson")

return Lesson.Step("LessonCamp", {
    picture = 4,
    Start = function(guide)
        guide:ScriptShowCommonFingerGuideUI(0, true, Lesson.SKILLS, Lesson.FIRE) -- who presses it finishes the step
    end,
    Finish = function(guide)
        guide:ScriptShowCommonFingerGuideUI(0, false, Lesson.SKILLS, Lesson.FIRE)
    end,
})
