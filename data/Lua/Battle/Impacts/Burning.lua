-- Hurts at each interval. Parameter: the share of the unit's damage.
local Burning = {}

function Burning.OnImpactActivate(impact) impact:ScriptOnDamage(impact:ScriptGetParamValue(0)) end

return Burning
