#!/usr/bin/env python3
"""Reads all tables as the game does and names every row that breaks a rule."""
import sys
from collections import Counter, defaultdict

from combat_stages import SURVIVAL, neighbours
from rewards_cells import FOLDER, read

TABLES = {path.stem: read(path.stem) for path in FOLDER.glob("*.json")}
faults = []


def expect(ok, table, row, what):
    if not ok:
        faults.append(f"{table} {row}: {what}")


def parts(text):
    """"1|2;3" is [[1, 2], [3]]; a part that is no whole number stops the check as it stops the loader."""
    return [[int(part) for part in item.split("|")] for item in text.split(";")] if text else []


def by_id(table):
    return {row["ID"]: row for row in TABLES[table]}


monsters, stages, chests, libraries, equipment = map(by_id, ("monster", "stageData", "chestData", "itemLibrary", "role_eq"))
heroes = {row["Type"] for row in TABLES["role"]}


def check_keys():
    for table, rows in TABLES.items():
        if "ID" not in rows[0]:
            continue
        for id, count in Counter(row["ID"] for row in rows).items():
            expect(count == 1, table, id, "the id stands twice")
        for row in rows:
            expect(row.keys() == rows[0].keys(), table, row["ID"], "has other columns than the first row")


def check_heroes():
    tracks = defaultdict(list)
    for row in TABLES["role"]:
        tracks[row["Type"]].append(row)
    expect(sorted(tracks) == list(range(1, 15)), "role", "", "heroes 1 to 14 are not all there")
    ranks = {1: 4, 2: 4, 5: 4, 3: 3, 6: 3, 7: 3, 8: 3, 12: 3, 13: 3, 4: 2, 9: 2, 11: 2, 10: 1}
    expect(tracks[1][0]["Unlook_Type"] == tracks[1][0]["Unlook_Level"] == 0, "role", 1, "the first hero must be there from the start")
    for type, rows in tracks.items():
        expect(type not in ranks or rows[-1]["Rank"] == ranks[type], "role", type, "saved heroes would be cut to another last rank")
        for row, after in zip(rows, rows[1:] + [None]):
            level, rank = row["Level"], row["Rank"]
            next = after and (after["Rank"], after["Level"])
            expect(next in ((rank, level + 1), (rank + 1, 1), None), "role", row["ID"], "the next step leads nowhere")
            expect(row["LevelState"] == (3 if not next else 1 if next[0] == rank else 2), "role", row["ID"], "wrong kind of step")
            expect((level == row["Max_Level"]) == (row["LevelState"] != 1), "role", row["ID"], "the rank ends elsewhere")
            prices = [row[column] for column in ("GoldNumber", "DiamondNumber", "TacticalGuide")]
            expect(sum(price > 0 for price in prices) == (row["LevelState"] != 3), "role", row["ID"], "the button shows one price")
            expect(row["Boom"] >= 1.5 and row["Attack_Rate"] > 0 and row["Max_Level"] <= 50, "role", row["ID"], "a stat is out of range")
            expect(not after or after["HP"] > row["HP"] and after["Attack"] > row["Attack"], "role", row["ID"], "the next step gains nothing")
            for id in [*parts(row["Common_Eq"])[0], row["Skill_Eq"]]:
                expect(id in equipment and equipment[id]["Role_Type"] == type, "role", row["ID"], f"wears {id}")
    levels = defaultdict(list)
    for row in TABLES["role_skill"]:
        levels[row["Role_Type"]].append(row)
        expect(row["Role_Type"] != 1 or row["Defense"] < 50, "role_skill", row["ID"], "nothing could hurt the gunner")
    gains = ("Attack", "Defense", "Speed", "Rate", "Time", "Range", "CD", "Number")
    for type in heroes:
        expect([row["Level"] for row in levels[type]] == list(range(1, 21)), "role_skill", type, "levels 1 to 20 are not all there")
        for before, row in zip([dict.fromkeys(gains, 0)] + levels[type], levels[type]):
            expect(any(row[gain] > before[gain] for gain in gains), "role_skill", row["ID"], "gains nothing")


def check_monsters():
    skills = by_id("monster_skill")
    for id in (1001, 1022, 1023, 1024, 10001):
        expect(id in monsters, "monster", id, "is asked for by this number")
    for id, row in monsters.items():
        expect(row["HP"] > 0 and row["Attack_Rate"] > 0 and row["Size"] > 0, "monster", id, "a stat is missing")
        expect(row["Type"] == 1 or row["Hit_Range"] >= row["Attack_Range"], "monster", id, "would stop out of its own reach")
        for library, _ in parts(row["Reward"]):
            expect(library in libraries and libraries[library]["Type"] == 6, "monster", id, f"drops from library {library}")
        uses = [use for use in parts(row["Skill_ID"])[0] if use]
        if row["Type"] == 3:
            kinds = [kind for kind in parts(row["Skill_Type"])[0] if kind]
            expect(all(use in skills for use in uses), "monster", id, "has a skill without a row")
            expect(kinds == [skills[use]["Type"] for use in uses if use in skills], "monster", id, "skills and their kinds differ")
            expect(any(skills[use]["HP_Pro"] == 1 for use in uses if use in skills), "monster", id, "starts without a skill")
        elif row["Type"] == 2:
            expect(all(use in monsters for use in uses), "monster", id, "calls someone who does not exist")


def check_waves(table, row, times, columns):
    """Whoever a wave counts must be listed, as the kind he is."""
    for type, (column, ids) in enumerate(zip(("Monster_Type", "Elite_Type", "BOSS_Type"), columns), 1):
        for wave, counts in enumerate(times):
            listed = [id for id in ids[min(wave, len(ids) - 1)] if id]
            expect(listed or not counts[type - 1], table, row["ID"], f"wave {wave + 1} counts on an empty {column}")
        listed = [id for item in ids for id in item if id]
        expect(all(id in monsters and monsters[id]["Type"] == type for id in listed), table, row["ID"], f"{column} lists someone else")
        keys = Counter(monsters[id]["Key"] for id in set(listed) if id in monsters)
        expect(all(count == 1 for count in keys.values()), table, row["ID"], f"{column}: two rows share a model")


def check_stages():
    for id in (1001, 1002, 1003, 1106, 1201, 11311, 11312, 11313, 11314, 11331, 20094):
        expect(id in stages, "stageData", id, "is asked for by this number")
    for id, row in stages.items():
        lists = [parts(row[column]) for column in ("Monster_Type", "Elite_Type", "BOSS_Type")]
        times = parts(row["Time"])
        expect(all(len(time) == 4 for time in times), "stageData", id, "a wave needs four numbers")
        expect(row["HP_Multiple"] > 0 < row["Attack_Multiple"], "stageData", id, "a multiple is 0")
        expect(row["Degrees"] in (0, 90, 180, 270), "stageData", id, "the camera looks askew")
        expect(not row["Next"] or stages[row["Next"]]["Position"] == row["Position"], "stageData", id, "its line jumps to another tile")
        expect(not row["BOSS_Point"] or lists[2][0][0] > 0, "stageData", id, "no boss stands on the board")
        if row["Play_Type"] == 2:
            for points, counts in (("Normal_Point", "Time"), ("Move_Point", "Move_Time"), ("Jump_Point", "Jump_Time"),
                                   ("RewardPoint", "RewardList")):
                expect(len(parts(row[points])[0]) == len(parts(row[counts])), "stageData", id, f"{points} and {counts} differ in number")
            times += parts(row["Move_Time"]) + parts(row["Jump_Time"])
        check_waves("stageData", row, times, lists)
    expect({monsters[id]["Key"] for item in parts(stages[1201]["Monster_Type"]) for id in item} & {1024, 1025, 1028, 1029, 1030, 1031}
           == {1024}, "stageData", 1201, "introduces the door and nobody else")


def check_chapters():
    rows = TABLES["ChapterData"]
    expect([row["ID"] for row in rows] == list(range(1001, 1029)), "ChapterData", "", "chapters are not in order")
    home = {}
    for chapter, row in enumerate(rows, 1):
        ids = parts(row["Stage_List"])[0]
        rewards = parts(row["Reward"])
        expect(row["type"] == (chapter > 14), "ChapterData", row["ID"], "easy chapters are the first fourteen")
        expect(len(rewards) == 3 and all(kind == 1 for kind, _ in rewards), "ChapterData", row["ID"], "pays three times experience")
        expect(row["Pass_Stage"] in ids, "ChapterData", row["ID"], "its last stage is not on its board")
        for id in ids:
            expect(id in stages and id not in home, "ChapterData", row["ID"], f"stage {id} is missing or on two boards")
            home[id] = row["ID"]
        survival = [id for id in ids if stages[id]["Play_Type"] > SURVIVAL]
        expect([stages[id]["Play_Type"] for id in survival] == [SURVIVAL + chapter], "ChapterData", row["ID"], "needs its own survival tile")
        tiles, opens = defaultdict(list), set()
        for id in ids:
            tiles[tuple(parts(stages[id]["Position"])[0])].append(id)
            if not stages[id]["Next"] and id not in survival:
                opens.add(tuple(parts(stages[id]["Position"])[0]))
        for tile, on_it in tiles.items():
            line = all(stages[a]["Next"] == b for a, b in zip(on_it, on_it[1:]))
            expect(line and not stages[on_it[-1]]["Next"], "ChapterData", row["ID"], f"stages {on_it} share a tile but are no line")
        reached, edge = set(), [tuple(parts(stages[ids[0]]["Position"])[0])]
        while edge:
            tile = edge.pop()
            if tile in tiles and tile not in reached:
                reached.add(tile)
                edge += neighbours(*tile) if tile in opens else ()
        expect(reached == set(tiles), "ChapterData", row["ID"], f"nothing leads to {sorted(set(tiles) - reached)}")
    expect(set(stages) == set(home), "stageData", sorted(set(stages) - set(home)), "are on no board")
    second = tuple(parts(stages[1002]["Position"])[0])
    expect(second in neighbours(*parts(stages[1001]["Position"])[0]), "stageData", 1002, "must lie next to 1001")


def check_modes():
    rows = {(row["Difficulty"], row["Level"]): row for row in TABLES["CavernStageData"]}
    expect(all((d, level) in rows for d in range(1, 61) for level in range(1, 6)), "CavernStageData", "", "a level is missing")
    expect((2020, 666) in rows, "CavernStageData", "", "the endless row is missing")
    tower = TABLES["DefenseBaseProp"][0]["InitDifficulty"]
    expect(tower in by_id("CavernStageData"), "DefenseBaseProp", tower, "no crowd attacks the tower")
    for (difficulty, level), row in rows.items():
        first = rows.get((difficulty, 1), row)  # its kinds serve all levels
        check_waves("CavernStageData", row, parts(row["Time"]),
                    [[[id for id, _ in parts(first[column])]] for column in ("Monster_Type", "Elite_Type", "BOSS_Type")])
        expect(row["Hp_Multiple"] > 0 < row["Attack_Multiple"], "CavernStageData", row["ID"], "a multiple is 0")
    ranges = defaultdict(list)
    for row in TABLES["SurviveStageData"]:
        ranges[row["Chapter"]] += range(parts(row["Level"])[0][0], parts(row["Level"])[0][1] + 1)
        check_waves("SurviveStageData", row, [(1, 1, 1)],
                    [[[id for id, _ in parts(row[column])]] for column in ("Monster_Type", "Elite_Type", "BOSS_Type")])
        expect(all(len(group) == 2 for group in parts(row["Time"])), "SurviveStageData", row["ID"], "a group needs two numbers")
    expect(all(ranges[chapter] == list(range(1, 31)) for chapter in range(1, 29)), "SurviveStageData", "", "a chapter needs levels 1 to 30")


def check_player():
    rows = TABLES["userData"]
    expect([row["Level"] for row in rows] == list(range(1, rows[0]["MaxLevel"] + 1)), "userData", "", "a level is missing")
    unlocks = {row["Type"]: row["Unlook_Level"] for row in reversed(TABLES["role"])}
    for row in rows:
        rewards = parts(row["Reward"])
        thresholds = [at for *_, at in rewards]
        expect(row["Exp"] > 0 and thresholds == sorted(set(thresholds)) and thresholds[-1] == 100, "userData", row["ID"],
               "its rewards would block the track")
        for kind, number, _ in rewards:
            known = {4: chests, 5: heroes, 6: equipment}.get(kind)
            expect(1 <= kind <= 7 and (known is None or number in known), "userData", row["ID"], f"pays {number} of kind {kind}")
            expect(kind != 5 or unlocks[number] == row["Level"], "userData", row["ID"], "its hero promises another level")


def check_loot():
    for id, row in chests.items():
        up = row["UP_ID"]
        expect(not up or up in chests and chests[up]["Type"] == row["Type"] and up > id, "chestData", id, "leads up to another kind")
        known = {3: heroes, 4: equipment}.get(row["Type"], ())
        expect(all(content in known and weight > 0 for content, weight in parts(row["Content"])), "chestData", id, "holds what does not exist")
        expect((row["Time"] > 0) == (row["Type"] == 3), "chestData", id, "only card chests take time")
        expect(row["Type"] != 3 or row["PeopleNumber"] <= len(parts(row["Content"])), "chestData", id, "wants more heroes than it holds")
    for id, row in libraries.items():
        for kind, number, _ in parts(row["Items"]):
            allowed = (1, 2, 4) if row["Type"] == 5 else (1, 2, 3, 4, 5)
            expect(kind in allowed and (kind != 4 or number in chests), "itemLibrary", id, f"holds {number} of kind {kind}")
    expect({row["Type"] for row in libraries.values()} == set(range(1, 7)), "itemLibrary", "", "a kind has no library")
    tasks = by_id("taskData")
    for row in TABLES["taskLibrary"]:
        expect(all(task in tasks for task, _ in parts(row["Tasks"])), "taskLibrary", row["ID"], "draws a task without a row")
    for table in ("taskData", "AchievementData"):
        for row in TABLES.get(table, ()):
            for kind, number in parts(row["RewardContent"]):
                known = {5: chests, 6: heroes}.get(kind)
                expect(1 <= kind <= 6 and (known is None or number in known), table, row["ID"], f"pays {number} of kind {kind}")


if __name__ == "__main__":
    for name, check in list(globals().items()):
        if name.startswith("check_") and name != "check_waves":
            check()
    print("\n".join(faults) or f"{len(TABLES)} tables, {sum(map(len, TABLES.values()))} rows: all well")
    sys.exit(bool(faults))
