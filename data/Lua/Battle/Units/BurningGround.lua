-- Burns and slows all enemies who stand in it.
local Ids = require("Ids")

local TRIBES_AND_BEASTS = 3

local BurningGround = require("Passing").New()

function BurningGround.OnSkillActivate(unit) unit:ScriptPlayEffect(0, require("Looks").EFFECT.GROUND_FIRE) end

function BurningGround.OnSkillTick(unit)
    unit:ScriptAddImapctWithCalculateTarget(0, Ids.HIT, false, 0, TRIBES_AND_BEASTS)
    unit:ScriptAddImapctWithCalculateTarget(0, Ids.BURN, false, 0, TRIBES_AND_BEASTS)
end

return BurningGround
