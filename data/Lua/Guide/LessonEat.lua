local Lesson = require("Lesson")

local HUNGRY = 66 -- an impact
local WANTED = 2

local most

return Lesson.Step("LessonEat", {
    picture = 4,
    Start = function(guide)
        most = Lesson.Meat()
        guide:ScriptMainPlayerAddImpact(0, HUNGRY)
        guide:ScriptMainPlayerBeginCampsite(0)
    end,
    Tick = function()
        most = math.max(most, Lesson.Meat())
        return most - Lesson.Meat() >= WANTED
    end,
})
