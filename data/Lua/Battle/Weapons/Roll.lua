-- Out of the way. The stage's parameter is the flight.
local Rows = require("Rows")

local Roll = {}

function Roll.OnSkillPreShowActivate(skill)
    skill:ScriptPreShowPlaySound(0, Rows.SoundId.ROLL)
    skill:ScriptPreShowPlayAnim(0, Rows.AnimationId.ROLL)
    skill:ScriptPreShowStartMoveTrail(0, skill:ScriptGetParamValue(0))
end

function Roll.OnSkillActivate(skill)
    skill:ScriptPlaySound(0, Rows.SoundId.ROLL)
    skill:ScriptSkillControlAnim(0, true)
    skill:ScriptPlayAnim(0, Rows.AnimationId.ROLL, false)
    skill:ScriptStartMoveTrail(0, skill:ScriptGetParamValue(0))
end

return Roll
