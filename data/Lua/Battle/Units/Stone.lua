-- Flat and quick.
return require("Flight").New(1, require("Sounds").STONE, require("Ids").HIT)
