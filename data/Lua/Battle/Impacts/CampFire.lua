-- Eats and heals at each interval, until the food is gone. Parameters: the food, and the hit points it gives.
local CampFire = {}

function CampFire.OnImpactActivate(impact)
    if not impact:ScriptIsFullBlood() and impact:ScriptSubResNum(impact:ScriptGetParamValue(0), 1) then
        impact:ScriptAddHp(impact:ScriptGetParamValue(1))
    end
end

return CampFire
