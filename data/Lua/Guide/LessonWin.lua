local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")
local Rows = require("Rows")

local BUTTON = "Right/MainWeapon/Button"
local HITS = 6
local CRY = Rows.TextId.RIVALS_CRY
local COMING, ROUND, FIGHTING = 8, 8, 3 -- ticks: they come near, and then step back for most of each round
local REACH = 9 -- of a spear that a newcomer throws

local ticks, stand

-- Where they wait to be hit, wherever he has gone.
local function Stand()
    local place = Game.Lua.LuaDataUtil.GetMainPlayerPos()
    if place and Game.Utils.GetHorizontalDistance(place, stand) > REACH then
        stand = Vector3(place.x + (place.x > 0 and -6 or 6), 0, place.z + (place.z > 0 and -2 or 2))
    end
    return stand
end

return Lesson.Step("LessonWin", {
    picture = 6,
    Start = function(guide)
        ticks, stand = 0, Lesson.PLACE.FOES
        guide:ScriptAddCreateTribeEvent(0, 1, Rows.EventId.LESSON_RIVALS, 0)
        guide:ScriptShowBubbleTextGuideUI(800, true, CRY, false)
        guide:ScriptShowBubbleTextGuideUI(5000, false, CRY, false)
        guide:ScriptShowSkillBtnGuideUI(3000, true, Lesson.SKILLS, BUTTON, false, false)
    end,
    Tick = function(guide)
        ticks = ticks + 1
        if ticks == COMING then -- earlier nobody might be there to be hit
            guide:ScriptGuideKillClosestTribeObj(0, false, HITS) -- so many hits finish the step
        end
        local isFighting = ticks > COMING and ticks % ROUND < FIGHTING
        guide:ScriptClosetTribeEnableAI(0, isFighting)
        local place = Stand()
        if not isFighting then guide:ScriptClosetTribeMoveToTargetPos(0, place.x, place.z) end
        GuidePanels.PointToSpeaker()
    end,
    Finish = function(guide)
        guide:ScriptShowBubbleTextGuideUI(0, false, CRY, false)
        guide:ScriptShowSkillBtnGuideUI(0, false, Lesson.SKILLS, BUTTON, false, false)
    end,
})
