-- Changes an attribute as long as it lasts. Parameters: which, by how much, and 1 for thousandths.
local Attributes = {}

local function Change(impact, sign)
    impact:ScriptChangeTribeAttrib(impact:ScriptGetParamValue(0), sign * impact:ScriptGetParamValue(1),
        impact:ScriptGetParamValue(2) == 1)
end

function Attributes.OnImpactActivate(impact) Change(impact, 1) end

function Attributes.OnImpactFadeOut(impact) Change(impact, -1) end

return Attributes
