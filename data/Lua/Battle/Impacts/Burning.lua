-- Hurts at each interval. Parameter: the share of the unit's damage.
local Burning = {}

function Burning.OnImpactActivate(impact)
    impact:ScriptPlayEffect(require("Rows").EffectId.BURNING)
    impact:ScriptOnDamage(impact:ScriptGetParamValue(0))
end

return Burning
