-- Every weapon that throws or places something. The stage's parameters: the unit, how many of it,
-- how long they wind up for it, in milliseconds, and the effect that warns of it; 0 for none.
-- The unit is in the hands while the skill is aimed; what it does then is told in its own script.
local AnimationId = require("Rows").AnimationId
local TableManager = Game.Table.TableManager

local Throw = {}

local function UseAnimOf(skill) return TableManager.GetWeaponInHandByID(skill.TalentCardId, 0).UseAnimId end

function Throw.OnSkillPreShowPrepare(skill) skill:ScriptPreShowPlayAnim(0, AnimationId.DRAW) end

function Throw.OnSkillPreShowActivate(skill) skill:ScriptPreShowPlayAnim(0, UseAnimOf(skill)) end

function Throw.OnSkillPrepare(skill)
    skill:ScriptPlayAnim(0, AnimationId.DRAW, false)
    skill:ScriptDiscardSummonObj(0)
    skill:ScriptCreateSummonObj(0, skill:ScriptGetParamValue(0), skill:ScriptGetParamValue(1), false)
end

function Throw.OnSkillActivate(skill)
    skill:ScriptPlayAnim(0, UseAnimOf(skill), false)
    skill:ScriptFaceToSkillDir(0, true)
    local warning = skill:ScriptGetParamValue(3)
    if warning > 0 then skill:ScriptPlayEffect(0, warning, false) end
    skill:ScriptActivateSummonObjSkill(skill:ScriptGetParamValue(2), false, false)
end

return Throw
