-- Teeth, as short as they are.
local Ids = require("Ids")
local SOUNDS = require("Sounds").BITE

return require("Passing").New(function(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Ids.HIT, target, false, 0)
    unit:ScriptPlaySound(0, SOUNDS.strike)
end)
