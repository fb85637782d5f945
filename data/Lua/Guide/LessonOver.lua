-- The rivals flee into the woods, and the lesson is over.
local Lesson = require("Lesson")
local Rows = require("Rows")

local ALL_DONE = Rows.TextId.LESSON_NUMBER + 6 -- the number after the last step's

return {
    OnGuideActionStart = function(guide)
        Lesson.SetLearned() -- who leaves now has seen it
        local woods = Lesson.PLACE.WOODS
        guide:ScriptShowStepTextGuideUI(0, true, ALL_DONE, Rows.TextId.LESSON_OVER)
        guide:ScriptPlaySound(0, Rows.SoundId.VICTORY)
        guide:ScriptMainPlayerUseSocialSkill(700, Rows.SkillId.TAUNT) -- the band laughs at them
        guide:ScriptClosetTribeEnableAI(10, false)
        guide:ScriptClosetTribeMoveToTargetPos(20, woods.x, woods.z)
        guide:ScriptClosestTribeDisappear(3500)
    end,
    OnGuideActionFinish = Lesson.Finish,
}
