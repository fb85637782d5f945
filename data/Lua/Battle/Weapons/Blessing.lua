-- Gives the own tribe an impact. The stage's parameters: the impact, and the sound before its own; 0 for none.
local Blessing = {}

function Blessing.OnSkillActivate(skill)
    skill:ScriptPlayAnim(0, require("Looks").MOVE.CHEER, false)
    local sound = skill:ScriptGetParamValue(1)
    if sound > 0 then skill:ScriptPlaySound(0, sound) end
    skill:ScriptAddImpactToSelf(0, skill:ScriptGetParamValue(0))
end

return Blessing
