local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")
local Battle = Game.Lua.LuaDataUtil

local HUNGRY = 66 -- an impact
local WANTED = 2

local most, wasHurt

return Lesson.Step("LessonEat", {
    picture = 4,
    meat = 1,
    Start = function(guide)
        most, wasHurt = 0, false
        guide:ScriptMainPlayerAddImpact(0, HUNGRY)
        if Lesson.Meat() > 0 then guide:ScriptMainPlayerBeginCampsite(0) end
    end,
    -- He may heal without eating, too: by himself, on the way.
    Tick = function(_, isPoor)
        local isWhole = Battle.IsMainPlayerFullBlood()
        wasHurt = wasHurt or not isWhole
        most = math.max(most, Lesson.Meat())
        if most - Lesson.Meat() >= WANTED or wasHurt and isWhole then return true end
        GuidePanels.PointTo(nil)
        local needsFire = not isPoor and not Battle.IsMainPlayerOnCampsite()
        GuidePanels.OfferButton(needsFire and Lesson.SKILLS, Lesson.FIRE)
    end,
    Finish = function() GuidePanels.OfferButton(false) end,
})
