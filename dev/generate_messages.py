#!/usr/bin/env python3
"""Makes the C++ records, their description and the id maps from the .proto files.

generate_messages.py OUTPUT_FOLDER FILE.proto...

Writes STEM_messages.h and STEM_messages.cpp for each file, and known_types.cpp for all of them. Reads the part of
the language that the schema uses: proto2 messages, nested messages and enumerations, scalar, text, record and
enumeration fields with defaults. Anything else is an error.
"""
import pathlib
import re
import sys

NUMBERS = {"int32": "int32_t", "uint32": "uint32_t", "int64": "int64_t", "uint64": "uint64_t", "bool": "bool",
           "float": "float"}
TEXTS = ("string", "bytes")
ID_HOLDER = "MessageIds"  # holds a channel's id enumeration, and is no message itself


class Type:
    def __init__(self, name, owner, comment, is_enum):
        self.name, self.owner, self.comment, self.is_enum = name, owner, comment, is_enum
        self.full = f"{owner.full}.{name}"
        self.inner, self.fields, self.members = [], [], []
        self.id = 0

    def cpp(self, user=None):
        """Its C++ name as a record of the same channel uses it, or anybody within namespace client."""
        if isinstance(self.owner, Package):
            return self.name if user else f"{self.owner.full}::{self.name}"
        if self.is_enum:
            return self.name if user is self.owner else f"{self.owner.cpp(user)}::{self.name}"
        # A record within a record is declared before it and only named in it: a std::optional of it needs that.
        return f"{self.owner.cpp(user)}_{self.name}"

    def package(self):
        return self.owner if isinstance(self.owner, Package) else self.owner.package()


class Package:
    def __init__(self, stem):
        self.stem, self.full, self.imports, self.types, self.ids = stem, "", [], [], None


class Field:
    def __init__(self, label, kind, name, number, default):
        self.label, self.kind, self.name, self.number, self.default = label, kind, name, int(number), default
        self.type = None


class Parser:
    TOKEN = re.compile(r'\s+|(?P<comment>//[^\n]*)|(?P<token>"[^"]*"|-?[\w.]+|[{}=;\[\]])|(?P<bad>.)')

    def __init__(self, path):
        self.path, self.tokens, self.at = path, [], 0
        text = path.read_text(encoding="utf-8")
        comment = []
        for found in self.TOKEN.finditer(text):
            line = text.count("\n", 0, found.start()) + 1
            if found["bad"]:
                sys.exit(f"{path}:{line}: unexpected {found['bad']!r}")
            if found["comment"]:
                comment.append(found["comment"])
            elif found["token"]:
                self.tokens.append((found["token"], line, comment))
                comment = []
            elif found[0].count("\n") > 1:
                comment = []
        self.tokens.append(("", text.count("\n"), []))  # the end

    def fail(self, text):
        sys.exit(f"{self.path}:{self.tokens[self.at][1]}: {text}")

    def take(self, wanted=None):
        token = self.tokens[self.at][0]
        if not token:
            self.fail("unexpected end")
        if wanted is not None and token != wanted:
            self.fail(f"expected {wanted!r} but found {token!r}")
        self.at += 1
        return token

    def parse(self):
        package = Package(self.path.stem)
        while self.tokens[self.at][0]:
            comment = self.tokens[self.at][2]
            word = self.take()
            if word == "syntax":
                self.take("="), self.take('"proto2"'), self.take(";")
            elif word == "package":
                package.full = self.take()
                self.take(";")
            elif word == "import":
                package.imports.append(pathlib.Path(self.take().strip('"')).stem)
                self.take(";")
            elif word == "message":
                message = self.message(package, comment)
                if message.name == ID_HOLDER:
                    package.ids = message.inner[0]
                else:
                    package.types.append(message)
            else:
                self.fail(f"{word!r} is not supported here")
        return package

    def message(self, owner, comment):
        message = Type(self.take(), owner, comment, False)
        self.take("{")
        while self.tokens[self.at][0] != "}":
            comment = self.tokens[self.at][2]
            word = self.take()
            if word == "message":
                message.inner.append(self.message(message, comment))
            elif word == "enum":
                message.inner.append(self.enumeration(message, comment))
            elif word in ("required", "optional", "repeated"):
                message.fields.append(self.field(word))
            else:
                self.fail(f"{word!r} is not supported in a message")
        self.take("}")
        message.fields.sort(key=lambda field: field.number)
        return message

    def enumeration(self, owner, comment):
        enumeration = Type(self.take(), owner, comment, True)
        self.take("{")
        while self.tokens[self.at][0] != "}":
            name = self.take()
            self.take("=")
            enumeration.members.append((name, int(self.take())))
            self.take(";")
        self.take("}")
        values = sorted(value for _, value in enumeration.members)
        if owner.name != ID_HOLDER and values != list(range(values[0], values[0] + len(values))):
            self.fail(f"{enumeration.full} has a gap between its values")
        enumeration.members.sort(key=lambda member: member[1])
        return enumeration

    def field(self, label):
        kind, name = self.take(), self.take()
        self.take("=")
        number, default = self.take(), None
        if self.tokens[self.at][0] == "[":
            self.take("["), self.take("default"), self.take("=")
            default = self.take()
            self.take("]")
        self.take(";")
        if label == "repeated" and kind in ("bool", "bytes"):
            self.fail(f"a list of {kind} is not supported")
        if label == "optional" and (kind == "float" and default != "0" or kind == "string" and default != '""'):
            self.fail(f"an optional {kind} needs its zero as default")
        return Field(label, kind, name, number, default)


def all_types(types):
    for item in types:
        yield item
        yield from all_types(item.inner)


def resolve(packages):
    """Ties the fields to the types that they name, the way the language looks names up, and the messages to their ids."""
    known = {item.full: item for package in packages for item in all_types(package.types)}
    for item in known.values():
        for field in item.fields:
            if field.kind in NUMBERS or field.kind in TEXTS:
                continue
            scope = item.full
            while field.type is None:
                field.type = known.get(f"{scope}.{field.kind}" if scope else field.kind)
                if field.type is None and not scope:
                    sys.exit(f"{item.full}.{field.name}: there is no type {field.kind}")
                scope = scope.rpartition(".")[0]
            if field.type is item:  # a message could nest without end when it is read
                sys.exit(f"{item.full}.{field.name}: a record can't hold others of its own type")
            if field.type.is_enum and field.label == "repeated":
                sys.exit(f"{item.full}.{field.name}: a list of enumerations is not supported")
    for package in packages:
        for name, value in package.ids.members if package.ids else []:
            if name != "MaxNum":
                known[f"{package.full}.{name}"].id = value
    # The order of the serializer's keys: case never decides.
    return sorted(known.values(), key=lambda item: item.full.lower())


def in_order(types):
    """Sorted so that whatever a record holds comes before it."""
    done, out = set(), []

    def needs(item):
        for field in item.fields:
            if field.type:
                yield field.type
        for inner in item.inner:
            yield from needs(inner)

    def visit(item):
        if item.full in done:
            return
        done.add(item.full)
        for needed in needs(item):
            for other in types:
                if needed is other or needed.full.startswith(other.full + "."):
                    visit(other)
        out.append(item)

    for item in types:
        visit(item)
    return out


def upper(name):
    return re.sub(r"(?<=[a-z0-9])(?=[A-Z])", "_", name).upper()


def field_type(field, owner):
    if field.type:
        base = field.type.cpp(owner if owner.package() is field.type.package() else None)
        if field.label != "repeated" and not field.type.is_enum:
            return f"std::optional<{base}>"
    elif field.kind in NUMBERS:
        base = NUMBERS[field.kind]
    elif field.label == "repeated" or (field.kind == "string" and field.label == "optional"):
        base = "std::string"
    else:
        base = "NullableText"
    return f"std::vector<{base}>" if field.label == "repeated" else base


def initial_value(field, owner):
    if field.label == "repeated":
        return ""
    if field.type and field.type.is_enum:
        return f" = {field.type.cpp(owner)}::{upper(field.default)}" if field.default else "{}"
    return f" = {field.default or {'bool': 'false'}.get(field.kind, '0')}" if field.kind in NUMBERS else ""


def declare(item):
    lines = []
    for inner in in_order(item.inner):
        lines += [] if inner.is_enum else declare(inner) + [""]
    lines += item.comment + [f"struct {item.cpp(item)} final : Message {{"]
    for inner in item.inner:
        if inner.is_enum:
            members = ", ".join(f"{upper(name)} = {value}" for name, value in inner.members)
            lines += ["    " + line for line in inner.comment]
            lines.append(f"    enum class {inner.name} : int32_t {{ {members} }};")
        else:
            lines.append(f"    using {inner.name} = {inner.cpp(item)};")
    lines += [f"    {field_type(field, item)} {field.name}{initial_value(field, item)};" for field in item.fields]
    lines += [f"    static const EnumInfo s_{inner.name};" for inner in item.inner if inner.is_enum]
    return lines + ["    static const MessageInfo s_Info;", "};"]


def header(package):
    lines = ["// Made from " + package.stem + ".proto by dev/generate_messages.py.", "#pragma once", ""]
    lines += [f'#include "protocol/{stem}_messages.h"' for stem in package.imports] or ['#include "protocol/message.h"']
    if package.ids:
        lines.append('#include "protocol/id_type_map.h"')
    lines += ["", f"namespace client::{package.full} {{", ""]
    if package.ids:
        members = "".join(f"    {name} = {value},\n" for name, value in package.ids.members)
        lines += [f"enum class {package.ids.name} : int32_t {{\n{members}}};",
                  f"extern const IdTypeMap {package.ids.name}2Type;", ""]
    for item in in_order(package.types):
        lines += declare(item) + [""]
    return "\n".join(lines + [f"}} // namespace client::{package.full}", ""])


def describe(item, keys, embedded):
    """The definitions of a type's tables, its inner types' first."""
    lines = []
    for inner in item.inner:
        lines += describe(inner, keys, embedded)
    flat = item.full.partition(".")[2].replace(".", "_")
    base = f'{{"{item.full}", {keys[item.full]}, {str(item.is_enum).lower()}}}'
    if item.is_enum:
        members = ", ".join(f'{{"{name}", {value}}}' for name, value in item.members)
        return lines + [f"static constexpr MessageEnumMember {flat}_Members[] = {{{members}}};",
                        f"constinit const EnumInfo {item.owner.cpp()}::s_{item.name} = "
                        f"{{{base}, {flat}_Members, {len(item.members)}}};"]
    table = "nullptr"
    if item.fields:
        table = flat + "_Fields"
        lines.append(f"static constinit const FieldInfo {table}[] = {{")
        for field in item.fields:
            kind, described, default = field.kind.upper(), "nullptr", field.default or "0"
            if field.type and field.type.is_enum:
                kind, described = "ENUM", f"&{field.type.owner.cpp()}::s_{field.type.name}"
                default = dict(field.type.members).get(field.default, 0)
            elif field.type:
                kind, described = "MESSAGE", f"&{field.type.cpp()}::s_Info"
            elif field.kind in TEXTS:
                default = 0
            lines.append(f'    MakeField("{field.name}", {described}, {default}, {field.number}, '
                         f"offsetof({item.cpp()}, {field.name}), FieldKind::{kind}, "
                         f"FieldLabel::{field.label.upper()}),")
        lines.append("};")
    maker = "Embedded" if item.full in embedded else "Alone"
    lines.append(f"constinit const MessageInfo {item.cpp()}::s_Info = {maker}<{item.cpp()}>({base}, {table}, "
                 f"{len(item.fields)}, {item.id});")
    return lines


def source(package, keys, embedded):
    lines = ["// Made from " + package.stem + ".proto by dev/generate_messages.py.",
             f'#include "protocol/{package.stem}_messages.h"', "", '#include "protocol/message_tables.h"', "",
             "namespace client {", ""]
    for item in package.types:
        lines += describe(item, keys, embedded)
    if package.ids:
        by_id = {value: name for name, value in package.ids.members}
        rows = "".join(f"    {f'&{package.full}::{by_id[i]}::s_Info' if i in by_id else 'nullptr'},\n"
                       for i in range(max(by_id)))
        lines += ["", f"static const MessageInfo* const IDS[] = {{\n{rows}}};",
                  f"constinit const IdTypeMap {package.full}::{package.ids.name}2Type{{IDS}};"]
    return "\n".join(lines + ["", "} // namespace client", ""])


def main(folder, *paths):
    packages = [Parser(pathlib.Path(path)).parse() for path in paths]
    types = resolve(packages)
    keys = {item.full: key for key, item in enumerate(types)}
    embedded = {field.type.full for item in types for field in item.fields if field.type}
    folder = pathlib.Path(folder)
    for package in packages:
        (folder / f"{package.stem}_messages.h").write_text(header(package), encoding="utf-8")
        (folder / f"{package.stem}_messages.cpp").write_text(source(package, keys, embedded), encoding="utf-8")
    rows = "".join(f"    &{item.owner.cpp()}::s_{item.name},\n" if item.is_enum else f"    &{item.cpp()}::s_Info,\n"
                   for item in types)
    includes = "".join(f'#include "protocol/{package.stem}_messages.h"\n' for package in packages)
    (folder / "known_types.cpp").write_text(
        f'// Made by dev/generate_messages.py.\n{includes}#include "protocol/message_tables.h"\n\nnamespace client {{\n\n'
        f"static const TypeInfo* const TYPES[] = {{\n{rows}}};\n"
        f"constinit const std::span<const TypeInfo* const> KNOWN_TYPES{{TYPES}};\n\n}} // namespace client\n", encoding="utf-8")


if __name__ == "__main__":
    if len(sys.argv) < 3:
        sys.exit(__doc__)
    main(*sys.argv[1:])
