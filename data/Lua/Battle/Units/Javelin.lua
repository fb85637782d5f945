-- The longer it was drawn, the harder it hits: each stage throws a row of its own.
local Rows = require("Rows")

return require("Flight").New({
    flight = Rows.FlightId.JAVELIN, leaves = Rows.SoundId.JAVELIN_THROW, strikes = Rows.SoundId.JAVELIN_HIT,
    impact = Rows.ImpactId.HIT,
})
