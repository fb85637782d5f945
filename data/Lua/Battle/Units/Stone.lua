-- Flat and quick.
local Rows = require("Rows")

return require("Flight").New({
    flight = Rows.FlightId.STONE, leaves = Rows.SoundId.STONE_THROW, strikes = Rows.SoundId.STONE_HIT,
    impact = Rows.ImpactId.HIT,
})
