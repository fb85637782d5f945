-- What most thrown things have in common: they fly, and strike the first band or beast in their way. Each names its
-- `flight` (or its `flights`, by unit) and `impact`, and what is heard when it `leaves` and when it `strikes`.
local Rows = require("Rows")
local EffectId, Passing = Rows.EffectId, require("Passing")

local Flight = {}

function Flight.New(thing)
    local function Strike(unit, target)
        unit:ScriptAddImpactWithoutCalculateTarget(0, thing.impact, target, false, 0)
        if thing.strikes then Passing.PlayHit(unit, target, thing.strikes) end
        unit:ScriptDisappear(0)
    end

    local Thing = Passing.New(Strike)
    Thing.OnSkillByTriggerObjNpc = Strike

    function Thing.OnSkillActivate(unit)
        if thing.leaves then unit:ScriptPlaySound(0, thing.leaves) end
        unit:ScriptPlayEffect(0, EffectId.STREAK)
        unit:ScriptStartMoveTrail(0, thing.flight or thing.flights[unit.SkillId], false, false, -1)
    end

    local function Break(unit)
        unit:ScriptPlayEffect(0, EffectId.DUST)
        unit:ScriptPlaySound(0, Rows.SoundId.WALL_HIT)
        unit:ScriptDisappear(0)
    end
    Thing.OnSkillByTriggerWall = Break
    Thing.OnSkillByTriggerTerrain = Break

    function Thing.OnSkillMoveTrailOver(unit) unit:ScriptDisappear(0) end

    return Thing
end

return Flight
