#!/usr/bin/env python3
"""Plays with the written tables: what a day's tasks, gifts and digs bring."""
import random
from collections import Counter
from functools import cache

from cells import read
from combat_curves import DAYS, LEVELS, between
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


def day_of_tasks(level, owned, waited):
    """Five tasks from five libraries, drawn again until each is one that the player can do."""
    tasks, libraries, day, draws = by_id("taskData"), read("taskLibrary"), {}, 0
    while len(day) < 5:
        draws += 1
        library = pick([(row, row["Weight"] + row["Add_Weight"] * waited[row["ID"]]) for row in libraries])
        for other in libraries:
            waited[other["ID"]] += 1
        waited[library["ID"]] = 0
        task = tasks[pick(items(library["Tasks"]))]
        if library["ID"] not in day and task["Level"] <= level and task["TaskTarget"] in owned | {0}:
            day[library["ID"]] = task
    return [reward for task in day.values() for reward in items(task["RewardContent"])], draws


@cache
def by_id(table):
    return {row["ID"]: row for row in read(table)}


def study_tasks():
    for chapter in (1, 4, 9, 16):
        waited, owned = Counter(), set(range(1, 2 + chapter))
        paid, draws = zip(*(day_of_tasks(chapter, owned, waited) for _ in range(400)))
        exp = sum(number for day in paid for kind, number in day if kind == 1) / 400
        value = sum(worth(kind - 1, number) for day in paid for kind, number in day if kind > 1) / 400
        print(f"tasks in chapter {chapter}: {exp:.0f} experience and things worth {value:.0f} diamonds a day; {sum(draws) / 400:.0f} draws")


def study_levels():
    """The player's level after each chapter, for half an hour a day: about nine battles, the
    day's tasks, the chapters' own gifts and every achievement on the way."""
    levels, chapters, lines = read("userData"), read("ChapterData"), {}
    for row in read("AchievementData"):
        lines.setdefault((row["Type"], row["Target"]), []).append(row)
    done, claimed, waited = Counter(), Counter(), Counter()
    exp, level, diamonds, day, report = 0, 1, 0, 0, []
    for chapter in range(1, 29):
        heroes, kills = range(1, min(9, 2 + chapter)), 9 * between((1, 5, 14, 28), (50, 120, 190, 250), chapter)
        while day < sum(DAYS[:chapter + 1]):
            day += 1
            exp += sum(number for kind, number in day_of_tasks(chapter, set(heroes), waited)[0] if kind == 1)
            done.update({(1, 0): kills, (2, 0): 9 * min(6, 1 + chapter // 3), (3, 1): 1, (4, 0): 20, (5, 0): 6 * min(5, len(heroes)),
                         (6, 0): 3, (7, 0): 6, (9, 0): 5, (12, 0): 1300, (13, 0): 3, (14, 0): 2, (16, 0): 4, (15, 0): chapter > 1})
            done.update({(11, hero): kills / len(heroes) for hero in heroes})
        done.update({(10, hero): LEVELS[chapter] - LEVELS[chapter - 1] for hero in heroes})
        done[17, 0] = chapter
        exp += sum(number for _, number in items(chapters[chapter - 1]["Reward"]))
        for line, rows in lines.items():
            while claimed[line] < len(rows) and done[line] >= rows[claimed[line]]["Number"]:
                rewards = dict(items(rows[claimed[line]]["RewardContent"]))
                exp, diamonds, claimed[line] = exp + rewards[1], diamonds + rewards.get(3, 0), claimed[line] + 1
        while exp >= levels[level - 1]["Exp"]:
            exp, level = exp - levels[level - 1]["Exp"], level + 1
        report.append(f"{chapter}: {level}")
    print("player level after chapter", ", ".join(report))
    print(f"{diamonds} diamonds from achievements in {day} days")


if __name__ == "__main__":
    random.seed(1)
    study_gifts_and_digs()
    study_tasks()
    study_levels()
