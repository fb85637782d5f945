-- Out of the way. The stage's parameter is the flight.
local Roll = {}

function Roll.OnSkillActivate(skill)
    skill:ScriptPlaySound(0, require("Rows").SoundId.ROLL)
    skill:ScriptStartMoveTrail(0, skill:ScriptGetParamValue(0))
end

return Roll
