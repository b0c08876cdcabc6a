#!/usr/bin/env python3
"""Writes the tables of heroes, the dead, stages and player levels.

docs/balance.md explains the curves; the files combat_*.py hold them.
Run it after a change and commit the tables with it."""
import combat_monsters
from rewards_cells import write

TABLES = {
    "monster": combat_monsters.monsters,
    "monster_skill": combat_monsters.boss_skills,
}

if __name__ == "__main__":
    for name, rows in TABLES.items():
        print(f"{name}: {write(name, rows())} rows")
