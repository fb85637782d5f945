-- The longer it was drawn, the harder it hits and the farther it flies: each stage throws a row of its own.
local Rows = require("Rows")
local FlightId, UnitId = Rows.FlightId, Rows.UnitId

return require("Flight").New({
    flights = {
        [UnitId.JAVELIN] = FlightId.JAVELIN,
        [UnitId.JAVELIN_DRAWN] = FlightId.JAVELIN_DRAWN,
        [UnitId.JAVELIN_FULLY_DRAWN] = FlightId.JAVELIN_FULLY_DRAWN,
    },
    leaves = Rows.SoundId.JAVELIN_THROW, strikes = Rows.SoundId.JAVELIN_HIT,
    impact = Rows.ImpactId.HIT,
})
