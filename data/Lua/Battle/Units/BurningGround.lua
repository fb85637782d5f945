-- Burns all enemies who stand in it.
local Rows = require("Rows")
local ImpactId = Rows.ImpactId

local TRIBES_AND_BEASTS = 3

local BurningGround = require("Passing").New()

function BurningGround.OnSkillActivate(unit) unit:ScriptPlayEffect(0, Rows.EffectId.GROUND_FIRE) end

function BurningGround.OnSkillTick(unit)
    unit:ScriptAddImapctWithCalculateTarget(0, ImpactId.HIT, false, 0, TRIBES_AND_BEASTS)
    unit:ScriptAddImapctWithCalculateTarget(0, ImpactId.BURN, false, 0, TRIBES_AND_BEASTS)
end

return BurningGround
