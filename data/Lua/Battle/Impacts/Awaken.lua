-- One more kind of weapon may be used.
local Awaken = {}

function Awaken.OnImpactActivate(impact) impact:ScriptUnlockSubWeaponTalent() end

return Awaken
