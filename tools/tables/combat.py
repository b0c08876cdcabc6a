#!/usr/bin/env python3
"""Writes the tables of heroes, the dead, stages and player levels.

docs/balance.md explains the curves, and has a table of theirs; the files combat_*.py hold them.
Run it after a change and commit the tables with it; --check tells whether that was done."""
import combat_curves
import combat_heroes
import combat_modes
import combat_monsters
import combat_stages
from cells import write_all

TABLES = {
    "monster": lambda: combat_monsters.monsters() + combat_modes.survivors()[0],
    "monster_skill": lambda: combat_monsters.boss_skills() + combat_modes.survivors()[1],
    "stageData": combat_stages.stages,
    "ChapterData": combat_stages.chapters,
    "CavernStageData": combat_modes.epic,
    "SurviveStageData": combat_modes.survival,
    "role": combat_heroes.roles,
    "role_eq": combat_heroes.equipment,
    "role_skill": combat_heroes.skills,
    "userData": combat_modes.player_levels,
}

if __name__ == "__main__":
    write_all(TABLES, "balance.md", {"Strength": combat_curves.strength_figures})
