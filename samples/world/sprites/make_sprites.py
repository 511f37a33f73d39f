"""Writes the sample game's sprite models into the folder that is its argument."""

import io
import sys
from dataclasses import dataclass
from multiprocessing import Pool
from pathlib import Path

import cairo
from PIL import Image

import creatures
import people
import puppet
import xap
from creatures import Beast
from flat_model import write_flat_model
from model_files import MOUNT, Action, announcement, element, write, write_actions, write_layers, write_list
from moves import MOVES, Pose
from people import Person

# A model's animations, and the actions whose frames each holds. What is always needed loads without the rest.
PEACE, FIGHT = ("stand1", "run"), ("stand3", "attack1", "magic1", "attacked", "defend", "death", "death2")
STILL = {"peace": ("stand1",)}
FIGHTER = {"peace": PEACE, "fight": FIGHT}
HERO = {**FIGHTER, "play": ("jump1", "hello", "happy"), "ride": ("hstand", "hrun")}

DIRECTIONS = 5  # The other three are mirrored.
SHEET_WIDTH = 1024
WEAPONS = {"1": people.sword, "2": people.spear}


@dataclass
class Model:
    description: str
    figure: callable
    animations: dict


CAST = {
    "hero": Model("A swordsman", Person("3f78b8", "f0e6cf", "33304a", people.topknot, hem=19), HERO),
    "heroine": Model("A swordswoman", Person("e0718e", "fff0d6", "4a2f3a", people.buns, hem=11, size=0.96), HERO),
    "elder": Model("The village's elder",
                   Person("8d7fae", "efe6d0", "eceae6", people.beard, people.staff, hem=8, size=0.94), FIGHTER),
    "merchant": Model("A merchant", Person("c98a3a", "7c3b2e", "3b2f2c", people.cap("7c3b2e"), hem=10, girth=1.4),
                      FIGHTER),
    "herald": Model("A herald", Person("b8403c", "e6b848", "2f2a33", people.cap("33304a"), people.pennant), FIGHTER),
    "healer": Model("A healer", Person("69b394", "f7f1dc", "5b3d2e", people.buns, hem=8, size=0.92), FIGHTER),
    "farmer": Model("A farmer", Person("8c9a62", "5f4a36", "3b2f2c", people.straw_hat, hem=23), FIGHTER),
    "ogre": Model("An ogre", Person("6a4a3c", "d9a441", "b5432f", people.horns, people.club, hem=23, girth=1.5,
                                    size=1.15, skin="8fb8a0"), FIGHTER),
    "fox": Model("A fox to keep as a pet", Beast("e8893c", "fff3e0", 0.95, girth=8, tail=8), FIGHTER),
    "wolf": Model("A wolf", Beast("74809a", "d9dee6", 1.35, tail=5, ears=11, eye="ffd24a"), FIGHTER),
    "boar": Model("A boar", Beast("7d5843", "b08a6c", 1.35, girth=13, snout=4, tail=2, ears=8, tusks=True), FIGHTER),
    "toadstool": Model("A walking toadstool", creatures.toadstool, FIGHTER),
    "herb": Model("A herb to gather", creatures.herb, STILL),
    "bundle": Model("A dropped item", creatures.bundle, STILL),
    "sword": Model("An old sword in the ground", creatures.planted_sword, {"peace": ("stand1", "stand2")}),
    "arrow": Model("An arrow in flight", creatures.arrow, STILL),
}


def small_png(surface):
    """With a palette, because every test copies the package."""
    picture = Image.frombytes("RGBA", (surface.get_width(), surface.get_height()), bytes(surface.get_data()), "raw",
                              "BGRa")
    png = io.BytesIO()
    picture.quantize(256, Image.FASTOCTREE).save(png, "PNG")
    return png.getvalue()


def touch_outline(width, height):
    """Where a finger hits a battler: its picture without the corners."""
    x, y = width // 4, height // 4
    return (x, 0), (width - x, 0), (width, y), (width, height - y), (width - x, height), (x, height), (0, height - y), (0, y)


def write_animation(path, views, own, covering):
    """One sheet of what the parts `own` show in `views`, which are strokes by direction and frame."""
    cells, x, y, row_height = {}, 0, 0, 0
    for key, strokes in views.items():
        left, top, right, bottom = rect = puppet.bounds(stroke for stroke in strokes if stroke.shape.part in own)
        if x + right - left > SHEET_WIDTH:
            x, y, row_height = 0, y + row_height, 0
        cells[key] = x, y, rect
        x, row_height = x + right - left, max(row_height, bottom - top)

    sheet = cairo.ImageSurface(cairo.FORMAT_ARGB32, SHEET_WIDTH, y + row_height)
    sections = {}
    for key, (x, y, (left, top, right, bottom)) in cells.items():
        context = cairo.Context(sheet.create_for_rectangle(x, y, right - left, bottom - top))
        context.translate(-left, -top)
        puppet.draw(context, [stroke for stroke in views[key] if stroke.shape.part in own | covering], own)
        uv = (x / SHEET_WIDTH, y / sheet.get_height(), (x + right - left) / SHEET_WIDTH,
              (y + bottom - top) / sheet.get_height())
        sections[key] = xap.Section((left, top, right, bottom), "/0.png", uv, touch_outline(right - left, bottom - top))

    write(path / "0.png", small_png(sheet))
    write(path.with_suffix(".xap"),
          xap.pack(lambda direction, frame, _: sections[direction, frame], mode=5, frames=len(views) // DIRECTIONS))


def write_model(folder):
    model = CAST[folder.name]
    is_hero = model.animations is HERO
    # The body is whole by itself. Hair and clothes lie over it once more, so that they can be dyed.
    body = {"body", "hair", "cloth"}
    layers = {"body": {"bodyonly": body}}
    if is_hero:
        layers |= {"weapon": {name: {name} for name in WEAPONS}, "hair": {"haironly": {"hair"}},
                   "cloth": {"clothonly": {"cloth"}}, "mount": {"cloud": {"cloud"}}}
    order = [4, 0, 3, 2, 1] if is_hero else [0]

    actions = {}
    for animation, names in model.animations.items():
        poses = [pose for name in names for pose in MOVES[name][1]]
        figures = [model.figure(pose, WEAPONS) + creatures.cloud(pose) if is_hero else model.figure(pose)
                   for pose in poses]
        views = {(direction, frame): puppet.seen(figure, direction)
                 for direction in range(DIRECTIONS) for frame, figure in enumerate(figures)}
        shown = [layer for layer in layers if layer != "mount" or animation == "ride"]
        for layer in shown:
            for component, own in layers[layer].items():
                write_animation(folder / layer / component / animation, views, own, set() if layer == "mount" else body)

        left, top, right, bottom = puppet.bounds(stroke for strokes in views.values() for stroke in strokes)
        reach, first = max(-left, right), 0
        for name in names:
            milliseconds, frames = MOVES[name][0], len(MOVES[name][1])
            actions[name] = Action(milliseconds, frames, [order] * 8, range(len(shown)), (-reach, top, reach, bottom),
                                   [(animation, first + frame) for frame in range(frames)])
            first += frames

    write_actions(folder, actions)
    components = {layer: [*names, "weapononly"] if layer == "weapon" else names for layer, names in layers.items()}
    write_layers(folder, components, {"mount": MOUNT}, {"weapononly": "1"}, {"cloud": 14} if is_hero else {})
    height = 4 - puppet.bounds(puppet.seen(model.figure(Pose()), 4))[1]
    return announcement(folder.name, model.description, height, 20)


def main(root):
    with Pool(4) as pool:
        models = pool.map(write_model, [root / name for name in CAST], chunksize=1)
    write_list(root / "models.lmx", [*models, write_flat_model(root / "flat")])
    types = {"Standing": ("stand1", "stand2", "stand3"), "Running": ("run", "fightrun"), "Striking": ("attack1",)}
    write_list(root / "acttype.lmx",
               [element("type", [element("action", name=name) for name in names], id=number, des=description)
                for number, (description, names) in enumerate(types.items(), 1)])


if __name__ == "__main__":
    main(Path(sys.argv[1]))
