-- Slow, heavy, and throws back whom it hits.
local Rows = require("Rows")

return require("Flight").New({
    flight = Rows.FlightId.BOULDER, strikes = Rows.SoundId.BOULDER, impact = Rows.ImpactId.KNOCK,
})
