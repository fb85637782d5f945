-- Room for more mercenaries, and these too. Parameter: how many.
local MoreMercenaries = {}

function MoreMercenaries.OnImpactActivate(impact) impact:ScriptAddRedMerCount(impact:ScriptGetParamValue(0)) end

return MoreMercenaries
