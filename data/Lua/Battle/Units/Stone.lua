-- Flat and quick.
return require("Flight").New(1, require("Ids").HIT)
