-- Leads into the first lesson's battle.
return {
    OnGuideActionStart = function(guide) guide:ScriptOpenGuideCombat() end,
}
