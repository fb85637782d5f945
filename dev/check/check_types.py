#!/usr/bin/env python3
"""Finds names that would be taken for each other.

Types of one name in the same namespace, defined by two files: the linker takes the functions of either for both, so that
one writes beyond the other's members. And what two files of a folder define privately alike: they may be compiled as
one, which depends on how many files there are, so it would break for whoever adds the next.
"""
import re
import sys
from glob import glob

OPENS = re.compile(r'namespace ([\w:]*) ?\{$')
CLOSES = re.compile(r'\} // namespace')
TYPE = re.compile(r'(?:CLIENT_ENUM\((\w+)|(?:struct|class|enum class) (\w+)(?!\w|::)(?: final)?(?: ?: ?[^;{]*)?(?: \{|$))')
FUNCTION = re.compile(r'[\w:<>*&, ]+?[ *&](\w+)(\([^()]*\))(?: const)? \{')
VARIABLE = re.compile(r'(\w+)(?:\[\w*\])*(?: =|\{)')
PARAMETER = re.compile(r' ?\b\w+(?=[,)])')


def definitions(path):
    """What stands outside of all others: its namespaces, its line's number and its text."""
    spaces = []
    for number, line in enumerate(open(path, encoding='utf-8'), 1):
        line = line.rstrip('\n')
        if found := OPENS.match(line):
            spaces.append(found[1])
        elif CLOSES.match(line):
            spaces.pop()
        elif re.match(r'\w', line):
            yield spaces, number, line


def names_of(path):
    """Each name with where it may stand once: a namespace, or a folder of a layer."""
    folder = '/'.join(path.split('/')[:-1][:3])
    for spaces, number, line in definitions(path):
        is_private = '' in spaces or (line.startswith('static ') and path.endswith('.cpp'))
        if not is_private:
            if found := TYPE.match(line):
                yield '::'.join(spaces + [found[1] or found[2]]), number
        elif found := FUNCTION.match(line):
            yield f'{found[1]}{PARAMETER.sub("", found[2])} in {folder}', number
        elif re.match(r'(?:static )?const(?:expr|init)? ', line):
            yield from ((f'{name} in {folder}', number) for name in VARIABLE.findall(line))


def main():
    files = sorted(glob('src/**/*.h', recursive=True) + glob('src/**/*.cpp', recursive=True))
    seen, is_good = {}, True
    for path in files:
        for name, number in names_of(path):
            if name in seen and not seen[name].startswith(f'{path}:'):
                print(f'{path}:{number}: {name} is defined at {seen[name]}, too', file=sys.stderr)
                is_good = False
            seen[name] = f'{path}:{number}'
    sys.exit(not is_good)


main()
