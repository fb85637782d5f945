#!/usr/bin/env python3
"""Finds types of one name that two files define in the same namespace.

The linker takes the functions of either for both, so that one writes beyond the other's members. Types of one source
file lie in a namespace without a name and may share theirs.
"""
import re
import subprocess
import sys

OPENS = re.compile(r'namespace ([\w:]*) ?\{$')
CLOSES = re.compile(r'\} // namespace')
TYPE = re.compile(r'(?:CLIENT_ENUM\((\w+)|(?:struct|class|enum class) (\w+)(?!\w|::)(?: final)?(?: ?: ?[^;{]*)?(?: \{|$))')


def types_of(path):
    spaces = []
    for number, line in enumerate(open(path, encoding='utf-8'), 1):
        line = line.rstrip('\n')
        if found := OPENS.match(line):
            spaces.append(found[1])
        elif CLOSES.match(line):
            spaces.pop()
        elif (found := TYPE.match(line)) and '' not in spaces:
            yield '::'.join(spaces + [found[1] or found[2]]), f'{path}:{number}'


def main():
    files = subprocess.check_output(['git', 'ls-files', '-co', '--exclude-standard', 'src/*.h', 'src/*.cpp'],
                                    text=True).split()
    seen, is_good = {}, True
    for path in files:
        for name, place in types_of(path):
            if name in seen:
                print(f'{place}: {name} is defined at {seen[name]}, too', file=sys.stderr)
                is_good = False
            seen[name] = place
    sys.exit(not is_good)


main()
