-- Slow, heavy, and throws back whom it hits.
return require("Flight").New(6, require("Sounds").BOULDER, require("Ids").KNOCK)
