local Lesson = require("Lesson")

return Lesson.Step("LessonGather", {
    picture = 3,
    meat = 5,
    Start = function(guide) Lesson.ShowStick(guide, true) end,
    Tick = function(_, isPoor) return not isPoor end,
    Finish = function(guide) Lesson.ShowStick(guide, false) end,
})
