-- The rows of movements and effects, as skills and impacts name them.
return {
    MOVE = { STRIKE = 3, THROW = 4, FLINCH = 5, CHEER = 8, DRAW = 20 },
    SHAKE = { BLOW = 1 }, -- of the camera, of whom it hits
    EFFECT = {
        BLOW = 11, DUST = 12, HEALING = 13, BURNING = 14, STUNNED = 15, SLOWED = 16, HASTE = 17, HEAL_RING = 18, CALL = 19,
        SHIELD = 20, GROUND_FIRE = 27, WARNING = 31, STREAK = 33,
    },
}
