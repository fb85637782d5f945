-- What most thrown things have in common: they fly, and strike the first band or beast in their way. Each names its
-- flight, its sounds and its impacts.
local STREAK = require("Looks").EFFECT.STREAK

local Flight = {}

function Flight.New(trail, sounds, ...)
    local impacts = { ... }

    local function Strike(unit, target)
        for _, impact in ipairs(impacts) do
            unit:ScriptAddImpactWithoutCalculateTarget(0, impact, target, false, 0)
        end
        if sounds.strike then unit:ScriptPlaySound(0, sounds.strike) end
        unit:ScriptDisappear(0)
    end

    local Thing = require("Passing").New(Strike)
    Thing.OnSkillByTriggerObjNpc = Strike

    function Thing.OnSkillActivate(unit)
        if sounds.leave then unit:ScriptPlaySound(0, sounds.leave) end
        unit:ScriptPlayEffect(0, STREAK)
        unit:ScriptStartMoveTrail(0, trail, false, false, -1)
    end

    function Thing.OnSkillByTriggerWall(unit) unit:ScriptDisappear(0) end

    function Thing.OnSkillMoveTrailOver(unit) unit:ScriptDisappear(0) end

    return Thing
end

return Flight
