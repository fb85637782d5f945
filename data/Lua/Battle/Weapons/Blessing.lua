-- Gives the own tribe an impact. The stage's parameters: the impact, and the call that it begins with; 0 for none.
local EffectId = require("Rows").EffectId
local TableManager = Game.Table.TableManager

local Blessing = {}

local function UseAnimOf(skill) return TableManager.GetWeaponInHandByID(skill.TalentCardId, 0).UseAnimId end

function Blessing.OnSkillPreShowActivate(skill) skill:ScriptPreShowPlayAnim(0, UseAnimOf(skill)) end

function Blessing.OnSkillActivate(skill)
    skill:ScriptPlayAnim(0, UseAnimOf(skill), false)
    local sound = skill:ScriptGetParamValue(1)
    if sound > 0 then
        skill:ScriptPlaySound(0, sound)
        skill:ScriptPlayEffect(0, EffectId.CALL, false)
    end
    skill:ScriptAddImpactToSelf(0, skill:ScriptGetParamValue(0))
end

return Blessing
