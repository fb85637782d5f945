local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")
local EffectId = require("Rows").EffectId

local NEAR = 1.8 -- world units
local LIGHT, WAY = EffectId.GUIDE_LIGHT, EffectId.GUIDE_WAY

return Lesson.Step("LessonWalk", {
    picture = 1,
    Start = function(guide)
        local place = Lesson.PLACE.LIGHT
        Lesson.ShowStick(guide, true)
        guide:ScriptGuideMoveToTargetPos(0, true, place.x, place.z, LIGHT, WAY, NEAR) -- arrival finishes the step
        GuidePanels.PointTo(place)
    end,
    Finish = function(guide)
        Lesson.ShowStick(guide, false)
        guide:ScriptGuideMoveToTargetPos(0, false, 0, 0, LIGHT, WAY, NEAR)
        guide:ScriptGuideMoveToClosestTribeObj(0, false, LIGHT, WAY, NEAR) -- closes the line, too
    end,
})
