"""The curves that heroes, the dead and the stages share. docs/balance.md explains them.

Everything hangs on one number: how many times stronger than on the first
street the dead are at the end of each chapter. It is kept as a power of ten."""
from bisect import bisect_left

CHAPTERS = range(1, 29)
EASY = 14                       # chapters 1 to 14; the rest is hell mode

# Strength of the dead at the end of a chapter, in powers of ten.
STRENGTH = [0, .65, 1.25, 1.9, 2.55, 3.25, 3.9, 4.55, 5.15, 5.75, 6.3, 6.9, 7.45, 7.95, 8.4]
STRENGTH += [8.4 + .4 * n for n in range(1, 15)]

# What a player who plays half an hour a day has when a chapter is done.
LEVELS = [1, 9] + [9 + 6 * n for n in range(1, 14)]      # level of his best heroes, counted over the ranks
LEVELS += [87 + round(103 * n / 14) for n in range(1, 15)]
SQUAD = [1, 1.7, 2.6, 3.6, 4.4] + [5] * 24               # heroes that fight together
# Chapter and level of gloves, coat and hat; below 1: not all have found one. Coats are rare: each adds 40 % to a life, and
# nobody can choose for whom.
EQUIPMENT = {1: ((0, 0), (10, 2.2), (28, 12)), 101: ((0, 0), (10, .1), (28, .7)), 201: ((0, 0), (10, 1), (28, 3))}
DAYS = [0, 1, 1.2, 1.7] + [1.5] * 25                     # days a chapter takes
SAVINGS = [0, 1, 1.4, 1.5, 2, 2.7] + [3.6] * 9 + [1.4] * 14  # days of gold that its levels cost; gold_a_day leaves out survival
LAST_LEVEL = LEVELS[-1]


def tier(chapter):
    """Loot grows every second chapter."""
    return (chapter + 1) // 2


def between(xs, ys, x):
    """The broken line through (xs, ys) at x."""
    i = min(max(bisect_left(xs, x), 1), len(xs) - 1)
    return ys[i - 1] + (ys[i] - ys[i - 1]) * (x - xs[i - 1]) / (xs[i] - xs[i - 1])


def strength(chapter, share):
    """How many times stronger than on the first street: share 0 is the chapter's start, 1 its end."""
    low, high = STRENGTH[chapter - 1], STRENGTH[chapter]
    return 10 ** (low + (high - low) * share)


def bite(chapter):
    """How hard the dead hit, beside their strength. It stays from chapter 5 on: a stage's two multiples also count crossed,
    for elites."""
    return between((1, 1.4, 1.95, 2, 2.4, 3, 4.5, 13, 16, 29), (.2, .3, .6, 1.1, 1.8, 1.2, .67, .55, .6, .6), chapter)


def chapter_of(level):
    """The chapter, with its fraction, in which the usual player has heroes of this level."""
    return between(LEVELS, range(29), level)
