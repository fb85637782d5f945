-- A rival to learn with: it never falls, its blows hardly hurt, and it is slow.
local NOT_DIE, ATTACK_PERCENT, SPEED = 53, 11, 8

local SparringMate = {}

function SparringMate.OnImpactActivate(impact)
    impact:ScriptChangeTribeAttrib(NOT_DIE, 1, false)
    impact:ScriptChangeTribeAttrib(ATTACK_PERCENT, -750, true)
    impact:ScriptChangeTribeAttrib(SPEED, -200, true)
end

return SparringMate
