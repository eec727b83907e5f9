#!/usr/bin/env python3
"""Gives the levels of a chapter as many moves as the economy wants, and the scores of their stars.

    tools/makers/levels/balance.py Chapter1 [LEVEL...] [--games 2000] [--levelsim build/dev/bin/levelsim]

Levels are counted as the story counts them within the chapter, from 1. Their player has learnt the dance steps that the story
has taught by then. What the economy wants is in docs/levels.md."""
import argparse
import pathlib
import re
import subprocess

POOLS = pathlib.Path(__file__).resolve().parents[3] / "content/packed/updater-bundles/Match3/LevelPools"
CHAPTERS = ["Chapter1", "Chapter2", "Chapter3", "Chapter4"]
CURVE = [(1, 98), (8, 88), (20, 76), (60, 66), (120, 60), (189, 55)]  # level of the story, wins in a hundred
HARD_LEVEL = 14  # fewer
ROUNDS = 7


def read_recipes(pool):
    return re.findall(r"<Recipe [^>]*>", (POOLS / f"{pool}.XML").read_text())


def wanted(number, recipe):
    curve = [(CURVE[0][0], CURVE[0][1]), *CURVE, (10**6, CURVE[-1][1])]
    for (first, wins), (last, end) in zip(curve, curve[1:]):
        if first <= number <= last and first < last:
            rate = wins + (end - wins) * (number - first) / (last - first)
            return rate - HARD_LEVEL if 'hard="' in recipe else rate
    raise ValueError(number)


def write(pool, values):
    """Values are the attributes to set, by level."""
    file = POOLS / f"{pool}.XML"
    level = 0

    def change(match):
        nonlocal level
        level += 1
        recipe = match[0]
        for name, value in values.get(level, {}).items():
            recipe = re.sub(rf'{name}="[^"]*"', f'{name}="{value}"', recipe)
        return recipe

    file.write_text(re.sub(r"<Recipe [^>]*>", change, file.read_text()))


def play(levelsim, pool, games):
    """Wins in a hundred and fitting stars, by level."""
    rows = subprocess.run([levelsim, pool, "--all", "--games", str(games)], check=True, capture_output=True, text=True).stdout
    fields = [line.split() for line in rows.splitlines()[1:-1]]
    return {int(each[0]): (float(each[2]), each[-1]) for each in fields}


def choose_next(rates, moves, target):
    """More moves win more often, so what fits lies between too few and too many."""
    too_few = max((m for m, rate in rates.items() if rate <= target), default=0)
    too_many = min((m for m, rate in rates.items() if rate > target), default=100)
    # A move is worth four to ten wins in a hundred.
    step = round((target - rates[moves]) / 6) or (1 if target > rates[moves] else -1)
    return min(max(moves + step, too_few + 1), too_many - 1) if too_many - too_few > 1 else moves


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("pool", choices=CHAPTERS)
    parser.add_argument("levels", type=int, nargs="*")
    parser.add_argument("--games", type=int, default=2000)
    parser.add_argument("--levelsim", default="build/dev/bin/levelsim")
    options = parser.parse_args()

    recipes = read_recipes(options.pool)
    before = sum(len(read_recipes(pool)) for pool in CHAPTERS[: CHAPTERS.index(options.pool)])
    levels = options.levels or range(1, len(recipes) + 1)
    targets = {level: wanted(before + level, recipes[level - 1]) for level in levels}
    moves = {level: int(re.search(r'overrideMoves="(\d+)"', recipes[level - 1])[1]) for level in levels}
    tried = {level: {} for level in levels}
    for _ in range(ROUNDS):
        rates = play(options.levelsim, options.pool, options.games)
        for level in levels:
            tried[level][moves[level]] = rates[level][0]
            moves[level] = choose_next(tried[level], moves[level], targets[level])
        write(options.pool, {level: {"overrideMoves": moves[level]} for level in levels})
    best = {level: min(tried[level], key=lambda m: abs(tried[level][m] - targets[level])) for level in levels}
    write(options.pool, {level: {"overrideMoves": best[level]} for level in levels})
    stars = play(options.levelsim, options.pool, options.games)
    write(options.pool, {level: {"stars": stars[level][1]} for level in levels})
    for level in levels:
        print(f"{level:3} {best[level]:3} moves {tried[level][best[level]]:5.1f} % for {targets[level]:.0f}, stars {stars[level][1]}")


if __name__ == "__main__":
    main()
