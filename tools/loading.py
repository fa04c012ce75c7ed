"""What loading screens prepare: the layouts of each part of the game, with the pictures and sheets that they show."""
import pathlib
import re
from fnmatch import fnmatch

ROOT = pathlib.Path(__file__).resolve().parent.parent / "res"

# The layouts that a part of the game begins with, by their folder and name. Pop-ups come when they are opened.
PARTS = {
    "general": ["loading/scene_loading", "general/pop_connect", "general/pop_frameIcon", "general/pop_pushTips"],
    "createrole": ["createrole/*"],
    "guide": ["system/guide/*", "general/act_npcPop"],
    "main": ["main/scene_main", "main/unit_mainNpc", "main/unit_friendbtn", "main/unit_readyStart", "main/act_main*"],
    "game": ["game/scene_game", "game/unit_*Bar", "game/unit_title*", "game/unit_talk*", "game/slt_*", "game/act_GameCue",
             "game/act_ball*", "game/act_fristHand", "game/act_nextBall", "game/act_result*"],
    "club": ["game/unit_res*Club*", "game/unit_resultLadder*"],
    "master": ["game/unit_resultMaster", "game/act_master*"],
    "famous": ["game/unit_resultFamous*", "game/act_famous*"],
    "cue": ["system/cue/scene_cue", "system/cue/layer_*", "system/cue/act_cueShow"],
}
# Sheets under res://ani/asset/ that code shows there, though no layout names them.
SHEETS = {
    "createrole": ["createrole/spi/createrole_01", "system/cue/spi/cue_system_01", "system/cue/spi/equip_show_01"],
    "cue": ["general/spi/general_01", "system/cue/spi/cue_system_01", "system/cue/spi/equip_show_01"],
}
KIT = {"res://image/kit.plist", "res://image/kit.png", *(f"res://image/bar_{bar}.png" for bar in ("back", "fill")),
       "res://font/number.png"}


def named(layout):
    """The layouts, sheets and pictures that a layout names."""
    layouts, sheets, pictures = set(), set(), set()
    for uri in re.findall(r'"(res://[^"]+)"', layout.read_text()):
        path, frame = uri.partition("#")[::2]
        if path.endswith(".rec"):
            layouts.add(path)
        elif frame or (ROOT / "art" / path[6:]).with_suffix(".sheet").is_dir():
            sheet = path.removesuffix(".plist")
            sheets.add(sheet + ".plist")
            pictures.add(sheet + ".png")
        elif path.endswith((".png", ".jpg")):
            pictures.add(path)
        elif path.endswith(".fnt"):
            pictures.add(path[:-4] + ".png")
    return layouts, sheets, pictures


def needs(patterns):
    """All that the layouts of a part need, with those inside them."""
    folder = ROOT / "ani/data"
    waiting = {f"res://ani/data/{file.relative_to(folder)}" for file in folder.rglob("*.rec")
               if any(fnmatch(str(file.relative_to(folder).with_suffix("")), pattern) for pattern in patterns)}
    found = set()
    while waiting:
        layout = waiting.pop()
        if not (ROOT / layout[6:]).exists():
            continue
        layouts, sheets, pictures = named(ROOT / layout[6:])
        found |= {layout} | sheets | pictures
        waiting |= layouts - found
    return found


def templates():
    parts = {part: needs(patterns) for part, patterns in PARTS.items()}
    for part, sheets in SHEETS.items():
        parts[part] |= {f"res://ani/asset/{sheet}.{end}" for sheet in sheets for end in ("plist", "png")}
    parts["general"] |= KIT
    for part in "club", "master", "famous":  # these come with "game"
        parts[part] -= parts["game"]
    # What more than one part needs stays for the whole run.
    seen = set()
    for need in parts.values():
        parts["general"] |= seen & need
        seen |= need
    for part, need in parts.items():
        if part != "general":
            need -= parts["general"]
        of_kind = {kind: sorted(uri for uri in need if uri.endswith(endings)) for kind, endings in
                   {"res": (".png", ".jpg"), "ccs": ".rec", "ani": ".plist"}.items()}
        yield "loading", part, {"resList": of_kind["res"], "ccsList": of_kind["ccs"],
                                "aniList": [[sheet, 24, 0] for sheet in of_kind["ani"]]}
