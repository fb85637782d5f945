-- Changes an attribute as long as it lasts. Parameters: which, by how much, and 1 for thousandths.
local EffectId = require("Rows").EffectId
local SPEED = 8

local Attributes = {}

local function Change(impact, sign)
    impact:ScriptChangeTribeAttrib(impact:ScriptGetParamValue(0), sign * impact:ScriptGetParamValue(1),
        impact:ScriptGetParamValue(2) == 1)
end

function Attributes.OnImpactActivate(impact)
    if impact:ScriptGetParamValue(0) == SPEED then
        impact:ScriptPlayEffect(impact:ScriptGetParamValue(1) < 0 and EffectId.SLOWED or EffectId.HASTE)
    end
    Change(impact, 1)
end

function Attributes.OnImpactFadeOut(impact) Change(impact, -1) end

return Attributes
