-- Money that falls out of somebody, and scatters, so that he doesn't stand on it. The share of who struck then flies to
-- him, the rest lies until somebody steps on it.
local Rows = require("Rows")
local FlightId, ImpactId, UnitId = Rows.FlightId, Rows.ImpactId, Rows.UnitId

local NEAR, FAR = 3, 5

local WORTH = { -- each unit has the skill of its own number
    [UnitId.SHELL] = ImpactId.SHELL,
    [UnitId.STRING_OF_SHELLS] = ImpactId.STRING_OF_SHELLS,
}

local function Give(unit, whom)
    unit:ScriptAddImpactWithoutCalculateTarget(0, WORTH[unit.SkillId], whom, true, 0)
    unit:ScriptDisappear(0)
end

local Shell = require("Passing").New(function(unit, target)
    if not unit:ScriptIsFlying() then Give(unit, target) end
end)

function Shell.OnSkillActivate(unit)
    unit:ScriptSetRandomDirAndDistance(0, NEAR, FAR)
    unit:ScriptStartMoveTrail(0, FlightId.HOP, false, false, -1)
end

function Shell.OnSkillMoveTrailOver(unit, flight)
    local killer = unit:ScriptGetKillerTribeObjId()
    if killer == -1 then
        unit:ScriptSetOnGround(0)
    elseif flight == FlightId.HOP then
        unit:ScriptStartMoveTrail(0, FlightId.HOMING, false, false, killer)
    else
        Give(unit, killer)
    end
end

return Shell
