local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")
local EventId = require("Rows").EventId
local Report = Game.UI.BattleReport

local REACH = 3 -- of the altar

local opened

return Lesson.Step("LessonAltar", {
    picture = 5,
    meat = 3, -- its price
    Start = function(guide)
        opened = Report.AltarCount()
        guide:ScriptAddCombatEvent(0, EventId.LESSON_ALTAR)
        Lesson.ShowStick(guide, true)
    end,
    Tick = function()
        if Report.AltarCount() > opened then return true end
        GuidePanels.PointTo(Lesson.PLACE.ALTAR)
        local place = Game.Lua.LuaDataUtil.GetMainPlayerPos()
        if place and Game.Utils.GetHorizontalDistance(place, Lesson.PLACE.ALTAR) < REACH then
            GuidePanels.RestHand(false) -- which would lead him away while it opens
        end
    end,
    Finish = function(guide) Lesson.ShowStick(guide, false) end,
})
