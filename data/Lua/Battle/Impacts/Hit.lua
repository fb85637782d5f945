-- Hurts once. Parameters: the share of the unit's damage, and a flight that throws the band back.
local Hit = {}

function Hit.OnImpactActivate(impact)
    impact:ScriptOnDamage(impact:ScriptGetParamValue(0))
    local flight = impact:ScriptGetParamValue(1)
    if flight > 0 then impact:ScriptStartMoveTrail(flight) end
end

return Hit
