#!/usr/bin/env python3
"""Makes the row classes and the column lists of the game's tables from src/config/schema/*.tables.

  generate_tables.py --code FOLDER SCHEMA...     writes the C++ sources
  generate_tables.py --headings FOLDER SCHEMA... writes the three heading lines of each table's file in FOLDER and makes
                                             the files that are missing. Cells stay under the heading that they had;
                                             to rename a column, rename its heading in the file too

A table is a line "table NAME", followed by its file's columns in order, one on each line:

    NAME    TYPE [-> TABLE or : MEANING][!]    [MEMBER or ARRAY[]]
        what it is, where the name doesn't say it

TYPE is int, float, short, bool or string. "-> TABLE" says that the column names keys of that table (0 and below
name none). A MEANING is an enumeration of the code, or limits such as 0..100, or one of those in
dev/check/check_cells.py, which checks them: names of assets and scripts. With "!" no row may leave it out. The row
class has a member of the column's name unless another is given; the columns of an ARRAY fill
its slots in their order. Column 1 of every file is free for remarks and not listed.

Columns that mean something else for each value of another one follow at the end of their table:

    for COLUMN MEMBER
        NAME    [-> TABLE or : MEANING] what it is then

"table NAME in FILE" has its rows in a file of another name; "unused" makes a row class that is never loaded. "table NAME
for every OTHER" has a row for each key of that table.
"""
import itertools
import pathlib
import re
import sys

CPP_TYPES = {"int": "int32_t", "float": "float", "short": "int16_t", "bool": "bool", "string": "std::string"}
NONE_VALUES = {"int": " = 0", "float": " = 0", "short": " = 0", "bool": " = false", "string": ""}
COLUMN = re.compile(
    r"    (\w+)\s+(int|float|short|bool|string)(?: -> (\w+)| : ([\w./-]+))?(!)?(?:\s+(\w+)(\[\])?)?$"
)
CASE = re.compile(r"    for (\w+) (\w+)$")
CASE_COLUMN = re.compile(r"        (\w+)\s+(?:-> (\w+)\s+|: ([\w./-]+)\s+)?(.+)$")
TABLE = re.compile(r"table (\w+)(?: in (\w+))?(?: for every (\w+))?( unused)?$")


class Column:
    def __init__(self, name, cell_type, refers_to, meaning, is_needed, member, is_array):
        self.name, self.type, self.refers_to = name, cell_type, refers_to or ""
        self.meaning, self.is_needed, self.remark = meaning or "", bool(is_needed), ""
        self.member = member or name
        self.is_array = is_array
        self.slot = 0


class Table:
    def __init__(self, name, file, adds_to, is_used):
        self.name, self.file, self.adds_to, self.is_used = name, file or name, adds_to, is_used
        self.columns = []
        self.cases = {}  # by column and member of its enumeration: what other columns are then

    def add(self, column):
        column.slot = sum(c.member == column.member for c in self.columns)
        self.columns.append(column)

    def arrays(self):
        """The first column of each array."""
        return [c for c in self.columns if c.is_array and c.slot == 0]

    def fields(self):
        return [c for c in self.columns if not c.is_array]

    def length(self, array):
        return sum(c.member == array.member for c in self.columns)

    def numbered(self):
        """Columns with their position in the file."""
        return [(i + (i > 0), c) for i, c in enumerate(self.columns)]


def read_schema(paths):
    tables = {}
    for path in paths:
        table = case = None
        for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
            line = line.rstrip()
            if not line or line.startswith("#"):
                continue
            if found := TABLE.match(line):
                table = Table(found[1], found[2], found[3], not found[4])
                if table.name in tables:
                    sys.exit(f"{path}:{number}: table {table.name} stands twice")
                tables[table.name], case = table, None
            elif table and (found := CASE.match(line)):
                case = table.cases.setdefault(found.groups(), {})
            elif table and table.columns and line.startswith("        "):
                if case is None:
                    table.columns[-1].remark = line.strip()
                elif found := CASE_COLUMN.match(line):
                    case[found[1]] = Column(found[1], "", found[2], found[3], False, None, False)
                    case[found[1]].remark = found[4]
                else:
                    sys.exit(f"{path}:{number}: what is the column then?")
            elif table and (found := COLUMN.match(line)):
                column = Column(*found.groups())
                if any(c.name.upper() == column.name.upper() for c in table.columns):
                    sys.exit(f"{path}:{number}: column {column.name} stands twice")
                table.add(column)
            else:
                sys.exit(f"{path}:{number}: neither a table nor a column of one")
    for table in tables.values():
        for column in itertools.chain(table.columns, *(case.values() for case in table.cases.values())):
            if column.refers_to and column.refers_to not in tables:
                sys.exit(f"{table.name}.{column.name} refers to an unknown table {column.refers_to}")
    return [tables[name] for name in sorted(tables)]


def snake_case(name):
    return re.sub(r"(?<=[a-z0-9])(?=[A-Z])|(?<=[A-Z])(?=[A-Z][a-z])", "_", name).lower()


def header_name(table):
    return f"tab_{snake_case(table.name)}.h"


def row_class(table):
    ids = [f"ID_{c.name.upper()} = {i}" for i, c in table.numbered()]
    lines = [
        "#pragma once",
        "",
        '#include "config/tables/table_row.h"',
        "",
        "namespace client {",
        "",
        f"struct Tab_{table.name} {{",
        "    enum _ID : int32_t {",
        "        INVLAID_INDEX = -1,",
        *(f"        {i}," for i in ids),
        f"        MAX_RECORD = {len(table.columns) + 1}",
        "    };",
        f'    static constexpr std::string_view TAB_FILE_DATA = "Tables/{table.file}.txt";',
        "    static constexpr std::string_view GetInstanceFile() { return TAB_FILE_DATA; }",
        "",
    ]
    for c in table.fields():
        lines.append(f"    {CPP_TYPES[c.type]} {c.member}{NONE_VALUES[c.type]};")
    for c in table.arrays():
        cpp_type, member = CPP_TYPES[c.type], "m_" + c.member
        result = "const std::string&" if c.type == "string" else cpp_type
        lines += [
            "",
            f"    {cpp_type} {member}[{table.length(c)}]{'' if c.type == 'string' else ' = {}'};",
            f"    int32_t Get{c.member}Count() const {{ return {table.length(c)}; }}",
            f"    {result} Get{c.member}byIndex(int32_t idx) const {{ return SlotOf({member}, idx); }}",
        ]
    return lines + ["};", "", "} // namespace client"]


def table_list(tables):
    names = " \\\n".join(f"    X({t.name})" for t in tables if t.is_used)
    return [
        "#pragma once",
        "",
        "// X(name) for every table, in the order in which they are loaded.",
        "#define CLIENT_TABLES(X) \\",
        names,
        "",
        "namespace client {",
        "#define CLIENT_ROW_CLASS(Name) struct Tab_##Name;",
        "CLIENT_TABLES(CLIENT_ROW_CLASS)",
        "#undef CLIENT_ROW_CLASS",
        "} // namespace client",
    ]


def column_lists(tables):
    tables = [t for t in tables if t.is_used]
    lines = ['#include "config/tables/table_manager.h"', ""]
    lines += [f'#include "config/tables/{header_name(t)}"' for t in tables]
    lines += ["", "namespace client {", "", "namespace {", ""]
    for t in tables:
        row = f"Tab_{t.name}"
        columns = []
        for c in t.columns:
            member = f"m_{c.member}[{c.slot}]" if c.is_array else c.member
            columns.append(f'    {{"{c.name}", CellType::{c.type.upper()}, offsetof({row}, {member}), "{c.refers_to}"}},')
        columns.insert(1, '    {"Remark", CellType::NONE, 0, ""},')
        lines += [f"constexpr TableColumn COLUMNS_{t.name}[] = {{", *columns, "};"]
        lines += [f"constexpr Field FIELDS_{t.name}[] = {{"]
        lines += [f"    CLIENT_FIELD({row}, {c.member})," for c in t.fields()]
        lines += ["};"]
        arrays = [
            f'    {{"{c.member}", FieldTypeOf<{CPP_TYPES[c.type]}>(), offsetof({row}, m_{c.member}), '
            f"sizeof({CPP_TYPES[c.type]}), {t.length(c)}}},"
            for c in t.arrays()
        ]
        if arrays:
            lines += [f"constexpr TableArray ARRAYS_{t.name}[] = {{", *arrays, "};"]
        span = f"ARRAYS_{t.name}" if arrays else "{}"
        lines += [
            f'constexpr TableInfo INFO_{t.name} = {{"{t.name}", {row}::TAB_FILE_DATA, COLUMNS_{t.name}, FIELDS_{t.name}, '
            f"{span}, sizeof({row}), &Construct<{row}>, &Destroy<{row}>}};",
            "",
        ]
    construct = [
        "template <typename Row>",
        "void Construct(void* row) {",
        "    new (row) Row();",
        "}",
        "template <typename Row>",
        "void Destroy(void* row) {",
        "    static_cast<Row*>(row)->~Row();",
        "}",
        "",
    ]
    at = lines.index("namespace {") + 2
    lines[at:at] = construct
    lines += ["} // namespace", "", "constinit Table TableManager::s_Tables[TABLE_COUNT] = {"]
    lines += [f"    Table(INFO_{t.name})," for t in tables]
    return lines + ["};", "", "} // namespace client"]


def write(path, lines):
    """Leaves a file alone that would not change, so that nothing is built for it."""
    text = "\n".join(lines) + "\n"
    if not path.exists() or path.read_text(encoding="utf-8") != text:
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(text, encoding="utf-8")


def write_code(folder, tables):
    for table in tables:
        write(folder / "config/tables" / header_name(table), row_class(table))
    write(folder / "config/tables/table_list.h", table_list(tables))
    write(folder / "config/tables/table_columns.cpp", column_lists(tables))


def carry_rows(path, names):
    """The file's rows with each cell under its old heading's new place."""
    lines = path.read_text(encoding="utf-8").removesuffix("\n").split("\n")
    old_names = lines[0].split("\t")
    if old_names == names:
        return lines[3:]
    rows = []
    for number, line in enumerate(lines[3:], 4):
        if line.startswith("#") or not line.strip("\r"):
            rows.append(line)
            continue
        line_cells = line.rstrip("\r").split("\t")
        cells = dict(zip(old_names, line_cells))
        lost = [name for name in cells if cells[name] and name not in names] + line_cells[len(old_names):]
        if lost:
            sys.exit(f"{path}:{number}: no column for the cell of {lost[0]}; rename its heading, or empty it")
        rows.append("\t".join(cells.get(name, "") for name in names))
    return rows


def write_headings(folder, tables):
    files = {}
    for table in tables:
        if not table.is_used:
            continue
        names = [c.name for c in table.columns]
        types = [c.type for c in table.columns]
        notes = ["-> " + c.refers_to if c.refers_to else "" for c in table.columns]
        headings = [names[:1] + ["Remark"] + names[1:], types[:1] + ["string"] + types[1:], notes[:1] + [""] + notes[1:]]
        path = folder / f"{table.file}.txt"
        rows = carry_rows(path, headings[0]) if path.exists() else []
        files[path] = ["\t".join(line) for line in headings] + rows
    for path, lines in files.items():
        write(path, lines)


if __name__ == "__main__":
    if len(sys.argv) < 4 or sys.argv[1] not in ("--code", "--headings"):
        sys.exit(__doc__)
    schema = read_schema([pathlib.Path(path) for path in sys.argv[3:]])
    (write_code if sys.argv[1] == "--code" else write_headings)(pathlib.Path(sys.argv[2]), schema)
