-- Gives the own tribe an impact. The stage's parameters: the impact, and the call that it begins with; 0 for none.
local Looks = require("Looks")

local Blessing = {}

function Blessing.OnSkillActivate(skill)
    skill:ScriptPlayAnim(0, Looks.MOVE.CHEER, false)
    local sound = skill:ScriptGetParamValue(1)
    if sound > 0 then
        skill:ScriptPlaySound(0, sound)
        skill:ScriptPlayEffect(0, Looks.EFFECT.CALL, false)
    end
    skill:ScriptAddImpactToSelf(0, skill:ScriptGetParamValue(0))
end

return Blessing
