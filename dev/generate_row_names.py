#!/usr/bin/env python3
"""Makes constants of the rows that code and scripts name, from src/config/schema/named.rows.

  generate_row_names.py LIST CODE_FOLDER SCRIPT

A table is a line "TABLE as GROUP", followed by its named rows, one on each line and the smallest key first:

    StrDictionary as TextId
        1004        CONNECT_FAILED
        1005..1009  FIRST_HINT      of five: what follows the name is a remark

That makes TextId::CONNECT_FAILED for code, in "config/rows/text_id.h", and require("Rows").TextId.CONNECT_FAILED for
scripts. dev/check/check_rows.py looks for the rows, and for names that nobody uses.
"""
import collections
import pathlib
import re
import sys

from generate_tables import snake_case, write

TABLE = re.compile(r"(\w+) as (\w+)$")
ROW = re.compile(r"    (\d+)(?:\.\.(\d+))?\s+([A-Z][A-Z0-9_]*)(?:\s+(.+))?$")

NamedRow = collections.namedtuple("NamedRow", "line table group first last name remark")


def read_rows(path):
    rows, table, group = [], None, None
    for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
        line = line.rstrip()
        if not line or line.startswith("#"):
            continue
        if found := TABLE.match(line):
            table, group = found.groups()
            if any(row.table == table or row.group == group for row in rows):
                sys.exit(f"{path}:{number}: {table} or {group} stands twice")
        elif table and (found := ROW.match(line)):
            row = NamedRow(number, table, group, int(found[1]), int(found[2] or found[1]), found[3], found[4])
            for other in rows:
                if other.table == table and other.name == row.name:
                    sys.exit(f"{path}:{number}: {group} has {row.name} in line {other.line}, too")
            if rows and rows[-1].table == table and rows[-1].last >= row.first:
                sys.exit(f"{path}:{number}: row {row.first} belongs above line {rows[-1].line}, or has a name there")
            rows.append(row)
        else:
            sys.exit(f"{path}:{number}: neither a table nor a row and its name")
    return rows


def header(group, rows):
    remarks = {row.name: f" // {row.remark}" if row.remark else "" for row in rows}
    return [
        "#pragma once",
        "",
        "#include <cstdint>",
        "",
        f"namespace client::{group} {{ // rows of the table {rows[0].table}",
        "",
        *(f"inline constexpr int32_t {row.name} = {row.first};{remarks[row.name]}" for row in rows),
        "",
        f"}} // namespace client::{group}",
    ]


def script(groups):
    lines = ["-- Made by the build from src/config/schema/named.rows.", "return {"]
    for group, rows in groups.items():
        lines += [f"    {group} = {{", *(f"        {row.name} = {row.first}," for row in rows), "    },"]
    return lines + ["}"]


if __name__ == "__main__":
    if len(sys.argv) != 4:
        sys.exit(__doc__)
    list_path, folder, script_path = map(pathlib.Path, sys.argv[1:])
    groups = {}
    for row in read_rows(list_path):
        groups.setdefault(row.group, []).append(row)
    for group, rows in groups.items():
        write(folder / f"config/rows/{snake_case(group)}.h", header(group, rows))
    write(script_path, script(groups))
