-- Gives the own tribe an impact, which is the stage's parameter.
local Blessing = {}

function Blessing.OnSkillActivate(skill) skill:ScriptAddImpactToSelf(0, skill:ScriptGetParamValue(0)) end

return Blessing
