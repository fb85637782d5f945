-- Heals the friends who stand near it.
local Rows = require("Rows")
local EffectId = Rows.EffectId

local TRIBES = 1

local Drum = require("Passing").New()

function Drum.OnSkillActivate(unit)
    unit:ScriptPlaySound(0, Rows.SoundId.DRUM_SET)
    unit:ScriptSetOnGround(0)
    unit:ScriptPlayEffect(0, EffectId.DUST)
    unit:ScriptPlayEffect(0, EffectId.HEAL_RING)
end

function Drum.OnSkillTick(unit) unit:ScriptAddImapctWithCalculateTarget(0, Rows.ImpactId.HEAL, false, 0, TRIBES) end

return Drum
