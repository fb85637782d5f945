-- Nothing hurts.
local Shielded = {}

function Shielded.OnImpactActivate(impact)
    impact:ScriptPlayEffect(require("Rows").EffectId.SHIELD)
    impact:ScriptIsImmune(true)
end

function Shielded.OnImpactFadeOut(impact) impact:ScriptIsImmune(false) end

return Shielded
