-- Takes hit points, so that there is something to heal. Parameter: how many.
local Hungry = {}

function Hungry.OnImpactActivate(impact) impact:ScriptAddHp(-impact:ScriptGetParamValue(0)) end

return Hungry
