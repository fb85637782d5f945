-- The sounds' rows, as skills name them: what is heard when a thing sets out, and when it strikes.
return {
    STONE = { leave = 101, strike = 102 },
    JAVELIN = { leave = 111, strike = 112 },
    CLUB = { leave = 121, strike = 122 },
    TRAP = { leave = 221, strike = 222 },
    DRUM = { leave = 231 },
    FIRE_POT = { leave = 241, strike = 242 },
    TOTEM = { leave = 251 },
    SPARK = { leave = 252 },
    ROLL = { leave = 301 },
    TAUNT = { leave = 311 },
    BEASTS = { { leave = 601 }, { leave = 611 }, { leave = 621 } }, -- by their skills
    BITE = { strike = 641 },
    BOULDER = { strike = 642 },
}
