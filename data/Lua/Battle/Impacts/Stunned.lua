-- Neither walks nor fights.
local Stunned = {}

local function Hold(impact, isHeld)
    impact:ScriptIsDisableMove(isHeld)
    impact:ScriptIsDisableSkill(isHeld)
    impact:ScriptSkillMark(isHeld)
end

function Stunned.OnImpactActivate(impact)
    impact:ScriptPlayEffect(require("Rows").EffectId.STUNNED)
    Hold(impact, true)
end

function Stunned.OnImpactFadeOut(impact) Hold(impact, false) end

return Stunned
