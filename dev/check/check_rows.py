#!/usr/bin/env python3
"""Looks for the table rows that code, scripts and templates name: check_rows.py PROJECT

Code and scripts name rows by src/config/schema/named.rows, templates by number.
"""
import pathlib
import re
import sys

sys.path.insert(0, str(pathlib.Path(__file__).resolve().parent.parent))
import generate_row_names

TEMPLATE_FIELDS = {"m_DictionaryId": "StrDictionary", "m_SoundId": "Sounds"}
NUMBERED = re.compile(
    r"\b(?:GetStrDicByID|PlaySoundEffect|PlayEffect|PlayAnimation)\([1-9]|\bScriptPlay\w+\(\d+, [1-9]"
    r'|"[1-9]\d{4}"'  # a text's number where servers and scripts send it as a text
)
OTHER_FILE = re.compile(r"^table (\w+) in (\w+)", re.MULTILINE)
TEMPLATE_FIELD = re.compile(rf"\s*({'|'.join(TEMPLATE_FIELDS)}) = (\d+)$")


class Checker:
    def __init__(self, project):
        self.project = project
        self.keys = {}
        self.list = project / "src/config/schema/named.rows"
        self.rows = generate_row_names.read_rows(self.list)
        self.files = {}  # of tables whose file has another name
        for schema in self.list.parent.glob("*.tables"):
            self.files.update(OTHER_FILE.findall(schema.read_text(encoding="utf-8")))

    def has_row(self, table, key):
        if table not in self.keys:
            path = self.project / f"data/Tables/{self.files.get(table, table)}.txt"
            lines = path.read_text(encoding="utf-8").splitlines()[3:] if path.exists() else []
            self.keys[table] = {line.split("\t")[0].strip() for line in lines}
        return str(key) in self.keys[table]

    def lines(self, folder, *endings):
        for path in sorted((self.project / folder).rglob("*")):
            if path.suffix in endings and path.name != "Rows.lua":
                for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
                    yield f"{path.relative_to(self.project)}:{number}", line

    def check(self):
        place = self.list.relative_to(self.project)
        for row in self.rows:
            for key in range(row.first, row.last + 1):
                if not self.has_row(row.table, key):
                    yield f"{place}:{row.line}: {row.table} has no row {key}, which is {row.group}.{row.name}"
        for line_place, line in self.lines("data", ".template", ".scene"):
            if (found := TEMPLATE_FIELD.match(line)) and not self.has_row(TEMPLATE_FIELDS[found[1]], found[2]):
                yield f"{line_place}: {TEMPLATE_FIELDS[found[1]]} has no row {found[2]}"
        yield from self.check_uses(place)

    def check_uses(self, place):
        groups = "|".join(sorted({row.group for row in self.rows}))
        names = {(row.group, row.name) for row in self.rows}
        use = re.compile(rf"\b({groups})(?:\.|::)([A-Z][A-Z0-9_]*)\b")
        used = set()
        for folder, *endings in (("src", ".h", ".cpp"), ("dev", ".h", ".cpp"), ("data/Lua", ".lua")):
            for line_place, line in self.lines(folder, *endings):
                if NUMBERED.search(line):
                    yield f"{line_place}: a row needs a name in {place}"
                for found in use.findall(line):
                    used.add(found)
                    if found not in names:
                        yield f"{line_place}: {place} has no {'.'.join(found)}"
        for row in self.rows:
            if (row.group, row.name) not in used:
                yield f"{place}:{row.line}: nobody uses {row.group}.{row.name}"


if __name__ == "__main__":
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    sys.exit("\n".join(Checker(pathlib.Path(sys.argv[1])).check()) or 0)
