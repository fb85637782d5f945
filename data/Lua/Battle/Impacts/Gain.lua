-- Parameters: an item, and how many of it.
local Gain = {}

function Gain.OnImpactActivate(impact)
    impact:ScriptAddResNum(impact:ScriptGetParamValue(0), impact:ScriptGetParamValue(1))
end

return Gain
