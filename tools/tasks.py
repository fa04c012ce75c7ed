"""The tasks of the lobby's board, and what they and the boxes of their liveness pay."""
from drops import reward

SHEET = "res://ani/asset/main/spi/main_01.plist"

# What is counted, how often, what the player reads, where it is done, the picture, and the drop that it pays.
DAILY = (("checkin", 1, "找老板娘签一次到", "main", "edit", "46102163"),
         ("match", 3, "打完3场比赛", "club", "rank", "46102167"),
         ("win", 1, "赢下1场比赛", "club", "rank", "46102168"),
         ("pot", 15, "打进15个球", "club", "pot", "46102166"),
         ("praise", 3, "获得3次称赞", "club", "praise", "46102165"),
         ("chat", 1, "和好友聊一句", "main", "chat", "46102164"),
         ("exchange", 1, "换一次筹码或门票", "main", "exchange", "56101046"),
         ("purchase", 1, "在商店买一件东西", "main", "shop", "56101046"),
         ("cueLevel", 1, "给球杆升一次级", "cue", "company", "46103055"),
         ("fit", 1, "给球杆换上一个配件", "cue", "company", "56101047"))
POINTS = 16  # whose cues are complete does without the last two, and still fills the fifth box

# A chain shows its first unclaimed step. Players' records hold the steps' numbers, which count on from row to row: new
# steps belong at the end, in a row of their own, and join the chain of their goal.
MAIN = (("win", "赢下%d场比赛", "club", "rank", ((1, "46102148"), (5, "46102151"), (20, "46102153"), (50, "46102157"), (200, "46102162"))),
        ("pot", "打进%d个球", "club", "pot", ((20, "46104227"), (100, "46104228"), (500, "46104230"), (2000, "46104233"))),
        ("praise", "获得%d次称赞", "club", "praise", ((10, "46102149"), (50, "46102152"), (200, "46102155"), (1000, "46102159"))),
        ("level", "达到%d级", "club", "level", ((5, "56101049"), (10, "56101043"), (20, "56101045"), (40, "56101048"))),
        ("cueLevel", "给球杆升级%d次", "cue", "company", ((1, "46104227"), (10, "46104229"), (30, "46104231"))),
        ("friend", "结交%d位好友", "main", "friend", ((1, "46102149"), (5, "56101049"))))

BOXES = "46104234", "46104235", "46104236", "46104237", "46104238"


def task(id, kind, goal, num, text, place, icon, points=None):
    basic = {"id": id, "name": kind, "desc": text, "skip": place}
    return "task", id, {"basicData": {**basic, "activePoint": points} if points else basic,
                        "taskData": {"type": goal, "num": num}, "reward": [{"rewardId": "16003" + id[4:5] + id[6:]}],
                        "textureData": {"icon": {"path": SHEET, "image": "", "sprite": [f"icon_title_{icon}.png"]}}}


def templates():
    for serial, (goal, num, text, place, icon, drop) in enumerate(DAILY, 1):
        yield task(f"15001{serial:03}", "每日任务", goal, num, text, place, icon, POINTS)
        yield reward(f"160031{serial:02}", drop)
    yield "idIndex", "dailyTask", [[f"15001{serial:03}"] for serial, _ in enumerate(DAILY, 1)]
    serial, chains = 0, {}
    for goal, text, place, icon, steps in MAIN:
        for num, drop in steps:
            serial += 1
            id = f"15002{serial:03}"
            chains.setdefault(goal, []).append(id)
            yield task(id, "主线任务", goal, num, text % num, place, icon)
            yield reward(f"160032{serial:02}", drop)
    yield "idIndex", "mainTask", list(chains.values())
    for box, drop in enumerate(BOXES, 1):
        yield reward(f"160033{box:02}", drop)
