"""Where a layout's windows lie in their parents, also on a low screen."""

import re

from looks import TITLE_HEIGHT

GAP, TAB_HEIGHT = 8, 44

LENGTH = r"\d+(?:\.\.\d+)?"  # "96..60" is 96, but 60 on the lowest screen
SIZE = re.compile(rf"(\d+|\*)(x({LENGTH}|\*))?")
PLACE = re.compile(rf"-?{LENGTH}|c([-+]{LENGTH})?")

HEADS = {"frame": TITLE_HEIGHT, "TabControl": TAB_HEIGHT}  # what lies in these begins below
UNSCALED = {"SkillBox", "ItemTable"}  # their cells have a size of their own
SCROLLED = {"ScrollablePane"}


def ends(length):
    """Of "300x96..60" the "300x96" and the "60"; of "-16..4" the "-16" and the "-4"."""
    sign = re.match(r"-|c[-+]", length)
    return re.sub(r"\.\.\d+", "", length), ".." in length and (sign[0] if sign else "") + length.split("..")[1]


def edges(place, length, gap, grid):
    """Start and end along one axis, each as a share of the parent and an offset."""
    if length == "*":
        return (0, 0), (1, 0)
    count, index = grid or (1, 0)
    whole, start = count * (length + gap) - gap, index * (length + gap)
    if place.startswith("c"):
        share, offset = 0.5, float(place[1:] or 0) - whole // 2
    else:
        share, offset = (1, float(place) - whole) if place.startswith("-") else (0, float(place))
    return (share, offset + start), (share, offset + start + length)


def heights(window, room):
    """Top and bottom likewise, and the room within the window. A room is the height on a high screen and on the lowest,
    or None where it stays the same."""
    place, height, gap, grid = window.along(1)
    high = edges(place, height, gap, grid)
    if height == "*":
        return high, room
    scale = room[1] / room[0] if room else 1
    scaled = {"y": re.sub(r"\d+", lambda number: str(int(number[0]) * scale), place), "gap": gap * scale,
              "height": height * (scale if window.kind not in UNSCALED else 1)} | window.lowest
    low_height = float(scaled["height"])
    head = HEADS.get(window.kind, 0)
    inside = (height - head, low_height - head) if low_height != height and window.kind not in SCROLLED else None
    if not room:
        return high, inside
    low = edges(scaled["y"], low_height, float(scaled["gap"]), grid)
    return [between(room, *pair) for pair in zip(high, low)], inside


def between(room, high, low):
    """What is `high` in the high room and `low` in the low one."""
    above, below = (share * height + offset for height, (share, offset) in zip(room, (high, low)))
    share = (above - below) / (room[0] - room[1])
    return share, above - share * room[0]


def centred(edges):
    """The same edges, for a window that is aligned by its centre."""
    (_, start), (_, end) = edges
    return (0, (start + end) / 2), (0, (start + end) / 2 + end - start)


def placed(window, room):
    """The properties that place a window, and the room within it. What is square stays so, about its centre."""
    if "NonClient" in window.properties:
        room = None
    across, (down, inside) = edges(*window.along(0)), heights(window, room)
    x, y = map(str, window.place or "..")
    properties = {}
    if inside and not room:
        properties["UnifiedMaxSize"] = "{{1,0},{1,0}}"
        if y.startswith("c"):
            properties["VerticalAlignment"], down = "Centre", centred(down)
    if room and window.size[0] == window.size[1] != "*":
        properties["AspectMode"] = "Shrink"
        if x.startswith("c"):
            properties["HorizontalAlignment"], across = "Centre", centred(across)
    area = ",".join(f"{{{share:.6g},{offset:.6g}}}" for share, offset in (across[0], down[0], across[1], down[1]))
    return {"UnifiedAreaRect": f"{{{area}}}", **properties}, inside
