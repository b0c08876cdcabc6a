#!/usr/bin/env python3
"""Plays the written tables: fights stages with simple people and sends a player through the days.

    combat_study.py fight 1001      one stage, thirty times, with the heroes a player has there
    combat_study.py days 12         half an hour a day from the first start on
    combat_study.py check           fails when five such players are stuck or bored in their first two weeks

The fight is the game's, drawn
with few strokes: zombies come in waves, walk, run and bite at the table's
speeds; heroes shoot the nearest; bullets, blasts and cones hit as many as stand
there. Skills of heroes are left out."""
import math
import random
import sys
from collections import Counter, namedtuple

from cells import read
from combat_heroes import HEROES, combat_power
from combat_income import gold_of_stage, items
from combat_stages import GROUND, HARM

ROLES = {(row["Type"], row["Rank"], row["Level"]): row for row in read("role")}
STAGES = {row["ID"]: row for row in read("stageData")}
MONSTERS = {row["ID"]: row for row in read("monster")}
CHAPTERS = read("ChapterData")
STEP = .1
BREAKS_DOORS = (4, 6, 13, 14)


class Fighter:
    def __init__(self, type, row, harm):
        self.type, self.row, self.level = type, row, 1
        self.life = self.full = row["HP"]
        self.attack, self.rate, self.harm, self.wait = row["Attack"], row["Attack_Rate"], harm, random.random()

    def merge(self):
        self.level += 1
        self.full, self.life = self.full * 1.5, self.life + self.full * .5
        self.attack, self.rate = self.attack * 1.8, self.rate / 1.25


class Dead:
    def __init__(self, row, multiple, squad):
        angle, distance = random.uniform(0, 2 * math.pi), random.uniform(13, 30) if random.random() < .1 else random.uniform(31, 50)
        self.x, self.y = squad[0] + distance * math.cos(angle), squad[1] + distance * math.sin(angle)
        self.row, self.life, self.attack = row, row["HP"] * multiple, row["Attack"] * multiple
        self.door = 5 if row["Key"] == 1024 else 0
        self.wait, self.asleep = 0, 2.7 if row["Type"] == 1 else 0


def hit(fighter, target, dead):
    """Everybody the attack reaches."""
    row, near = fighter.row, lambda radius: [d for d in dead if (d.x - target.x) ** 2 + (d.y - target.y) ** 2 < radius ** 2]
    kind = fighter.type
    if kind in (4, 6, 10):
        return near(row["Boom"])
    if kind in (2, 13):
        return near(row["Boom"])[:max(2, row["Shot"])]
    if kind == 5:
        return [target] + near(3.5)[:3]
    if kind in (3, 9, 14):
        return [target] + [d for d in near(4) if d is not target][:1]
    return [target]


def fight(stage, squad, harm=1, careful=True):
    """(won, seconds, heroes at the end, least life left in percent)"""
    waves = [list(counts) for counts in items(stage["Time"], 4)]
    ids = [[[int(id) for id in item.split("|")] for item in stage[column].split(";")] for column in ("Monster_Type", "Elite_Type", "BOSS_Type")]
    heroes = [Fighter(type, row, harm) for type, row in squad]
    strength = stage["HP_Multiple"] / GROUND.get(stage["Play_Scene"], 1)  # this ground is open on all sides
    line_up, at, time, wave, spawn, dead, found, low = list(squad), [0., 0.], 0, 0, stage["Create_Time"], [], [], 1
    while time < 900:
        time += STEP
        if wave < len(waves) and time >= spawn:
            spawn += stage["Create_Time"]
            for type in range(3):
                if waves[wave][type]:
                    waves[wave][type] -= 1
                    dead.append(Dead(MONSTERS[random.choice([id for id in ids[type][wave] if id])], strength, at))
            if waves[wave][3]:
                waves[wave][3] -= 1
                found.append(time + random.uniform(5, 12))
            if not sum(waves[wave][:3]):
                wave, spawn = wave + 1, spawn + 10
        while found and found[0] < time:
            found.pop(0)
            type, row = random.choice(line_up)
            same = next((h for h in heroes if h.type == type and h.level == 1), None)
            same.merge() if same else heroes.append(Fighter(type, row, harm))
        close = [d for d in dead if not d.asleep and (d.x - at[0]) ** 2 + (d.y - at[1]) ** 2 < 36]
        if careful and close and math.hypot(*at) < 40:
            away = [at[0] - sum(d.x for d in close) / len(close), at[1] - sum(d.y for d in close) / len(close)]
            length = math.hypot(*away) or 1
            at = [at[0] + away[0] / length * 6 * STEP, at[1] + away[1] / length * 6 * STEP]
        elif careful:
            at = [at[0] * .98, at[1] * .98]
        for d in dead:
            if d.asleep:
                d.asleep = max(0, d.asleep - STEP)
                continue
            dx, dy = at[0] - d.x, at[1] - d.y
            distance = math.hypot(dx, dy)
            d.wait -= STEP
            reach = d.row["Attack_Range"] + 1.2
            if distance <= reach:
                if d.wait <= 0:
                    d.wait = max(d.row["Attack_Rate"], 1)
                    prey = random.choice(heroes)
                    prey.life -= d.attack * prey.harm
                    low = min(low, prey.life / prey.full)
            elif d.wait <= d.row["Attack_Rate"] - .8:
                speed = d.row["Run_Speed"] if distance < d.row["Run_Range"] or wave >= len(waves) and len(dead) <= 50 else d.row["Speed"]
                if d.row["Key"] == 1029:
                    speed *= 3
                d.x, d.y = d.x + dx / distance * min(speed * STEP, distance), d.y + dy / distance * min(speed * STEP, distance)
        heroes = [h for h in heroes if h.life >= 0]
        if not heroes:
            return False, time, 0, 0
        awake = [d for d in dead if not d.asleep]
        for h in heroes:
            h.wait -= STEP
            if h.type in (2, 13) and time % 5 < STEP:
                for friend in heroes:
                    friend.life = min(friend.full, friend.life + friend.full * h.row["Recovery_Pro"] / (100 if h.type == 2 else 1000))
            while h.wait <= 0 and awake:
                target = min(awake, key=lambda d: (d.x - at[0]) ** 2 + (d.y - at[1]) ** 2)
                if (target.x - at[0]) ** 2 + (target.y - at[1]) ** 2 > h.row["Attack_Distance"] ** 2:
                    h.wait = .2
                    break
                h.wait += h.rate
                for d in hit(h, target, awake):
                    if d.door > 0:
                        d.door -= 1 if h.type in BREAKS_DOORS else .005
                    else:
                        d.life -= h.attack
                awake = [d for d in awake if d.life > 0]
        dead = [d for d in dead if d.life > 0]
        if wave >= len(waves) and not dead:
            return True, time, len(heroes), low
    return False, time, len(heroes), low


class Player:
    """Owns what the tables gave him; buys the cheapest step for the heroes he fields."""

    def __init__(self):
        self.gold, self.guides, self.medals, self.exp, self.level = 1000, 0, 0, 0, 1
        self.heroes, self.pieces, self.gear = {1: (0, 1)}, Counter(), Counter()
        self.passed = set()

    def row(self, type):
        row = dict(ROLES[(type, *self.heroes[type])])
        for slot, column in ((1, "Attack"), (101, "HP"), (201, "HP" if HEROES[type].skill_adds == 1 else "Attack")):
            if level := self.gear[1000 * type + slot]:
                row[column] = int(row[column] * (1.2 if slot == 201 else 1.5) * 1.4 ** (level - 1))
        return row

    def power(self, type):
        return combat_power(type, self.row(type))

    def squad(self, stage):
        best = sorted(self.heroes, key=self.power, reverse=True)
        if any(int(id) % 100 == 24 for wave in stage["Monster_Type"].split(";") for id in wave.split("|")):
            best.sort(key=lambda type: type != next((t for t in best if t in BREAKS_DOORS), 0))  # the squad screen shows the door
        best = best[:stage["Choice_Number"] or None]
        return [(type, self.row(type)) for type in best]

    def learn(self, exp):
        self.exp += exp
        while self.exp >= (need := 100 + 20 * self.level + self.level ** 2 // 2):
            self.exp, self.gold, self.level = self.exp - need, self.gold + 200 + 50 * self.level, self.level + 1
            self.guides += self.level % 4 == 0
            for type, hero in HEROES.items():
                if hero.unlock == self.level:
                    self.heroes.setdefault(type, (0, 1))
            if self.level % 4 == 3:
                self.card_chest(8)
            if self.level % 10 == 0:
                self.equip()

    def card_chest(self, fragments, people=1):
        for type in random.choices([1, 2, 4, 5, 6, 7, 8, 9, 12], [14, 12, 9, 12, 10, 9, 8, 8, 10], k=people):
            self.pieces[type] += fragments // people

    def trade(self):
        """Once a day in the medal shop: fragments for whoever lacks them most, now and then a guide."""
        if self.medals >= 200 and random.random() < .3:
            self.medals, self.guides = self.medals - 200, self.guides + 1
        lack = {type: ROLES[(type, *self.heroes[type])]["PieceNumber"] - self.pieces[type] for type in list(self.heroes)[:5]}
        for type in sorted(lack, key=lack.get, reverse=True)[:2]:
            fragments = min(self.medals // 30, random.choice((0, 5, 10, 15)))
            self.medals, self.pieces[type] = self.medals - 30 * fragments, self.pieces[type] + fragments

    def equip(self):
        type = random.choice(list(self.heroes))
        self.gear[1000 * type + random.choice((1, 1, 101, 101, 201))] += 1

    def shop(self):
        """Buys level-ups as long as he can, the cheapest first, for the first five heroes he met."""
        steps = 0
        while True:
            offers = []
            for type in list(self.heroes)[:5]:
                row = ROLES[(type, *self.heroes[type])]
                if row["LevelState"] < 3 and row["GoldNumber"] <= self.gold and row["PieceNumber"] <= self.pieces[type] \
                        and row["TacticalGuide"] <= self.guides:
                    offers.append((row["GoldNumber"], type, row))
            if not offers:
                return steps
            gold, type, row = min(offers, key=lambda offer: offer[0])
            self.gold, self.guides = self.gold - gold, self.guides - row["TacticalGuide"]
            self.pieces[type] -= row["PieceNumber"]
            self.heroes[type] = (row["Rank"], row["Level"] + 1) if row["LevelState"] == 1 else (row["Rank"] + 1, 1)
            steps += 1


def loot(player, stage):
    """What an average win brings, rolled by the drop rows."""
    waves = items(stage["Time"], 4)
    finds = {row["ID"]: items(row["Items"], 3) for row in read("itemLibrary")} if not hasattr(loot, "finds") else loot.finds
    loot.finds = finds
    for counts, *who in zip(waves, *(stage[c].split(";") for c in ("Monster_Type", "Elite_Type", "BOSS_Type"))):
        for count, ids in zip(counts, who):
            for _ in range(count):
                row = MONSTERS[int(random.choice(ids.split("|")))]
                for _ in range(11 if row["Key"] == 1031 else 1):
                    if random.random() <= row["Drop_Pro"] / 100:
                        for library, chance in items(row["Reward"], 2):
                            if random.random() <= chance / 1000:
                                kind, number, _ = random.choices(finds[library], [w for *_, w in finds[library]])[0]
                                if kind == 1:
                                    player.gold += number
                                elif kind == 5:
                                    player.medals += number
                                elif kind == 4 and number < 2000:
                                    player.gold += 1000 if number == 1001 else 2700
                                elif 3000 < number < 4000:
                                    player.card_chest({3001: 8, 3011: 15, 3021: 25}.get(number, 50))
                                elif number > 4000:
                                    player.equip()


def stage_order():
    return [int(id) for row in CHAPTERS for id in row["Stage_List"].split("|") if STAGES[int(id)]["Play_Type"] < 3]


def claim_chapter(player, id):
    """Experience for a third, two thirds and all of a board."""
    row = next(row for row in CHAPTERS if str(id) in row["Stage_List"].split("|"))
    ids = [int(id) for id in row["Stage_List"].split("|")]
    done = sum(id in player.passed for id in ids)
    for n, (_, exp) in enumerate(items(row["Reward"], 2), 1):
        if done - 1 < len(ids) * n / 3 <= done:
            player.learn(exp)


Day = namedtuple("Day", "number ahead won lost other steps strength minutes player")


def days(number):
    """The player fights on the newest street. When it beats him twice he spends the rest of
    the day in survival and the epic challenge, which pay like one and a half streets."""
    player, order = Player(), stage_order()
    for day in range(1, number + 1):
        player.learn(220 + 20 * day)                             # daily tasks
        player.gold += 3000 + (10000 if day == 1 else 0) + 150 * day
        player.card_chest(8), player.card_chest(15 if day < 25 else 25 if day < 60 else 50, 2), player.equip()
        if day > 3:
            player.trade()
            player.equip()                                       # for diamonds
        player.guides += 5 if day == 7 else 0
        clock, won, lost, other, steps, battles = 0, 0, 0, 0, player.shop(), []
        while clock < 1800:
            ahead = next((id for id in order if id not in player.passed), None)
            if not ahead:
                return
            stage = STAGES[ahead]
            if lost >= 2:
                other, clock = other + 1, clock + 240
                loot(player, STAGES[order[order.index(ahead) - 1]])
                player.gold += gold_of_stage(stage) * .5
            else:
                victory, seconds = True, 150
                if stage["Play_Type"] == 1:
                    victory, seconds, *_ = fight(stage, player.squad(stage), HARM.get(ahead, 1))
                battles.append(seconds)
                clock += seconds + 25
                if victory:
                    won += 1
                    player.passed.add(ahead)
                    loot(player, stage)
                    claim_chapter(player, ahead)
                    if ahead == 1001:
                        player.heroes[5] = (0, 1)
                else:
                    lost += 1
                    player.gold += int(gold_of_stage(stage) * .6)  # a defeat keeps the gold
            steps += player.shop()
        ahead = next((id for id in order if id not in player.passed), order[-1])
        strength = sum(combat_power(type, row) for type, row in player.squad(STAGES[ahead])) / STAGES[ahead]["Difficulty_Number"]
        yield Day(day, ahead, won, lost, other, steps, strength, sum(battles) / len(battles) / 60, player)


def tell(number):
    print("day  next street  won lost other  steps  gold  level  strength  minutes a battle  heroes rank.level")
    for day in days(number):
        print(f"{day.number:3} {day.ahead:10} {day.won:6} {day.lost:4} {day.other:5} {day.steps:6} {day.player.gold:6.0f} "
              f"{day.player.level:5} {day.strength:9.2f} {day.minutes:12.1f}       "
              + " ".join(f"{type}:{rank}.{level}" for type, (rank, level) in day.player.heroes.items()))


def complaints(players=5):
    """Who plays half an hour a day is neither stuck nor bored in the first two weeks."""
    for seed in range(players):
        random.seed(seed)
        weeks = list(days(14))
        for first, second, third in zip(weeks, weeks[1:], weeks[2:]):
            if first.won + second.won + third.won == 0:
                yield f"player {seed} is stuck before {third.ahead} on day {third.number}"
            if (steps := first.steps + second.steps + third.steps) < 10:
                yield f"player {seed} can pay for {steps} upgrades in three days until day {third.number}"
        if weeks[0].lost > weeks[0].won / 3:
            yield f"player {seed} is beaten {weeks[0].lost} times on the first evening"
        if not any(day.lost for day in weeks[:4]):
            yield f"player {seed} is bored: nothing beats him in four days"


def usual_squad(stage):
    """The heroes, without equipment, of a player who comes to this stage as planned."""
    want, squad = stage["Difficulty_Number"] * .85, []
    for type in (1, 5, 2, 6, 12)[:stage["Choice_Number"] or (1 if stage["ID"] == 1001 else 2)]:
        squad.append(type)
    rows = {type: [row for row in read("role") if row["Type"] == type] for type in squad}
    level = next((n for n in range(140) if sum(combat_power(t, rows[t][min(n, len(rows[t]) - 1)]) for t in squad) >= want), 139)
    level = 0 if stage["ID"] == 1001 else level
    return [(t, rows[t][min(level, len(rows[t]) - 1)]) for t in squad], level + 1


if __name__ == "__main__":
    random.seed(7)
    what, value = (sys.argv + ["days", "10"][len(sys.argv) - 1:])[1:3]
    if what == "days":
        tell(int(value))
    elif what == "check":
        sys.exit("\n".join(complaints()) or None)
    else:
        stage = STAGES[int(value)]
        squad, level = usual_squad(stage)
        for careful in (False, True):
            results = [fight(stage, squad, HARM.get(stage["ID"], 1), careful) for _ in range(30)]
            wins = sum(won for won, *_ in results)
            print(f"{stage['ID']} {'moves' if careful else 'stands still'}: level {level}, won {wins}/30, "
                  f"{sum(t for _, t, *_ in results) / 30:.0f} s, {sum(r[2] for r in results) / 30:.1f} heroes left, least life {sum(r[3] for r in results) / 30:.0%}")
