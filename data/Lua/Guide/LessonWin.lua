local Lesson = require("Lesson")
local GuidePanels = require("GuidePanels")
local Rows = require("Rows")

local Report = Game.UI.BattleReport

local BUTTON = "Right/MainWeapon/Button"
local HITS = 5
local PATIENCE, HEART = 20, 10 -- ticks: from then on one more blow seems to have landed each time
local LONG = 60                -- likewise, if none of his has
local IN_VAIN = 3              -- blows, until the hand doesn't leave him any more
local CRY = Rows.TextId.RIVALS_CRY
local COMING, ROUND, FIGHTING = 8, 10, 3 -- ticks: they come near, and then stand there for most of each round
local NEAR, FAR = 3, 6.5 -- from him: who aims as well as a newcomer doesn't hit what is farther

local ticks, stand, before, blows, lastHit

-- Whom he has hit once lose heart by and by, so that half a minute is enough for anybody who tries, and a whole one for
-- who always throws the wrong way.
local function Hits()
    local hits = Report.Hits() - before
    if hits == 0 and Report.Blows() - blows < IN_VAIN then return 0 end
    return hits + math.max(math.floor((ticks - (hits > 0 and PATIENCE or LONG)) / HEART), 0)
end

local function IsMissing()
    local now = {hits = Report.Hits(), blows = Report.Blows()}
    if not lastHit or now.hits > lastHit.hits then lastHit = now end
    return now.blows - lastHit.blows >= IN_VAIN
end

-- Where they wait to be hit, wherever he has gone.
local function Stand()
    local place = Game.Lua.LuaDataUtil.GetMainPlayerPos()
    local way = place and Game.Utils.GetHorizontalDistance(place, stand) or NEAR
    if way < NEAR or way > FAR then
        stand = Vector3(place.x + (place.x > 0 and -4.5 or 4.5), 0, place.z + (place.z > 0 and -1.5 or 1.5))
    end
    return stand
end

return Lesson.Step("LessonWin", {
    picture = 6,
    Start = function(guide)
        ticks, stand, before, blows, lastHit = 0, Lesson.PLACE.FOES, Report.Hits(), Report.Blows(), nil
        guide:ScriptAddCreateTribeEvent(0, 1, Rows.EventId.LESSON_RIVALS, 0)
        guide:ScriptShowBubbleTextGuideUI(800, true, CRY, false)
        guide:ScriptShowBubbleTextGuideUI(5000, false, CRY, false)
        guide:ScriptShowSkillBtnGuideUI(3000, true, Lesson.SKILLS, BUTTON, false, false)
        GuidePanels.Count(HITS, Hits)
    end,
    Tick = function(guide)
        ticks = ticks + 1
        if Hits() >= HITS then return true end
        local isFighting = ticks > COMING and ticks % ROUND < FIGHTING
        guide:ScriptClosetTribeEnableAI(0, isFighting)
        local place = Stand()
        if not isFighting then guide:ScriptClosetTribeMoveToTargetPos(0, place.x, place.z) end
        GuidePanels.PointToSpeaker()
        GuidePanels.Insist(IsMissing())
    end,
    Finish = function(guide)
        guide:ScriptShowBubbleTextGuideUI(0, false, CRY, false)
        guide:ScriptShowSkillBtnGuideUI(0, false, Lesson.SKILLS, BUTTON, false, false)
    end,
})
