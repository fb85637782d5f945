-- Changes one or two attributes as long as it lasts. Parameters of each: which, by how much, and 1 for thousandths.
local EffectId = require("Rows").EffectId
local SPEED = 8

local Attributes = {}

local function Change(impact, sign)
    for first = 0, 3, 3 do
        local attribute = impact:ScriptGetParamValue(first)
        if attribute > 0 then
            impact:ScriptChangeTribeAttrib(attribute, sign * impact:ScriptGetParamValue(first + 1),
                impact:ScriptGetParamValue(first + 2) == 1)
        end
    end
end

function Attributes.OnImpactActivate(impact)
    if impact:ScriptGetParamValue(0) == SPEED then
        impact:ScriptPlayEffect(EffectId.HASTE)
    end
    Change(impact, 1)
end

function Attributes.OnImpactFadeOut(impact) Change(impact, -1) end

return Attributes
