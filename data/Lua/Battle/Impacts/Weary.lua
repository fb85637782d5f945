-- The battle wears on: from a time on everybody takes more harm, and still more after each interval. It goes by the
-- battle's clock, so who comes back is as worn as all others. Parameters: when it begins and the interval, in seconds,
-- and how much more harm, in thousandths. From the fourth on, in seconds, it takes hit points, too, so many more after
-- each interval, but only from who has struck no other band for a while: nobody wins by hiding, or by running away. The
-- last bands sense each other, so that nobody has to look for them.
local SENSE, HARM = 43, 56
local EVERYWHERE = 100000 -- hundredths of a step
local PEACE = 20 -- seconds

local Weary = {}

local function Steps(impact, beginning)
    return 1 + math.floor((impact:ScriptGetBattleTime() - beginning) / impact:ScriptGetParamValue(1))
end

function Weary.OnImpactActivate(impact)
    local steps = Steps(impact, impact:ScriptGetParamValue(0))
    impact:ScriptShowIcon(steps > 0)
    impact:ScriptReSetTribeAttr(SENSE, impact:ScriptIsAmongLast() and EVERYWHERE or 0, false)
    if steps > 0 then
        impact:ScriptReSetTribeAttr(HARM, steps * impact:ScriptGetParamValue(2), true)
    end
    local hunger = Steps(impact, impact:ScriptGetParamValue(3))
    if hunger > 0 and impact:ScriptGetPeacefulSeconds() >= PEACE then
        impact:ScriptAddHp(-hunger * impact:ScriptGetParamValue(4))
    end
end

return Weary
