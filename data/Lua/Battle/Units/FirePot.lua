-- Flies in an arc to the aimed place, and sets the ground on fire there.
local Rows = require("Rows")

local FirePot = require("Passing").New()

function FirePot.OnSkillActivate(unit)
    unit:ScriptPlaySound(0, Rows.SoundId.POT_THROW)
    unit:ScriptStartMoveTrail(0, Rows.FlightId.FIRE_POT, false, false, -1)
end

local function Burst(unit)
    unit:ScriptPlayEffect(0, Rows.EffectId.BLOW)
    unit:ScriptPlaySound(0, Rows.SoundId.POT_BURST)
    unit:ScriptCreateSummonObjAtCurPos(0, Rows.UnitId.BURNING_GROUND)
    unit:ScriptDisappear(0)
end
FirePot.OnSkillMoveTrailOver = Burst
FirePot.OnSkillByTriggerWall = Burst
FirePot.OnSkillByTriggerTerrain = Burst

return FirePot
