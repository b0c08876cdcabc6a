#!/usr/bin/env python3
"""Writes the tables that say what the player gets and what is asked of him.

docs/rewards.md explains the curves, and has tables of theirs; the files rewards_*.py hold them.
Run it after a change and commit the tables with it; --check tells whether that was done."""
import rewards_goals
import rewards_loot
import rewards_tower
from cells import write_all

TABLES = {
    "chestData": rewards_loot.chests,
    "itemLibrary": rewards_loot.libraries,
    "GiftData": rewards_loot.gifts,
    "AirdropData": rewards_loot.airdrops,
    "taskData": rewards_goals.tasks,
    "taskLibrary": rewards_goals.task_libraries,
    "AchievementData": rewards_goals.achievements,
    "DefenseBaseProp": rewards_tower.base,
    "DefenseStrengthData": rewards_tower.cards,
    "MilitaryRankData": rewards_tower.ranks,
    "NumberOfDrop": rewards_tower.skill_uses,
}

if __name__ == "__main__":
    write_all(TABLES, "rewards.md", {"Gold": rewards_loot.gold_figures, "Chests": rewards_loot.chest_figures})
