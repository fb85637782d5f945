-- A charge: hits everybody in its way, each band once, and throws them back.
local Rows, Passing = require("Rows"), require("Passing")

local function Strike(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Rows.ImpactId.KNOCK, target, true, 0)
    Passing.PlayHit(unit, target, Rows.SoundId.CLUB_HIT)
end

local Club = Passing.New(Strike)
Club.OnSkillByTriggerObjNpc = Strike

function Club.OnSkillActivate(unit)
    unit:ScriptChangeModel(0, Rows.ModelId.SWEEP)
    unit:ScriptPlaySound(0, Rows.SoundId.CLUB_SWING)
    unit:ScriptStartMoveTrail(0, Rows.FlightId.CHARGE, false, false, -1)
end

return Club
