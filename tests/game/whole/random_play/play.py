#!/usr/bin/python3
"""Plays many seeds, or cuts a play that fails down to the steps that it needs.

    play.py build/sanitize 100-199              each fault's output goes to build/sanitize/random_play/<seed>.txt
    play.py build/sanitize 107:1-213
"""

import os
import subprocess
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

PROCESSES = 3
STEPS = 600

build = Path(sys.argv[1]).resolve()
folder = build / "random_play"


def play(piece):
    """Answers the output of a play that fails, or nothing."""
    with tempfile.TemporaryDirectory() as files:  # scripts write some, and a client that crashes leaves 23 MB
        run = subprocess.run([build / "bin/whole_tests", "--gtest_filter=*RandomPlay*"], text=True, errors="replace",
                             stdout=subprocess.PIPE, stderr=subprocess.STDOUT, cwd=files,
                             env=os.environ | {"RANDOM_PLAY": piece, "LP_NUM_THREADS": "0", "TMPDIR": files})
    return f"{run.stdout}\nIt ended with {run.returncode}.\n" if run.returncode else ""


def play_seed(seed):
    output = play(f"{seed}:1-{STEPS}")
    if output:
        (folder / f"{seed}.txt").write_text(output)
    print(seed, "fails" if output else "is sound", flush=True)


def cut(seed, steps):
    """Leaves out ever smaller parts, as long as the rest still fails."""
    size = len(steps) // 2
    while size:
        start = 0
        while start < len(steps):
            rest = steps[:start] + steps[start + size:]
            if rest and play(piece := f"{seed}:{','.join(map(str, rest))}"):
                print(piece, flush=True)
                steps = rest
            else:
                start += size
        size //= 2


folder.mkdir(exist_ok=True)
if ":" in sys.argv[2]:
    seed, ranges = sys.argv[2].split(":")
    bounds = [list(map(int, part.split("-"))) for part in ranges.split(",")]
    cut(seed, [step for part in bounds for step in range(part[0], part[-1] + 1)])
else:
    first, last = map(int, sys.argv[2].split("-"))
    with ThreadPoolExecutor(PROCESSES) as pool:
        list(pool.map(play_seed, range(first, last + 1)))
