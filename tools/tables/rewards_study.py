#!/usr/bin/env python3
"""Plays with the written tables: what a day's tasks, gifts and digs bring.

The figures in docs/rewards.md come from here."""
import random
from collections import Counter

from rewards_cells import read
from rewards_loot import CHEST, DIAMOND, GOLD, MEDAL, SHOVEL

DAYS = 4000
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
        drawn = list(library_draws(kind, DAYS))
        found = Counter(library for library, _ in drawn)
        shares = ", ".join(f"{id} {count / DAYS:.0%}" for id, count in sorted(found.items()))
        print(f"{name}: worth {sum(worth(*item) for _, item in drawn) / DAYS:.0f} diamonds ({shares})")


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
