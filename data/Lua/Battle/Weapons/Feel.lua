-- Shows a feeling over the tribe, for everybody who sees it. The stage's second parameter: which one.
local Feel = {}

function Feel.OnSkillActivate(skill)
    skill:ScriptShowEmotion(0, skill:ScriptGetParamValue(1))
end

return Feel
