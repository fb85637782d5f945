-- Shows a feeling over the tribe, for everybody who sees it. The stage's second and third
-- parameters: which one, and how it sounds.
local Feel = {}

function Feel.OnSkillActivate(skill)
    skill:ScriptShowEmotion(0, skill:ScriptGetParamValue(1))
    skill:ScriptPlaySound(0, skill:ScriptGetParamValue(2))
end

return Feel
