"""A map in the making: its painted ground, what stands on it, and where one can walk. Places are in pixels."""

import math
import random

import cairo
from PIL import Image

import scenery
from art import glow, ink, rounded
from brush import curve, fill, line, oval, spot
from map_files import ABOVE_WATER, BLOCK, CELL_HEIGHT, CELL_WIDTH, STANDING, MapFile

WATER, RIPPLE, BANNER = "ani/map/water", "ani/map/ripple", "/map/scenery/banner"


def middle_of(cell):
    return (cell[0] + 0.5) * CELL_WIDTH, (cell[1] + 0.5) * CELL_HEIGHT


class Stencil:
    """Tells which points have been painted over, to within 4 pixels."""

    def __init__(self, width, height):
        self.surface = cairo.ImageSurface(cairo.FORMAT_A8, width // 4 + 8, height // 4 + 8)
        self.pen = cairo.Context(self.surface)
        self.pen.scale(0.25, 0.25)

    def mark(self, discs, grow=0):
        for x, y, radius in discs:
            spot(self.pen, x, y, radius + grow, radius * 0.8 + grow)

    def mark_box(self, *box, operator=cairo.OPERATOR_OVER):
        self.pen.set_operator(operator)
        self.pen.rectangle(*box)
        self.pen.fill()
        self.pen.set_operator(cairo.OPERATOR_OVER)

    def has(self, x, y):
        return self.surface.get_data()[int(y) // 4 * self.surface.get_stride() + int(x) // 4] > 127


class Land:
    def __init__(self, name, greens, width=2560, height=1536):
        self.name, self.width, self.height = name, width, height
        self.chance = random.Random(name)
        self.file = MapFile(width, height, WATER)
        self.things = []
        self.blocked, self.wet, self.roads, self.taken = (Stencil(width, height) for _ in range(4))
        self.surface = cairo.ImageSurface(cairo.FORMAT_RGB24, width, height)
        self.pen = cairo.Context(self.surface)
        self.meadow(*greens)

    def anywhere(self, count, area=None):
        left, top, right, bottom = area or (0, 0, self.width, self.height)
        return [(self.chance.uniform(left, right), self.chance.uniform(top, bottom)) for _ in range(count)]

    def meadow(self, green, light, dark):
        pen = self.pen
        ink(pen, green)
        pen.paint()
        for x, y in self.anywhere(self.width * self.height // 24000):
            pen.save()
            pen.translate(x, y)
            pen.scale(self.chance.uniform(1, 2.4), self.chance.uniform(0.6, 1.2))
            pen.rectangle(-100, -100, 200, 200)
            pen.clip()
            glow(pen, 0, 0, 100, self.chance.choice((light, dark)), 0.5)
            pen.restore()
        for x, y in self.anywhere(self.width * self.height // 1500):
            code = self.chance.choice((light, dark))
            for lean in (-4, 0, 4):
                line(pen, [(x + lean / 2, y), (x + lean * 1.3, y - 8 + abs(lean) / 2)], code, 1.4)
        for x, y in self.anywhere(self.width * self.height // 36000):
            code = self.chance.choice(("fff6e0", "ffd95a", "f7a8c0", "c4b0f0"))
            for petal in self.anywhere(6, (x - 30, y - 14, x + 30, y + 14)):
                spot(pen, *petal, 3, 2.4, code)
                spot(pen, *petal, 1, 1, "d08a2a")

    def course(self, *points, radius):
        """The discs of an uneven strip."""
        return [(x, y, radius + self.chance.uniform(-3, 3) + radius * 0.1 * math.sin(at / 6))
                for at, (x, y) in enumerate(curve(points, 16))]

    def band(self, discs, layers):
        """Paints them in layers of (how much wider, how much lower, colour, opacity)."""
        for grow, drop, code, opacity in layers:
            for x, y, size in discs:
                oval(self.pen, x, y + drop, size + grow, size * 0.8 + grow)
            fill(self.pen, code, opacity)
        self.taken.mark(discs, 26)

    def path(self, *points, radius=42):
        discs = self.course(*points, radius=radius)
        self.band(discs, [(9, 0, "c4b878", 0.35), (0, 0, "d6bf8c", 1), (-14, 0, "e0cc9c", 0.6)])
        self.roads.mark(discs, 16)
        for x, y, size in discs:
            for pebble in self.anywhere(radius // 30, (x - size * 0.7, y - size * 0.6, x + size * 0.7, y + size * 0.6)):
                spot(self.pen, *pebble, self.chance.uniform(2, 5), 2, "b39c70", 0.8)

    def water(self, discs):
        deeps = [(-14 - step * 7, 6, "3f8fb4", 0.22) for step in range(7)]
        self.band(discs, [(20, 0, "5c8c48", 0.5), (12, 0, "cdbf92", 1), (3, -2, "8c8060", 1),
                          (0, 2, "d4f0ea", 1), (-3, 3, "7cc6cc", 1), *deeps])
        self.blocked.mark(discs, 8)
        self.wet.mark(discs)
        for x, y, size in discs[4::9]:
            x, y = round(x + self.chance.uniform(-0.4, 0.4) * size), round(y)
            self.file.effects.add(RIPPLE, ABOVE_WATER, (x - 32, y - 16, x + 32, y + 16), (x, y))

    def lilies(self, area):
        for number, (x, y) in enumerate(self.anywhere(16, area)):
            spot(self.pen, x, y, 13, 7, "5fa858", outline="3c7a48")
            if number % 3 == 0:
                spot(self.pen, x, y - 4, 5, 5, "f9c0cf", outline="dc7f9c")

    def chasm(self, *points):
        walls = [(-6 - step * 7, step * 3, code, 1)
                 for step, code in enumerate(("8c7c68", "766858", "5f544c", "494240", "353238", "262630"))]
        discs = self.course(*points, radius=84)
        self.band(discs, [(14, 0, "a8a480", 0.6), (2, 0, "bcae90", 1), *walls])
        self.blocked.mark(discs, 8)

    def square(self, x, y, across, down):
        pen = self.pen
        spot(pen, x, y, across + 10, down + 8, "a8a08c", outline="8c8470")
        pen.save()
        oval(pen, x, y, across, down)
        pen.clip()
        for row, top in enumerate(range(y - down, y + down, 26)):
            for left in range(x - across - row % 2 * 26, x + across, 52):
                rounded(pen, left + 1, top + 1, 50, 24, 5)
                fill(pen, self.chance.choice(("d2ccba", "cac4b0", "d9d3c2", "c4bfae")))
        pen.restore()
        spot(self.taken.pen, x, y, across + 40, down + 40)

    def field(self, x, y, width, height):
        rounded(self.pen, x, y, width, height, 14)
        fill(self.pen, "94704a", outline="6f5236")
        for row in range(y + 22, y + height - 8, 28):
            line(self.pen, [(x + 14, row + 5), (x + width - 14, row + 5)], "7a5a3a", 7)
            for column in range(x + 24, x + width - 12, 28):
                spot(self.pen, column, row, 10, 7, "5fa04a", outline="3c6e38")
                spot(self.pen, column - 1, row - 2, 5, 4, "b4dc80")
        self.taken.mark_box(x - 30, y - 20, width + 60, height + 120)

    def show(self, thing, x, y, layer=STANDING):
        self.things.append((thing, x, y))
        self.file.pictures.add(f"/map/scenery/{thing.name}", layer, (x - thing.reach, y - thing.height, x + thing.reach, y + 12))

    def put(self, thing, *places):
        for x, y in places:
            self.show(thing, x, y)
            for grow in (1, 0.85, 0.7):
                spot(self.pen, x + 8, y - 4, (thing.reach * 0.7 + thing.half_foot * 0.5) * grow, (8 + thing.reach / 6) * grow,
                     "1c3424", 0.1)
            self.blocked.mark_box(x - thing.half_foot - 8, y - thing.depth - 4, 2 * thing.half_foot + 16, thing.depth + 12)
            room = thing.half_foot + 64
            self.taken.mark_box(x - room, y - thing.depth - 44, 2 * room, thing.depth + 44 + max(thing.half_foot, 44))

    def banner(self, x, y):
        self.put(scenery.POLE, (x, y))
        self.file.waving.add(BANNER + ".dis", STANDING, (x + 2, y - 148, x + 66, y - 116))

    def bridge(self, x, y):
        self.show(scenery.DECK, x, y + 56, ABOVE_WATER + 1)
        self.show(scenery.RAIL, x, y + 56)
        self.blocked.mark_box(x - 150, y - 44, 300, 80, operator=cairo.OPERATOR_CLEAR)

    def keep_clear(self, cells, radius=90):
        self.taken.mark((x, y + 40, radius * 1.3) for x, y in map(middle_of, cells))

    def grow(self, kinds, tries, area=None):
        """Wherever there is room, and the crown would hide nothing."""
        for x, y in self.anywhere(tries, area):
            if not any(self.taken.has(x, max(y - up, 0)) for up in (0, 90)) and not self.roads.has(x, max(y - 170, 0)):
                self.put(self.chance.choice(kinds), (round(x), round(y)))

    def hides(self, x, y):
        """Whether something that stands further down covers the point."""
        def colour(thing, left, top):
            return thing.image.crop((left, top, left + 1, top + 1)).getpixel((0, 0))
        return any(foot > y and colour(thing, x - middle + thing.reach, y - foot + thing.height)[3]
                   for thing, middle, foot in self.things)

    def ground(self):
        return Image.frombuffer("RGB", (self.width, self.height), bytes(self.surface.get_data()), "raw", "BGRX")

    def whole(self):
        picture = self.ground()
        for thing, x, y in sorted(self.things, key=lambda placed: placed[2]):
            picture.paste(thing.image, (x - thing.reach, y - thing.height), thing.image)
        return picture

    def tiles(self, tile_set):
        """Lays the ground as big tiles of that set, and open water over it; answers the tiles' pictures."""
        corners = [(x, y) for y in range(0, self.height, BLOCK) for x in range(0, self.width, BLOCK)]
        self.file.big_tiles = {(x // BLOCK, y // BLOCK): tile_set << 5 | piece for piece, (x, y) in enumerate(corners)}
        self.file.water = {(x // 128, y // 128) for x in range(0, self.width, 128) for y in range(0, self.height, 128)
                           if all(self.wet.has(x + across, y + down) for across in (8, 120) for down in (4, 124))}
        ground = self.ground()
        return [ground.crop((x, y, x + BLOCK, y + BLOCK)) for x, y in corners]

    def islands(self):
        """Rows of cells: 0 where nobody can stand, else a number that connected ground shares."""
        columns, rows = math.ceil(self.width / CELL_WIDTH), self.height // CELL_HEIGHT
        numbers = [[0] * columns for _ in range(rows)]
        free = {(x, y) for x in range(1, columns - 1) for y in range(4, rows - 1) if not self.blocked.has(*middle_of((x, y)))}
        count = 0
        while free:
            count += 1
            reached = [min(free)]
            free.remove(reached[0])
            for x, y in reached:
                numbers[y][x] = count
                beside = free & {(x - 1, y), (x + 1, y), (x, y - 1), (x, y + 1)}
                free -= beside
                reached += beside
        return numbers
