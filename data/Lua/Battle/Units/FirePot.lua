-- Flies in an arc to the aimed place, and sets the ground on fire there.
local BURNING_GROUND = 242

local FirePot = require("Passing").New()

function FirePot.OnSkillActivate(unit) unit:ScriptStartMoveTrail(0, 4, false, false, -1) end

local function Burst(unit)
    unit:ScriptCreateSummonObjAtCurPos(0, BURNING_GROUND)
    unit:ScriptDisappear(0)
end
FirePot.OnSkillMoveTrailOver = Burst
FirePot.OnSkillByTriggerWall = Burst

return FirePot
