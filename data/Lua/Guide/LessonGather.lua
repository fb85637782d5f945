local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")
local EventId = require("Rows").EventId

local WANTED = 5
local PATIENCE = 16 -- ticks until there is more of it, in case it was lost

local ticks

return Lesson.Step("LessonGather", {
    picture = 3,
    Start = function(guide)
        ticks = 0
        Lesson.ShowStick(guide, true)
        GuidePanels.PointTo(Lesson.PLACE.BOAR)
    end,
    Tick = function(guide)
        ticks = ticks + 1
        if ticks % PATIENCE == 0 then
            guide:ScriptAddCombatEvent(0, EventId.LESSON_MEAT)
            GuidePanels.PointTo(Lesson.PLACE.MEAT)
        end
        return Lesson.Meat() >= WANTED
    end,
    Finish = function(guide) Lesson.ShowStick(guide, false) end,
})
