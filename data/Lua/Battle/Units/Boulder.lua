-- Slow, heavy, and throws back whom it hits.
return require("Flight").New(6, require("Ids").KNOCK)
