"""Writes the columns that the sample server shares with the client into a header:
make_server_rows.py <header> <project's root>

    const int price = rows::CItemAttr::price.at(kPotion);
"""

import json
import sys
from itertools import groupby
from pathlib import Path

from drawing import write
from make_tables import read_rows, read_schemas

COLUMNS = [
    "game.COffLinePvpPaiMingAward.maxpaiming",
    "game.COffLinePvpPaiMingAward.wuxun",
    "item.CEquipEffect.sellpricecoef",
    "item.CItemAttr.price",
    *(f"item.CItemduihuan.{score}" for score in ("wencai", "wuxun", "gongde", "zhongqiu", "zhanduisai", "huoyuedu")),
    "item.CXiuLiQianKunItem.items",
    "item.CXiuLiQianKunItem.prices",
    "item.CYuanbaoItem.price",
    "item.NpcSellItem.items",
    "npc.CXiakejiuguan.price",
    "pet.CPetAttr.name",
    "pet.CPetAttr.skillid",
    *(f"pet.CPetAttr.{kind}apt{end}" for kind in ("attack", "defend", "phyforce", "magic", "speed") for end in ("min", "max")),
    "role.AcupointLevelUp.needExp",
    "role.AcupointLevelUp.needMoney",
    "skill.Cjuexingjinengcost.cost",
]


def in_cpp(value, line):
    """The type and the value of a list, a number or a text."""
    if value.startswith("["):
        with line.blamed():
            return "std::vector<int>", str(json.loads(value)).replace("[", "{").replace("]", "}")
    return ("int", value) if value.lstrip("-").isdigit() else ("std::wstring", f"L{json.dumps(value)}")


def constant(tables, table, field):
    rows = {row_id: in_cpp(*row[field]) for row_id, row in sorted(tables[table].items()) if field in row}
    if not rows:
        sys.exit(f"No row of {table} has '{field}', which the server needs")
    kind, _ = next(iter(rows.values()))
    entries = ", ".join(f"{{{row_id}, {value}}}" for row_id, (_, value) in rows.items())
    return f"inline const std::map<int, {kind}> {field} = {{{entries}}};\n"


def main(header, root):
    tables = read_rows(read_schemas(root), sorted(root.glob("samples/features/*/[!.]*.rows")))
    code = "// Written by samples/tools/make_server_rows.py.\n#pragma once\n\n#include <map>\n#include <string>\n#include <vector>\n"
    for table, columns in groupby(COLUMNS, lambda column: column.rpartition(".")[0]):
        constants = (constant(tables, table, column.rpartition(".")[2]) for column in columns)
        code += f"\nnamespace sample::rows::{table.partition('.')[2]} {{\n{''.join(constants)}}}\n"
    write(header, code.encode())


if __name__ == "__main__":
    main(Path(sys.argv[1]), Path(sys.argv[2]))
