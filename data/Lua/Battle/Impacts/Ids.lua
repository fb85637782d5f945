-- The impacts' rows, as skills name them.
return {
    HIT = 1,
    KNOCK = 2,
    BURN = 3,
    STUN = 4,
    SLOW = 5,
    HEAL = 8,
    SHELLS = { [501] = 41, [502] = 42, [503] = 43 },
}
