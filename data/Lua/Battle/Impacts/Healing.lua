-- Heals at each interval. Parameter: how many hundredths of all hit points.
local Healing = {}

function Healing.OnImpactActivate(impact)
    impact:ScriptPlayEffect(require("Rows").EffectId.HEALING)
    impact:ScriptAddPercentHp(impact:ScriptGetParamValue(0))
end

return Healing
