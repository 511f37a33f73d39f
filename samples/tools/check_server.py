"""Fails when the server has no place for a villager, or a ware has no price: check_server.py <project's root>"""

import json
import re
import sys
from pathlib import Path

from make_tables import read_rows, read_schemas

SERVER = Path("samples/server/game")
RESIDENTS = SERVER / "scene/npcs.cpp"
VILLAGERS, MERCHANT = "scene.rows", 102


def residents(root):
    """The ids that stand in the server's list."""
    code = (root / RESIDENTS).read_text()
    constants = {name: int(value) for header in (root / SERVER).rglob("*.h")
                 for name, value in re.findall(r"\b(k\w+) = (\d+)", header.read_text())}
    content = re.search(r"\bkResidents\b[^=]*= \{(.*?)\};", code, re.DOTALL)[1]
    return {eval(place, dict(constants)) for place in re.findall(r"\{\w+, ([^,{}]+), cell", content)}


def missing(root, tables):
    known = residents(root)
    for row_id, row in tables["npc.CNPCConfig"].items():
        place = row["name"][1].place
        if VILLAGERS in place and "mapid" in row and row_id not in known:
            yield f"{place}: {row['name'][0]} ({row_id}) needs a line in kResidents of {RESIDENTS}"

    wares, line = tables["item.NpcSellItem"][MERCHANT]["items"]
    for ware in json.loads(wares):
        row = tables["item.CItemAttr"].get(ware)
        if row is None:
            yield f"{line.place}: the merchant's {ware} needs a row of item.CItemAttr"
        elif "price" not in row:
            yield f"{row['name'][1].place}: {row['name'][0]} ({ware}) is for sale and needs a price"


def main(root):
    tables = read_rows(read_schemas(root), root.glob("samples/features/*/*.rows"))
    if mistakes := list(missing(root, tables)):
        sys.exit("\n".join(mistakes))


if __name__ == "__main__":
    main(Path(sys.argv[1]))
