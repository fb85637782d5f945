-- Neither walks nor fights.
local EffectId = require("Rows").EffectId

local Stunned = {}

local function Hold(impact, isHeld)
    impact:ScriptIsDisableMove(isHeld)
    impact:ScriptIsDisableSkill(isHeld)
    impact:ScriptSkillMark(isHeld)
end

function Stunned.OnImpactActivate(impact)
    impact:ScriptPlayEffect(EffectId.STUNNED)
    Hold(impact, true)
end

function Stunned.OnImpactFadeOut(impact)
    impact:ScriptStopEffect(EffectId.STUNNED)
    Hold(impact, false)
end

return Stunned
