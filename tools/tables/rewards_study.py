#!/usr/bin/env python3
"""Plays with the written tables: what a day's tasks, gifts and digs bring.

The figures in docs/rewards.md come from here."""
import random
from collections import Counter

from combat_curves import DAYS as DAYS_OF, between
from rewards_cells import read
from rewards_goals import STEP_EXP, STEP_LEVEL
from rewards_loot import CHEST, DIAMOND, GOLD, MEDAL, SHOVEL

DRAWS = 4000
# What a thing is worth in diamonds, by the prices of the shop.
WORTH = {GOLD: .009, DIAMOND: 1, SHOVEL: 18, MEDAL: .07}
CHEST_WORTH = {1001: 9, 1002: 25, 2001: 10, 2002: 27, 3001: 25, 3011: 50, 3021: 90, 3031: 170,
               4001: 50, 4002: 60, 4003: 70}


def items(text):
    return [tuple(map(int, item.split("|"))) for item in text.split(";")]


def pick(weighted):
    """The first entry whose weight reaches the rest of the number, as the game draws."""
    rest = random.randrange(max(1, sum(weight for _, weight in weighted)))
    for entry, weight in weighted:
        if weight >= rest:
            return entry
        rest -= weight


def worth(kind, number):
    return CHEST_WORTH[number] if kind == CHEST else WORTH[kind] * number


def library_draws(kind, times):
    """Draws with the weight that libraries gain while they wait."""
    rows = [row for row in read("itemLibrary") if row["Type"] == kind]
    waited = Counter()
    for _ in range(times):
        row = pick([(row, row["Weight"] + row["ADD"] * waited[row["ID"]]) for row in rows])
        for other in rows:
            waited[other["ID"]] += 1
        waited[row["ID"]] = 0
        yield row["ID"], pick([((kind, number), weight) for kind, number, weight in items(row["Items"])])


def study_gifts_and_digs():
    for kind, name in enumerate(["1st gift", "2nd gift", "3rd gift", "4th gift", "a dig"], 1):
        drawn = list(library_draws(kind, DRAWS))
        found = Counter(library for library, _ in drawn)
        shares = ", ".join(f"{id} {count / DRAWS:.0%}" for id, count in sorted(found.items()))
        print(f"{name}: worth {sum(worth(*item) for _, item in drawn) / DRAWS:.0f} diamonds ({shares})")


def study_levels():
    """The player's level at the end of each chapter, for half an hour a day: about eleven battles,
    seven tasks, and the achievements that come with it."""
    levels = read("userData")
    lines = {}
    for row in read("AchievementData"):
        lines.setdefault((row["Type"], row["Target"]), []).append(row)
    chapters = read("ChapterData")
    done, exp, level, diamonds = Counter(), 0, 1, 0
    claimed = Counter()
    report = []
    for chapter in range(1, 29):
        step = max(s for s, first in enumerate(STEP_LEVEL) if first <= chapter)
        kills = 11 * between((1, 5, 14, 28), (60, 120, 190, 250), chapter)
        heroes = min(9, 1 + chapter)
        for _ in range(DAYS_OF[chapter]):
            exp += 7 * 1.3 * sum(STEP_EXP[:step + 1]) / (step + 1)
            done.update({(1, 0): kills, (2, 0): 11 * min(6, 1 + chapter // 3), (4, 0): 25, (5, 0): 9 * min(5, heroes),
                         (6, 0): 4, (7, 0): 9, (9, 0): 7, (12, 0): 1500, (13, 0): 3, (14, 0): 3, (16, 0): 4,
                         (15, 0): .8 * (chapter > 1), (3, 1): 1})
            for hero in range(1, heroes + 1):
                done[10, hero] = chapter * 7
                done[11, hero] += kills / heroes
        done[17, 0] = chapter
        exp += sum(number for _, number in items(chapters[chapter - 1]["Reward"]))
        for line, rows in lines.items():
            for row in rows[claimed[line]:]:
                if done[line] < row["Number"]:
                    break
                claimed[line] += 1
                for kind, number in items(row["RewardContent"]):
                    exp += number if kind == 1 else 0
                    diamonds += number if kind == 3 else 0
        while exp >= levels[level - 1]["Exp"]:
            exp -= levels[level - 1]["Exp"]
            level += 1
        report.append(f"{chapter}: {level}")
    print("player level after chapter", ", ".join(report))
    print(f"diamonds from achievements: {diamonds}")


def study_tasks():
    tasks = {row["ID"]: row for row in read("taskData")}
    libraries = read("taskLibrary")
    for level, owned in ((1, {1, 5}), (4, {1, 2, 5, 6}), (9, {1, 2, 4, 5, 6, 12}), (16, set(range(1, 13))), (28, set(range(1, 15)))):
        waited, draws, exp, value, gold = Counter(), 0, 0, 0, 0
        for _ in range(400):
            day = {}
            while len(day) < 5:
                draws += 1
                library = pick([(row, row["Weight"] + row["Add_Weight"] * waited[row["ID"]]) for row in libraries])
                for other in libraries:
                    waited[other["ID"]] += 1
                waited[library["ID"]] = 0
                task = tasks[pick(items(library["Tasks"]))]
                if library["ID"] in day or task["Level"] > level or task["TaskTarget"] not in owned | {0}:
                    continue
                day[library["ID"]] = task
            for task in day.values():
                for kind, number in items(task["RewardContent"]):
                    exp += number if kind == 1 else 0
                    gold += number if kind == 2 else 0
                    value += worth(kind - 1, number) if kind > 1 else 0
        print(f"tasks at level {level}: {exp / 400:.0f} experience, {gold / 400:.0f} gold, "
              f"in all worth {value / 400:.0f} diamonds a day; {draws / 400:.0f} draws")


if __name__ == "__main__":
    random.seed(1)
    study_gifts_and_digs()
    study_tasks()
    study_levels()
