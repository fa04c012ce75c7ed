"""The levels of the ladder, from the top down."""

NAMES = ["球王", *(f"大师{n}级" for n in "一二三四五"), *(f"高手{n}级" for n in "一二三四五"), *(f"球手{n}级" for n in "一二三"),
         *(f"学徒{n}级" for n in "一二"), "神秘对手"]  # the last one: an opponent who isn't known yet
STARS = [0] + 5 * [5] + 5 * [4] + 5 * [3] + [0]
BOXES = [4] + 5 * [3] + 5 * [2] + 3 * [1] + 2 * [0] + [0]

RULES = ("|cfffbe7ae天梯规则：\n|cfff4efe3  ●赢一场得一颗星，输一场丢一颗星\n|cfff4efe3  ●星星集满后再赢一场，就升一级\n"
         "|cfff4efe3  ●段位越高，每周结算的宝箱越好\n|cfff4efe3  ●每周结算后降两级，再往上打\n|cfffbe7ae\n|cfffbe7ae比赛规则：\n|cfff4efe3  ●与俱乐部相同，不收入场费")


def templates():
    id = "11201001"
    yield "ladder", id, {"basicData": {"id": id, "name": "天梯", "desc": RULES}}
    for lv, name in enumerate(NAMES):
        id = f"11101{lv + 1:03}"
        tip = f"每周结算可得{BOXES[lv] + 1}号宝箱"
        ball = f"ball_{lv}.png" if lv < 16 else "ball_unknown.png"
        yield "ladderLv", id, {
            "basicData": {"id": id, "name": name, "tips": [tip, 22 * len(tip) + 56, 64]},
            "textureData": {"icon": {"path": "res://image/balls.plist", "image": "", "sprite": [ball]},
                            "iconBg": {"path": "res://image/kit.plist", "image": "", "sprite": ["glow.png"]}},
            "ruleData": {"lv": lv, "maxStar": STARS[lv], "boxLv": BOXES[lv]}}
