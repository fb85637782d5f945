-- Takes a companion in for food at each interval, as players do at their fire. Parameters: the food, and what a
-- companion costs.
local Thrift = {}

function Thrift.OnImpactActivate(impact)
    if impact:ScriptSubResNum(impact:ScriptGetParamValue(0), impact:ScriptGetParamValue(1)) then
        impact:ScriptAddRedMerCount(1)
    end
end

return Thrift
