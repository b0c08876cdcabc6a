"""The gold that battles bring, read from the written stages and loot, so that prices follow it."""
from functools import cache

from cells import read
from combat_curves import EASY, between
from combat_monsters import CHEST, monsters
from combat_stages import ESCAPE, FIGHT, places, stages

GOLD = 1
BATTLES_A_DAY = 11                                       # half an hour
GIFTS_A_DAY = [(1, 14000), (2, 9000), (3, 6500), (14, 14000), (28, 30000)]  # sign-in, tasks, level track, digs, chests


def items(text, size):
    return [tuple(map(int, part.split("|"))) for part in text.split(";") if part.count("|") == size - 1]


@cache
def gold_of_library():
    worth = {}
    for row in read("itemLibrary"):
        drawn = items(row["Items"], 3)
        worth[row["ID"]] = sum(n * weight for kind, n, weight in drawn if kind == GOLD) / sum(weight for *_, weight in drawn)
    return worth


@cache
def gold_of_monster():
    return {row["ID"]: row["Drop_Pro"] / 100 * sum(gold_of_library()[library] * chance / 1000
                                                  for library, chance in items(row["Reward"], 2)) for row in monsters()}


def gold_of_stage(row):
    """Gold of an average win."""
    of = gold_of_monster()
    if row["Play_Type"] == ESCAPE:
        return sum(number * price for kind, number, price in items(row["RewardList"], 3) if kind == GOLD) \
            + of[int(row["Monster_Type"].split("|")[0])] * 40
    waves = zip(items(row["Time"], 4), *(row[column].split(";") for column in ("Monster_Type", "Elite_Type", "BOSS_Type")))
    total = 0
    for (*counts, _), *who in waves:
        for count, ids in zip(counts, who):
            ids = [int(id) for id in ids.split("|")]
            total += count and count * sum(of[id] * (11 if id % 100 == CHEST else 1) for id in ids) / len(ids)
    return total


@cache
def gold_of_chapter():
    rows = {row["ID"]: row for row in stages()}
    return {chapter: sum(gold) / len(gold) for chapter in range(1, 2 * EASY + 1)
            if (gold := [gold_of_stage(rows[place[0]]) for place in places(chapter) if place[3] in (FIGHT, ESCAPE)])}


def gold_a_day(chapter):
    return BATTLES_A_DAY * gold_of_chapter()[chapter] + between(*zip(*GIFTS_A_DAY), chapter)
