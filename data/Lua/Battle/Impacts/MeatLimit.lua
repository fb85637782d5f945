-- Room for more meat as long as it lasts. Parameter: how much.
local MeatLimit = {}

function MeatLimit.OnImpactActivate(impact) impact:ScriptAddTribeMeatLimit(impact:ScriptGetParamValue(0)) end

function MeatLimit.OnImpactFadeOut(impact) impact:ScriptCutTribeMeatLimit(impact:ScriptGetParamValue(0)) end

return MeatLimit
