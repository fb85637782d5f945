-- What the totem throws.
return require("Flight").New(5, require("Sounds").SPARK, require("Ids").HIT)
