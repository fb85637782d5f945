-- Nothing hurts.
local Shielded = {}

function Shielded.OnImpactActivate(impact)
    impact:ScriptPlayEffect(require("Looks").EFFECT.SHIELD)
    impact:ScriptIsImmune(true)
end

function Shielded.OnImpactFadeOut(impact) impact:ScriptIsImmune(false) end

return Shielded
