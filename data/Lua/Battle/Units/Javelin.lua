-- The longer it was drawn, the harder it hits: each stage throws a row of its own.
return require("Flight").New(3, require("Sounds").JAVELIN, require("Ids").HIT)
