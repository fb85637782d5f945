-- No blow hurts. Mist and weariness do.
local EffectId = require("Rows").EffectId

local Shielded = {}

function Shielded.OnImpactActivate(impact)
    impact:ScriptPlayEffect(EffectId.SHIELD)
    impact:ScriptIsImmune(true)
end

function Shielded.OnImpactFadeOut(impact)
    impact:ScriptIsImmune(false)
    if not impact:ScriptIsOwnerImmune() then impact:ScriptStopEffect(EffectId.SHIELD) end -- else another one lasts
end

return Shielded
