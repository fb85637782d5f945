-- The longer it was drawn, the harder it hits and the farther it flies: each stage throws a row of its own.
local Rows = require("Rows")
local FlightId = Rows.FlightId

return require("Flight").New({
    flight = FlightId.JAVELIN, flights = { [Rows.UnitId.JAVELIN] = FlightId.JAVELIN_UNDRAWN },
    leaves = Rows.SoundId.JAVELIN_THROW, strikes = Rows.SoundId.JAVELIN_HIT,
    impact = Rows.ImpactId.HIT,
})
