-- Teeth, as short as they are.
local Ids = require("Ids")

return require("Passing").New(function(unit, target)
    unit:ScriptAddImpactWithoutCalculateTarget(0, Ids.HIT, target, false, 0)
end)
