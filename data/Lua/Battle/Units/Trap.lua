-- Lies in wait, and holds the band that steps into it.
local Ids = require("Ids")
local SOUNDS = require("Sounds").TRAP
local EFFECT = require("Looks").EFFECT

local Trap = require("Passing").New(function(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Ids.HIT, target, false, 0)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Ids.STUN, target, false, 0)
    unit:ScriptPlaySound(0, SOUNDS.strike)
    unit:ScriptDisappear(0)
end)

function Trap.OnSkillActivate(unit)
    unit:ScriptPlaySound(0, SOUNDS.leave)
    unit:ScriptSetOnGround(0) -- from a little above: only what moves is felt at its new place
    unit:ScriptPlayEffect(0, EFFECT.DUST)
end

return Trap
