-- What the totem throws.
local Rows = require("Rows")

return require("Flight").New({
    flight = Rows.FlightId.SPARK, leaves = Rows.SoundId.TOTEM_SPARK, impact = Rows.ImpactId.HIT,
})
