#!/usr/bin/env python3
"""Finds cells that don't hold what src/config/schema says of their column: numbers that no member of the enumeration
has, names of assets and scripts that don't exist, values outside their limits, empty cells where something is needed.
What the client itself reads is for check_data.

  check_cells.py PROJECT    one line for each mistake

A column's meaning is an enumeration of the code, limits such as 0..100, or one of these:

  asset, asset/FOLDER   a file below data/ or that folder of it, without its ending
  sprite                a picture of any atlas
  clip                  a movement of data/Move
  node/TEMPLATE         a node of that template, by its path from the top one
  slot/TEMPLATE         one that wears pictures in its "Slot", by its name
  script/FOLDER         a script of data/Lua/Battle
  color                 six or eight hexadecimal digits
  row/TABLE             a key of that table, where the column is a text
  rows/TABLE            some of its keys: "key,..."
  colons/TABLE          likewise, as "key:..."
  amounts/TABLE         likewise, with a number behind each: "key:number,..."
  numbers, pairs        "number,..." and "number:number,..."
  drops                 "weight:kind,key,least,most;...", each with a DropItemType as its kind
"""
import functools
import pathlib
import re
import sys

sys.path.insert(0, str(pathlib.Path(__file__).resolve().parent.parent))
import generate_tables

NONE = ("", "0", "-1")
LISTS = {  # as it is written, an entry with the key that it names, and what stands between two
    "row": ("key", r"(\d+)", None),
    "rows": ("key,...", r"(\d+)", ","),
    "colons": ("key:...", r"(\d+)", ":"),
    "amounts": ("key:number,...", r"(\d+):\d+", ","),
    "numbers": ("number,...", r"-?\d+(?:\.\d+)?", ","),
    "pairs": ("number:number,...", r"\d+:\d+", ","),
    "drops": ("weight:kind,key,least,most;...", r"\d+:(\d+),(\d+),\d+,\d+", ";"),
}
DROP_TABLES = {  # the kinds that battles have
    "DIT_RESOURCE": "ObjSceneItemBaseAttr",
    "DIT_RES_BUILDING": "ObjResBuildingBaseAttr",
    "SIT_IMPACT": "Impact",
    "DIT_RES_HEAP": "ObjResHeapBaseAttr",
    "DIT_ALTAR_BUILDING": "ObjAltarBaseAttr",
    "DIT_NPC": "ObjNpcBaseAttr",
    "DIT_WEAPON": "ObjTalentCardItemBaseAttr",
}
MONSTER_STEPS = ("AppearSkillId", "BeHitSkillId", "SkillID", "DeadSkillId")  # it goes on by what has ended
TIME_AT_LEAST = re.compile(r"Min(?=\w*(Time|Duration)$)")
TIPS = "data/Prefab/Tips/LaunchTips.txt"
VALUE_IN_TEXT = re.compile(r"\{\d+\}")  # "{0}" stands where a text names one
NODE = re.compile(r"^( *)node (\S+)", re.MULTILINE)
ENUM = re.compile(r"^CLIENT_ENUM\((\w+),([^)]*)\);", re.MULTILINE)


def read_enumerations(source):
    """Members with their numbers, by the enumeration's name."""
    enumerations = {}
    for path in source.rglob("*.h"):
        for name, text in ENUM.findall(path.read_text(encoding="utf-8")):
            members, value = {}, 0
            for member in text.split(","):
                word, _, number = member.partition("=")
                value = int(number) if number else value
                members[word.strip()] = value
                value += 1
            enumerations[name] = members
    return enumerations


def mistake_between_languages(chinese, english):
    lost = set(VALUE_IN_TEXT.findall(chinese)) ^ set(VALUE_IN_TEXT.findall(english))
    return f"only one language has {', '.join(sorted(lost))}" if lost else ""


class Assets:
    def __init__(self, data):
        self.data = data
        self.sprites = {path.stem for path in data.rglob("*.atlas/*")}
        self.clips = {path.stem for path in data.glob("Move/**/*.anim")}

    def has_file(self, folder, name):
        path = self.data / folder / name
        return path.exists() or any(path.parent.glob(path.name + ".*"))

    @functools.cache
    def nodes(self, template):
        """The paths of all nodes below the template's top one."""
        paths, way = set(), []
        for indent, name in NODE.findall((self.data / f"{template}.template").read_text(encoding="utf-8")):
            way[len(indent) // 4:] = [name]
            paths.add("/".join(way[1:]))
        return paths


class Clothes:
    """What people wear hangs on their bones; a cloth with another one would be left out."""

    WORN = re.compile(r"^\s*(bone|use) (\S+)", re.MULTILINE)

    def __init__(self, data):
        self.data = data
        self.models = dict(self.column("Model", "ResPath"))
        people = [self.bones(self.models[model]) for _, model in self.column("ObjMerBaseAttr", "CharModelID")]
        self.common = set.intersection(*people)

    def column(self, table, name):
        """The cells, with their rows' keys."""
        lines = (self.data / f"Tables/{table}.txt").read_text(encoding="utf-8").splitlines()
        place = lines[0].split("\t").index(name)
        return [(cells[0], cells[place]) for cells in (line.split("\t") for line in lines[3:]) if len(cells) > place]

    def bones(self, model):
        shape = self.data / f"Model/{model}.shape"
        found = set()
        for word, name in self.WORN.findall(shape.read_text(encoding="utf-8")) if shape.exists() else []:
            found |= {name} if word == "bone" else self.bones(name)
        return found

    def mistake_in(self, model):
        missing = self.bones(self.models.get(model, "")) - self.common
        return f"people have no bone {', '.join(sorted(missing))} for {self.models[model]}" if missing else ""


class Checker:
    def __init__(self, project):
        self.project = pathlib.Path(project)
        self.tables = generate_tables.read_schema(sorted(self.project.glob("src/config/schema/*.tables")))
        self.enumerations = read_enumerations(self.project / "src")
        self.assets = Assets(self.project / "data")

    @functools.cached_property
    def clothes(self):
        return Clothes(self.project / "data")

    def check(self):
        for table in self.tables:
            if not table.is_used:
                continue
            for key in sorted(self.keys(table.adds_to) - self.keys(table.name), key=int):
                yield f"data/Tables/{table.file}.txt: {table.adds_to} {key} has no row here"
            for number, cells in self.rows(table):
                row = {c.name: cells[i].strip() if i < len(cells) else "" for i, c in table.numbered()}
                for column, mistake in self.mistakes_of(table, row):
                    yield f"data/Tables/{table.file}.txt:{number}: column {column}: {mistake}"
        yield from self.mistakes_of_tips()

    def mistakes_of_tips(self):
        """The texts that show before there are tables; each has its number, from 0, and both languages."""
        path = self.project / TIPS
        text = path.read_text(encoding="utf-8").removesuffix("\n") if path.exists() else ""
        for number, line in enumerate(text.split("\n") if text else []):
            key, *texts = line.split("\t")
            place = f"{TIPS}:{number + 1}:"
            if key != str(number) or len(texts) > 2:
                yield f"{place} this isn't number {number} with both languages behind it"
                continue
            chinese, english = texts + [""] * (2 - len(texts))
            if not chinese.strip() or not english.strip():
                yield f"{place} column {'English' if chinese.strip() else 'Chinese'}: the text is missing"
            elif mistake := mistake_between_languages(chinese, english):
                yield f"{place} column English: {mistake}"

    def rows(self, table):
        """The cells of each row by its line; none for a missing file, which check_data tells."""
        path = self.project / f"data/Tables/{table.file}.txt"
        lines = path.read_text(encoding="utf-8").splitlines()[3:] if path.exists() else []
        return [(i, line.split("\t")) for i, line in enumerate(lines, 4) if line.strip() and not line.startswith("#")]

    @functools.cache
    def keys(self, name):
        return {cells[0] for table in self.tables if table.name == name for _, cells in self.rows(table)} - {""}

    def lacking(self, name, keys):
        return ", ".join(f"{name} has no row {key}" for key in keys if key not in self.keys(name))

    def mistakes_of(self, table, row):
        for column in table.columns:
            cell = row[column.name]
            is_empty = not cell or (column.refers_to and cell.lstrip("-").isdigit() and int(cell) <= 0)
            if is_empty and column.is_needed:
                yield column.name, "the cell must name something"
            elif not is_empty and column.meaning:
                if mistake := self.mistake_in(column.meaning, cell):
                    yield column.name, mistake
            elif table.name == "ItemShow" and column.refers_to == "Model":
                if mistake := self.clothes.mistake_in(cell):
                    yield column.name, mistake
        yield from self.mistakes_of_case(table, row)
        yield from self.mistakes_between(table, row)

    def mistake_in(self, meaning, cell):
        if not meaning:
            return ""
        word, _, folder = meaning.partition("/")
        if ".." in meaning:
            least, most = meaning.split("..")
            is_right = (not least or float(cell) >= float(least)) and (not most or float(cell) <= float(most))
            return "" if is_right else f"{cell} is outside {meaning}"
        if word in self.enumerations:
            # -1 is what every table writes for none.
            is_right = int(cell) == -1 or int(cell) in self.enumerations[word].values()
            return "" if is_right else f"no {word} has the number {cell}"
        if word == "asset":
            return "" if self.assets.has_file(folder, cell) else f"there is no {'/'.join(filter(None, ['data', folder, cell]))}"
        if word == "script":
            is_right = self.assets.has_file(f"Lua/Battle/{folder}", cell + ".lua")
            return "" if is_right else f"there is no script data/Lua/Battle/{folder}/{cell}.lua"
        if word == "sprite":
            return "" if cell in self.assets.sprites else f"no atlas has a picture {cell}"
        if word == "clip":
            return "" if cell in self.assets.clips else f"data/Move has no {cell}.anim"
        if word == "node":
            return "" if cell in self.assets.nodes(folder) else f"data/{folder}.template has no node {cell}"
        if word == "slot":
            is_right = any(f"/{path}".endswith(f"/{cell}/Slot") for path in self.assets.nodes(folder))
            return "" if is_right else f"data/{folder}.template has no node {cell} with a Slot"
        if word in LISTS:
            return self.mistake_in_list(word, folder, cell)
        if word == "color":
            return "" if re.fullmatch("(?:[0-9A-Fa-f]{2}){3,4}", cell) else f"{cell} is no colour: six or eight digits"
        sys.exit(f"src/config/schema: nobody knows what {meaning} means")

    def mistake_in_list(self, word, table, cell):
        form, entry, separator = LISTS[word]
        text = cell[1:-1] if cell[0] == cell[-1] == '"' else cell
        found = [re.fullmatch(entry, part) for part in (text.split(separator) if separator else [text])]
        if not all(found):
            return f"{cell} isn't written as {form}"
        if word == "drops":
            return next(filter(None, (self.mistake_in_drop(*part.groups()) for part in found)), "")
        return self.lacking(table, [part[1] for part in found]) if table else ""

    def mistake_in_drop(self, number, key):
        kind = next((kind for kind, value in self.enumerations["DropItemType"].items() if str(value) == number), "")
        table = DROP_TABLES.get(kind)
        return self.lacking(table, [key]) if table else f"nothing drops the kind {number}"

    def mistakes_between(self, table, row):
        """Cells that don't fit each other."""
        for name, cell in row.items():
            most = TIME_AT_LEAST.sub("Max", name)
            if most != name and float(cell or 0) > float(row.get(most) or cell or 0):
                yield name, f"{cell} is above {most}"
        if table.name == "SceneClass" and row["IsShowLittleMap"] == "1" and not row["MapTexture"]:
            yield "MapTexture", "players look at this map, so it needs its picture (docs/maps.md)"
        if table.name == "MessageBox" and -1 < float(row["IgnoreTime"] or 0) <= 0:
            yield "IgnoreTime", "it would never show"
        if table.name == "ObjNpcBaseAttr" and row["NpcType"] == str(self.enumerations["NpcType"]["MONSTER"]):
            numbers = [row[name] for name in MONSTER_STEPS]
            for name, number in zip(MONSTER_STEPS, numbers):
                if number in NONE or numbers.count(number) > 1:
                    yield name, "without a number of its own here it never strikes"
        if table.name == "StrDictionary":
            if mistake := mistake_between_languages(row["StrDictionary"], row["EnDictionary"]):
                yield "EnDictionary", mistake

    def mistakes_of_case(self, table, row):
        """Values that the row's kind has no use for, or that mean nothing to it."""
        special = {name for case in table.cases.values() for name in case}
        for name in {column for column, _ in table.cases}:
            enumeration = self.enumerations[next(c.meaning for c in table.columns if c.name == name)]
            member = next((m for m, value in enumeration.items() if str(value) == row[name]), "")
            used = table.cases.get((name, member), {})
            for column in sorted(special - set(used)):
                if row[column] not in NONE:
                    yield column, f"{member} has no use for it"
            for column in used.values():
                cell = row[column.name]
                if cell in NONE:
                    continue
                if mistake := column.refers_to and self.lacking(column.refers_to, [cell]) or self.mistake_in(column.meaning, cell):
                    yield column.name, mistake


def main():
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    sys.exit("\n".join(Checker(sys.argv[1]).check()) or 0)


if __name__ == "__main__":
    main()
