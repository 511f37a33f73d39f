"""The model "flat", for tests: boxes of plain colours, so that one pixel tells what is shown."""

import xap
from model_files import GLOW, MOUNT, Action, announcement, write, write_actions, write_layers

# Frames and milliseconds. Only the first two show more than the body.
ACTIONS = {"stand1": (1, 800), "attack1": (4, 600), "run": (2, 400), "fightrun": (1, 400), "death": (2, 400)}
BODY = (-16, -64, 16, 0)
GEAR = {("weapon", "weapononly"): ((8, -40, 28, -30), (0, 255, 0)),
        ("glow", "halo"): ((-15, -10, -5, 0), (255, 0, 0)),
        ("mount", "horse"): ((-30, -20, 30, 0), (0, 0, 255))}


def write_body(folder, action, number, frames):
    """Red tells the stored direction, green the frame and blue the action; the top right corner is white."""
    width, height = BODY[2] - BODY[0], BODY[3] - BODY[1]

    def colour(x, y):
        if x % width >= width - 8 and y % height < 8:
            return 255, 255, 255, 255
        return 40 * (y // height + 1), 40 * (x // width + 1), 40 * (number + 1), 255

    def section(direction, frame, _):
        return xap.Section(BODY, "/0.png", (frame / frames, direction / 5, (frame + 1) / frames, (direction + 1) / 5))

    write(folder / action / "0.png", xap.png(width * frames, height * 5, colour))
    write(folder / f"{action}.xap", xap.pack(section, mode=5, frames=frames))


def write_flat_model(folder):
    # The weapon is behind the body when it faces up.
    orders = [[3, 1, 0, 2]] + [[3, 0, 1, 2]] * 7
    actions = {}
    for number, (name, (frames, milliseconds)) in enumerate(ACTIONS.items()):
        has_gear = number < 2
        actions[name] = Action(milliseconds, frames, orders, range(4 if has_gear else 1), BODY)
        write_body(folder / "body/bodyonly", name, number, frames)
        for (layer, component), (rect, colour) in GEAR.items() if has_gear else ():
            write(folder / layer / component / name / "0.png", xap.png(2, 2, lambda x, y: (*colour, 255)))
            write(folder / layer / component / f"{name}.xap",
                  xap.pack(lambda *_: xap.Section(rect, "/0.png"), mode=5, frames=frames))

    write_actions(folder, actions)
    write_layers(folder, {"body": ["bodyonly"], "weapon": ["weapononly", "borrowed"], "glow": ["halo"],
                          "mount": ["horse"]},
                 {"glow": GLOW, "mount": MOUNT}, {"borrowed": "../mount/horse"}, {"horse": 40})
    return announcement(folder.name, "Boxes for tests", 90, 10)
