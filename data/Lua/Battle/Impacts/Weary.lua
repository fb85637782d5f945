-- The battle wears on: from a time on everybody takes more harm, and still more after each interval. It goes by the
-- battle's clock, so who comes back is as worn as all others. Parameters: when it begins and the interval, in seconds,
-- and how much more harm, in thousandths.
local HARM = 56

local Weary = {}

function Weary.OnImpactActivate(impact)
    local since = impact:ScriptGetBattleTime() - impact:ScriptGetParamValue(0)
    if since >= 0 then
        local steps = 1 + math.floor(since / impact:ScriptGetParamValue(1))
        impact:ScriptReSetTribeAttr(HARM, steps * impact:ScriptGetParamValue(2), true)
    end
end

return Weary
