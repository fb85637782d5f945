-- Heals the friends who stand near it.
local Ids = require("Ids")
local SOUNDS = require("Sounds").DRUM
local EFFECT = require("Looks").EFFECT

local TRIBES = 1

local Drum = require("Passing").New()

function Drum.OnSkillActivate(unit)
    unit:ScriptPlaySound(0, SOUNDS.leave)
    unit:ScriptSetOnGround(0)
    unit:ScriptPlayEffect(0, EFFECT.DUST)
    unit:ScriptPlayEffect(0, EFFECT.HEAL_RING)
end

function Drum.OnSkillTick(unit) unit:ScriptAddImapctWithCalculateTarget(0, Ids.HEAL, false, 0, TRIBES) end

return Drum
