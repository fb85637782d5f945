#!/usr/bin/env python3
"""Finds clips that leave something as another clip put it: check_clips.py PROJECT

A bone that no clip moves stays where it was. So whatever goes on until the next clip comes (one that goes round, or stays
at its end) must set all that any clip of the same model sets: else who is stunned in a roll stands on his head.
"""
import pathlib
import re
import sys

CLIPS = re.compile(r"^\s*m_Clips = (.+)$", re.MULTILINE)
TURN = {"euler": "rotation"}  # two ways to write one thing


def read_clip(path):
    """Whether another clip must follow, and what it moves."""
    text = path.read_text(encoding="utf-8")
    node, moved = "", set()
    for line in text.splitlines():
        if line.startswith("node "):
            node = line[5:].strip()
        elif line.startswith(" "):
            member = line.partition("=")[0].strip()
            moved.add(f"{node} {TURN.get(member, member)}".strip())
    return "wrap = ONCE" in text or "wrap =" not in text, moved


def check(data):
    players = set()
    for path in data.rglob("*.template"):
        players.update(CLIPS.findall(path.read_text(encoding="utf-8")))
    for names in sorted(players):
        paths = [data / name.strip() for name in names.split(",") if name.strip().endswith(".anim")]
        clips = {path: read_clip(path) for path in paths}
        everything = set().union(*(moved for _, moved in clips.values()))
        for path, (is_followed, moved) in clips.items():
            if not is_followed and everything - moved:
                yield f"{path.relative_to(data.parent)} doesn't set {', '.join(sorted(everything - moved))}"


if __name__ == "__main__":
    sys.exit("\n".join(sorted(set(check(pathlib.Path(sys.argv[1]) / "data")))) or None)
