-- Takes a companion in for food at each interval, as players do at their fire. Parameters: the food, and what a
-- companion costs.
local RED_MER_COUNT = 52

local Thrift = {}

local function HasRoom(impact)
    return impact:ScriptGetTribeAttrValue(RED_MER_COUNT) < Game.Table.TableManager.GetAttrByID(RED_MER_COUNT, 0).Max
end

function Thrift.OnImpactActivate(impact)
    if HasRoom(impact) and impact:ScriptSubResNum(impact:ScriptGetParamValue(0), impact:ScriptGetParamValue(1)) then
        impact:ScriptAddRedMerCount(1)
    end
end

return Thrift
