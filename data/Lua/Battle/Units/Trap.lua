-- Lies in wait, and holds the band or the beast that steps into it.
local Rows = require("Rows")
local ImpactId, SoundId = Rows.ImpactId, Rows.SoundId

local function Snap(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, ImpactId.HIT, target, false, 0)
    unit:ScriptAddImpactWithoutCalculateTarget(0, ImpactId.STUN, target, false, 0)
    unit:ScriptPlaySound(0, SoundId.TRAP_SNAP)
    unit:ScriptDisappear(0)
end

local Trap = require("Passing").New(Snap)
Trap.OnSkillByTriggerObjNpc = Snap

function Trap.OnSkillActivate(unit)
    unit:ScriptPlaySound(0, SoundId.TRAP_SET)
    unit:ScriptSetOnGround(0)
    unit:ScriptPlayEffect(0, Rows.EffectId.DUST)
end

return Trap
