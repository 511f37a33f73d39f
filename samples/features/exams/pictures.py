"""The papers' cards, the verdicts, and the figures that float up."""

from art import animation, glow, plaque, words

for name, top, bottom in (("examdisable", "39404f", "232834"), ("examchoose", "b8402f", "7a1f1a"),
                          ("examfinish", "3f7d5a", "234a35")):
    plaque(f"MainControl1/{name}", " ", 96, 100, top, bottom)


def verdict(name, text, code):
    @animation(f"ani/exam/{name}", 200, 120, 6, 700)
    def draw(pen, time):
        glow(pen, 0, 0, 58, code, 0.6 * (1 - time))
        words(pen, text, 0, 0, 52 - 12 * min(3 * time, 1), code)


def rising(name, text, code):
    animation(f"ani/exam/{name}", 24, 64, 6, 900)(lambda pen, time: words(pen, text, 0, 16 - 36 * time, 24, code))


verdict("right", "Right!", "7dff8a")
verdict("wrong", "Wrong", "ff5a48")
for number, sign in enumerate("0123456789+"):
    rising(f"score{number}", sign, "7cc8ff")
    rising(f"experience{number}", sign, "ffe9a0")
