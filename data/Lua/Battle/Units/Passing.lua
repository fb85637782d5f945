-- What is in the battle only as long as its skill lasts.
local Passing = {}

local function Leave(unit) unit:ScriptDisappear(0) end

-- Being used breaks off the aiming, too; that calls this off.
local function LeaveSoon(unit) unit:ScriptDisappear(500) end

-- What strikes is heard, unless a shield stops it: that has a sound of its own.
function Passing.PlayHit(unit, target, sound)
    if not unit:ScriptIsMerImmune(target) then unit:ScriptPlaySound(0, sound) end
end

-- With `touch(unit, target)` for whom it touches: a mercenary, or the first one where its row wants the whole band.
function Passing.New(touch)
    local unit = { OnSkillPrepareBreak = LeaveSoon, OnSkillActivateBreak = Leave, OnSkillUnactivate = Leave }
    if touch then
        unit.OnSkillByTriggerObjMer = touch
        unit.OnSkillByTriggerObjMerList = function(self, mercenaries) touch(self, mercenaries[0]) end
    end
    return unit
end

return Passing
