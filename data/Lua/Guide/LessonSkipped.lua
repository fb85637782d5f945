-- The player leaves the lesson for good.
return {OnGuideActionStart = require("Lesson").Finish}
