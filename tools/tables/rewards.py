#!/usr/bin/env python3
"""Writes the tables that say what the player gets and what is asked of him.

docs/rewards.md explains the curves; the files rewards_*.py hold them.
Run it after a change and commit the tables with it."""
import rewards_loot
from rewards_cells import write

TABLES = {
    "chestData": rewards_loot.chests,
    "itemLibrary": rewards_loot.libraries,
    "GiftData": rewards_loot.gifts,
    "AirdropData": rewards_loot.airdrops,
}

if __name__ == "__main__":
    for name, rows in TABLES.items():
        print(f"{name}: {write(name, rows())} rows")
