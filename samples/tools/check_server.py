"""Fails when a villager or a ware has its row, but the server doesn't know it:
check_server.py <project's root>
"""

import json
import re
import sys
from pathlib import Path

from make_tables import read_rows, read_schemas

SERVER = Path("samples/server/game")
RESIDENTS, PRICES = SERVER / "scene/npcs.cpp", SERVER / "npc/shops.cpp"
VILLAGERS, MERCHANT = "scene.rows", 102


def listed(root, file, name, entry):
    """What a list of the server's code holds: from each entry its id, and what follows that."""
    code = (root / file).read_text()
    known = "".join(header.read_text() for header in (root / SERVER).rglob("*.h")) + code
    constants = {constant: int(value) for constant, value in re.findall(r"\b(k\w+) = (\d+)", known)}
    content = re.search(rf"\b{name}\b[^=]*= \{{(.*?)\}};", code, re.DOTALL)[1]
    return {eval(expression, dict(constants)): value for expression, value in re.findall(entry, content)}


def missing(root, tables):
    residents = listed(root, RESIDENTS, "kResidents", r"\{\w+, ([^,{}]+), (cell)")
    for row_id, row in tables["npc.CNPCConfig"].items():
        place = row["name"][1].place
        if VILLAGERS in place and "mapid" in row and row_id not in residents:
            yield f"{place}: {row['name'][0]} ({row_id}) needs a line in kResidents of {RESIDENTS}"

    prices = listed(root, PRICES, "kMerchantsPrices", r"\{([^,{}]+), (\d+)\}")
    wares, line = tables["item.NpcSellItem"][MERCHANT]["items"]
    for ware in json.loads(wares):
        row = tables["item.CItemAttr"].get(ware)
        if row is None:
            yield f"{line.place}: the merchant's {ware} needs a row of item.CItemAttr"
        elif "price" not in row:
            yield f"{row['name'][1].place}: {row['name'][0]} ({ware}) is for sale and needs a price"
        elif prices.get(ware) != row["price"][0]:
            yield f"{line.place}: {row['name'][0]} ({ware}) needs its price in kMerchantsPrices of {PRICES} too"


def main(root):
    tables = read_rows(read_schemas(root), root.glob("samples/features/*/*.rows"))
    if mistakes := list(missing(root, tables)):
        sys.exit("\n".join(mistakes))


if __name__ == "__main__":
    main(Path(sys.argv[1]))
