"""The clubs with their rules, their tasks, and what these pay."""
from drops import CITIES, COLOURS, reward

CLUBS = [  # entry fee, aim line, called pockets, praise factors
    ("Vantel新手俱乐部", 0, "normal", "no", (3, 2.4, 1.8, 1.2)),
    ("北京俱乐部", 50, "normal", "no", (2.5, 2, 1.6, 1.28)),
    ("东北俱乐部", 200, "short", "no", (9, 7.2, 5.76, 4.61)),
    ("天津俱乐部", 400, "normal", "black", (16.2, 12.96, 10.37, 8.3)),
    ("上海俱乐部", 1000, "short", "black", (36.45, 29.16, 23.33, 18.66)),
    ("四川俱乐部", 2000, "normal", "all", (65.61, 52.49, 42, 34.09)),
    ("河南俱乐部", 5000, "short", "all", (197.62, 118.1, 89.5, 75.58)),
    ("广东俱乐部", 10000, "no", "all", (266, 213, 170, 136)),
    ("天梯俱乐部", 0, "normal", "no", (25.6, 20.48, 15.36, 10.24))]

LINES = {"normal": "标准辅助线", "short": "短辅助线", "no": "无辅助线"}
CALLS = {"no": [], "black": ["8号球报袋：需指定袋口将8号球打进"], "all": ["全报袋：指定袋口打入目标球及8号球"]}
WINS = {"no": "清完本组球后，再打进8号球", "black": "清完本组球后，再将8号球打进指定袋口",
        "all": "本组球都进指定袋口后，再将8号球打进指定袋口"}


def rules(name, line, calls):
    """What the player reads before the match: white headings over blue rules."""
    called = calls != "no"
    win = WINS[calls].replace("再", "") if name == "天津俱乐部" else WINS[calls]
    sections = [
        ("基本规则：", ["双方各打一组球：\n    1至7号是全色球，9至15号是花色球。\n    清完本组球，再打进8号球获胜"]),
        ("特殊规则：", [*CALLS[calls], LINES[line]]),
        ("获胜规则：", [win, "对手没清完本组球就打进8号球", "对手最后一杆将母球和8号球一同打进"] +
         ["对手清完本组球后，8号球没进指定袋口"] * called),
        ("自由球规则：", ["对手先碰到非目标球，或打进母球", "对手碰到目标球，但无球进袋也无球碰库"] +
         ["对手的目标球没进指定袋口"] * (calls == "all")),
        ("奖金结算：", ["胜者获得全部奖金", "败者失去入场费"])]
    texts = []
    for heading, lines in sections:
        text = "\n".join(["|cffffffff" + heading, *("  ●" + line for line in lines)]).split("\n")
        texts.append("\n".join([text[0], *("|cff6380fe" + line for line in text[1:])]))
    return "\n|cffffffff\n".join(texts)


# By number: key, word, what is still to do, and the targets by quality; a list has one a city.
TASKS = {
    1: ("backSpinPraise", "低杆", "再获得%d个低杆称赞", {2: 6, 3: 8, 4: 12}),
    2: ("topSpinPraise", "高杆", "再获得%d个高杆称赞", {2: 6, 3: 8, 4: 12}),
    3: ("stopPraise", "定杆", "再获得%d个定杆称赞", {4: 1, 5: 2}),
    4: ("gradeCueWin", "球杆", "用等级{cue}以上的球杆再赢%d场", {2: 2, 3: 3, 4: 3}),
    5: ("praise", "称赞", "再获得%d次称赞", {1: 4, 2: 6, 3: 8}),
    6: ("winRate", "连胜", "再连胜%d场", {4: 2, 5: 2}),
    7: ("praiseChip", "筹码", "再从称赞中获得%d筹码", {1: (20, 80, 200, 400, 800, 2000, 4000),
                                                2: (30, 120, 300, 600, 1200, 3000, 6000),
                                                3: (40, 160, 400, 600, 1600, 4000, 8000)}),
    8: ("holeBall", "进球", "再进%d个球", {1: 12, 2: 18, 3: 24})}
CUE_LEVELS = 2, 6, 12, 18, 24, 30, 36  # by city
TASK_SHARES = .15, .15, .2, .1, .15, .2, .05  # how often the server draws a task, by number
QUALITY_SHARES = .1, .3, .45, .1, .05

# A task pays by its group: 1 chips, 2 pieces, 4 tickets, 5 gems, each of its city and quality.
GROUPS = {1: 1, 2: 1, 3: 1, 5: 1, 7: 2, 8: 2, 4: 4, 6: 5}
DROPS = {1: 46102029, 2: 46104058, 4: 46103020, 5: 56101008}
GREAT_STREAK = "56001048"  # the last two cities pay more for a streak of wins


def basic(id, kind, name, desc, tips, **more):
    return {"id": id, "name": name, "indexType": kind, "desc": desc, "tips": tips, "time": 0, "sound": "无", **more}


def club(number, name, fee, line, calls, praise):
    city = number if 1 <= number <= 7 else 1
    id = f"107{number:02}001"
    tasks = [[f"{quality}14{city:02}{task:03}", round(TASK_SHARES[task - 1] * QUALITY_SHARES[quality - 1], 6)]
             for task in range(1, 8) for quality in range(1, 6)]
    maps = [[f"11501{serial:03}", .0333 if serial > 91 else .0334] for serial in range(91, 121)]
    return id, {"linkData": {"mapId": maps, "taskId": tasks},
                "modeData": {"admission": [["chip", fee]], "ruleLine": line, "ruleBall": calls, "praise": praise},
                "basicData": basic(id, "club", name, rules(name, line, calls), ["无", 0, 0], price=["cash", 10000])}


def task(city, quality, number):
    kind, word, text, targets = TASKS[number]
    text = text.replace("{cue}", str(CUE_LEVELS[city]))
    target = targets[quality]
    if isinstance(target, tuple):
        target = target[city]
    told = 3 if kind == "winRate" and quality == 5 and city < 4 else target
    reward = f"16002{25 * city + 5 * (quality - 1) + GROUPS[number]:03}"
    if kind == "winRate" and quality == 5 and city >= 5:
        reward = GREAT_STREAK
    id = f"{quality}14{city + 1:02}{number:03}"
    icon = {"path": "res://ani/asset/dynamic/img/icon_mail/", "image": "", "sprite": ["icon_mail_task.png"]}
    return id, {"textureData": {"icon": icon},
                "basicData": basic(id, "clubTask", f"{COLOURS[quality - 1]}_{CITIES[city]}_{word}",
                                   text.replace("%d", str(told)), [text, 100, 100]),
                "taskData": {"from": "俱乐部", "type": kind, "mailIcon": "001", "num": target,
                             "reward": [{"isReward": True, "rewardId": reward}], "quality": quality}}


def templates():
    for number, row in enumerate(CLUBS):
        yield "club", *club(number, *row)

    rewards = {}
    for city in range(7):
        for number, (*_, targets) in TASKS.items():
            for quality in targets:
                id, template = task(city, quality, number)
                yield "clubTask", id, template
                drop = DROPS[GROUPS[number]] + 5 * city + quality - 1
                rewards[template["taskData"]["reward"][0]["rewardId"]] = [str(drop)]
    rewards[GREAT_STREAK] = ["56101042", "46103054"]
    for id, pays in rewards.items():
        yield reward(id, *pays)
