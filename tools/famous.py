"""The cities of the famous mode, their levels, and the treasure boxes that these fill."""
from drops import CITIES

RULES = "\n".join((
    "|cfffbe7ae怎么玩|cfff4efe3", "把彩球全部打进。连着进球叫连杆，按号码顺序进球叫连号，都更值钱。",
    "|cfffbe7ae机会|cfff4efe3", "没有球进袋，少一次；母球进袋，少两次。",
    "|cfffbe7ae宝箱|cfff4efe3", "每4关装满一个宝箱，得分越高，奖励越多。"))
# How many balls each level racks; every fourth is a trick shot, with balls of its own.
BALLS = 6, 6, 9, 0, 6, 9, 10, 0, 9, 10, 15, 0, 10, 15, 15, 0
# The scores that pass a level of the first city, win its chips and win its pieces: what a fair player gets with a new
# cue in a poor, a usual and a good run. Each further city, with better cues, asks for a quarter more.
TARGETS = {6: (1500, 2200, 3200), 9: (2500, 3500, 5000), 10: (2800, 3900, 5500), 15: (4200, 5800, 8000)}


def targets(city, levels):
    """What the levels ask for together."""
    return [sum(scores) * (3 + city) // 4 for scores in zip(*(TARGETS[balls] for balls in levels if balls))]


def scores(values, **more):
    return {"targetData": {name: {"score": score} for name, score in
                           [*((f"target_{n}", score) for n, score in enumerate(values, 1)), *more.items()]}}


def templates():
    for city, name in enumerate(CITIES, 1):
        for level, balls in enumerate(BALLS, 1):
            id = f"109{city:02}{level:03}"
            yield "famousStage", id, {"basicData": {"id": id, "balls": balls}, **scores(targets(city, [balls]))}

        boxes = [f"110{city:02}{box:03}" for box in range(1, 5)]
        id = f"109{city:02}017"
        yield "famous", id, {"basicData": {"id": id, "name": name, "desc": RULES}, "linkData": {"famousBox": boxes}}

        # Four levels fill a box. The last one reaches its highest level when the three before it were well filled.
        asked = [targets(city, BALLS[first:first + 4]) for first in range(0, 16, 4)]
        special = sum(second for _, second, _ in asked[:3])
        for box, values in zip(boxes, asked):
            yield "famousBox", box, {"basicData": {"id": box}, **scores(values, target_special=special)}
