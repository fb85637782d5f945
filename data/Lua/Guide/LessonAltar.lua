local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")
local EventId = require("Rows").EventId
local Report = Game.UI.BattleReport

local PRICE = 3
local PATIENCE = 16 -- ticks until there is more meat, in case it was eaten

local ticks, opened

return Lesson.Step("LessonAltar", {
    picture = 5,
    Start = function(guide)
        ticks, opened = 0, Report.AltarCount()
        guide:ScriptAddCombatEvent(0, EventId.LESSON_ALTAR)
        Lesson.ShowStick(guide, true)
        GuidePanels.PointTo(Lesson.PLACE.ALTAR)
    end,
    Tick = function(guide)
        if Report.AltarCount() > opened then return true end
        ticks = ticks + 1
        local isPoor = Lesson.Meat() < PRICE
        if isPoor and ticks % PATIENCE == 1 then guide:ScriptAddCombatEvent(0, EventId.LESSON_MEAT) end
        GuidePanels.PointTo(isPoor and Lesson.PLACE.MEAT or Lesson.PLACE.ALTAR)
    end,
    Finish = function(guide) Lesson.ShowStick(guide, false) end,
})
