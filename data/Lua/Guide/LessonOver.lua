-- The rivals flee into the woods, and the lesson is over.
local Lesson = require("Lesson")

local ALL_DONE = 51927 -- the number after the last step's
local VICTORY_TEXT, VICTORY_SOUND = 51932, 702
local TAUNT = 311 -- a skill

return {
    OnGuideActionStart = function(guide)
        local woods = Lesson.PLACE.WOODS
        guide:ScriptShowStepTextGuideUI(0, true, ALL_DONE, VICTORY_TEXT)
        guide:ScriptPlaySound(0, VICTORY_SOUND)
        guide:ScriptMainPlayerUseSocialSkill(700, TAUNT) -- the band laughs at them
        guide:ScriptClosetTribeEnableAI(10, false)
        guide:ScriptClosetTribeMoveToTargetPos(20, woods.x, woods.z)
        guide:ScriptClosestTribeDisappear(3500)
    end,
    OnGuideActionFinish = Lesson.Finish,
}
