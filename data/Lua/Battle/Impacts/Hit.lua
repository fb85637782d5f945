-- Hurts once. Parameters: the share of the unit's damage, and a flight that throws the band back. The damage comes
-- last, since an impact is gone with its owner.
local Rows = require("Rows")

local Hit = {}

function Hit.OnImpactActivate(impact)
    local share, flight = impact:ScriptGetParamValue(0), impact:ScriptGetParamValue(1)
    if flight > 0 then impact:ScriptStartMoveTrail(flight) end
    if not impact:ScriptIsOwnerImmune() then
        impact:ScriptMerPlayAnim(Rows.AnimationId.FLINCH)
        impact:ScriptOpenCameraShake(Rows.ShakeId.BLOW)
    end
    impact:ScriptOnDamage(share)
end

return Hit
