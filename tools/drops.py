"""The drop templates: what each reward of the game grants, and how it looks before it is won."""
import bisect

CITIES = "北京 东北 天津 上海 四川 河南 广东".split()
WORTH = 1, 2, 3, 4, 6, 9, 12  # of what a city pays
COLOURS = "白色 绿色 蓝色 紫色 橙色".split()  # qualities 1 to 5
SLOTS = "大轮 后把 接牙 前节 先角 皮头".split()  # the parts of a cue

# What is granted: the first five digits of its ids, and the unit in which its tip counts.
KINDS = {"gem": ("56101", "宝石"), "chip": ("46102", "筹码"), "ticket": ("46103", "门票"), "piece": ("46104", "碎片"),
         "coin": ("36105", "幸运币"), "fLife": ("56106", "碎片"), "exp": ("16112", "碎片"), "vipExperience": ("16113", "")}

# An amount that is drawn has a row for each of these chances.
ROLL = .1, .15, .3, .4, .05
BOX_TICKETS = .1, .15, .2, .25, .3

# From which amount on the picture shows the next larger pile; for a roll its first row counts.
PILES = {"gem": (1, 2, 4, 10, 36, 200), "chip": (1, 360, 540, 1080, 2160)}
ROLLED_PILES = {"gem": (1, 4, 13), "ticket": (1, 2, 4, 8)}


def rolls(text):
    """Amounts that are drawn: 1/1/1/2/1."""
    return [[int(n) for n in roll.split("/")] for roll in text.split()]


def template(id, kind, name, icon, background, desc, tips, **grant):
    def picture(folder, file):
        return {"path": f"res://ani/asset/dynamic/img/{folder}/", "image": "", "sprite": [file]}

    return id, {
        "basicData": {"id": id, "name": name, "indexType": kind, "desc": desc, "tips": tips, "time": 0, "sound": "无"},
        "dropData": {"isCurrency": kind != "equip", "num": [], "item": [], "indexType": "", **grant},
        "textureData": {"iconBg": picture("icon_bg", f"icon_bg_{background}.png" if background else "无"),
                        "icon": picture(*icon.split("/"))}}


def amount(kind, serial, name, amounts, chances=ROLL, pile=None, icon=None, background=None, desc="无", tip=" %d {}",
           width=184, unit=None, **grant):
    """One number is a fixed amount; of several, one is drawn."""
    first, word = KINDS[kind]
    rows = [[amounts, 1]] if isinstance(amounts, int) else [list(row) for row in zip(amounts, chances)]
    if not icon and kind in ("gem", "chip", "ticket"):
        pile = pile or bisect.bisect((PILES if len(rows) == 1 else ROLLED_PILES)[kind], rows[0][0])
        icon = f"icon_reward/icon_{kind}_{int(pile):02}.png"
    tips = [tip.format(unit or word), width, 60] if width else tip
    return template(f"{first}{serial:03}", kind, name, icon or "icon_reward/icon_reward_piece.png", background,
                    desc, tips, num=rows, **grant)


def part(id, name, quality, items, chances, icon="icon_reward/icon_reward_equiprandom.png", desc=None):
    return template(id, "equip", name, icon, quality, desc or name, [f" {name}", 184, 60],
                    item=[list(row) for row in zip(items, chances)])


def master_road():
    pieces = (5, 10, 15, 20, 25, 30, 45, 50, 60, 75, 90, 100, 120, 125, 150, 200, 225, 250, 300, 375, 400, 500, 600, 625,
              800, 1000, 1500, 2500, 4000)
    for serial, n in enumerate(pieces, 1):
        yield amount("piece", serial, f"{n}碎片", n, background=10, desc=f"大师之路通关奖励，必掉{n}碎片", tip=f" {n} 碎片")

    parts = {quality: [f"{quality}050{slot}001" for slot in range(1, 7)] for quality in range(2, 6)}
    for quality, items in parts.items():
        for slot, item in enumerate(items, 1):
            name = f"{COLOURS[quality - 1]}{SLOTS[slot - 1]}（通用）"
            yield part(f"{quality}6107{6 * quality - 6 + slot:03}", name, quality, [item], [1],
                       f"icon_equip/icon_equip_{slot:02}_{quality:02}.png", f"大师之路考核关卡，必掉{name}")
        yield part(f"{quality}6107{29 + quality:03}", f"随机{COLOURS[quality - 1]}装备", quality, items,
                   [.1667] * 4 + [.1666] * 2, desc="橙色装备" if quality == 5 else None)
    yield part("16107035", "随机蓝紫橙装备", 5, parts[3] + parts[4] + parts[5], [.055] * 8 + [.056] * 10)


def cards_and_lives():
    for days in range(1, 8):
        yield amount("vipExperience", days, f"VIP体验卡_{days}", 1, icon="icon_reward/icon_vip_card.png", background=9,
                     width=None, tip=f"您已成为VIP，接下来的{days}天内，每天都可以领取60宝石", indexType="gem", isDaily=True, dailyNum=60,
                     lastingDay=days)
    yield amount("fLife", 1, "一球成名击球机会", 4)
    yield amount("fLife", 2, "一球成名小知识奖励", 2)


def famous_boxes():
    """Four boxes a city. Each holds as many chips as pieces, and from the tenth on tickets."""
    piles = {"chip": "1111111111221222222222232233", "ticket": "1111111112212232233"}
    tickets = rolls("""          1/1/1/2/1 1/1/2/2/1 2/2/2/3/1
                       1/1/1/1/1 1/1/1/2/1 2/2/2/3/1 2/2/3/4/1
                       1/1/1/2/1 1/1/2/3/1 2/2/4/5/1 3/3/5/6/2
                       1/1/2/3/1 2/2/3/4/1 4/4/5/7/2 5/5/6/8/2
                       2/2/3/4/1 3/3/4/6/1 5/5/7/10/2 6/6/9/12/3""")
    for box in range(28):
        place = f"{CITIES[box // 4]}{box % 4 + 1}"
        main = 45 * WORTH[box // 4] * (2, 3, 5, 6)[box % 4] // 4
        rows = [main * 3 // 5, main * 3 // 4, main * 9 // 10, main, main * 11 // 10]
        span = f"{rows[0]}~{rows[4]}"
        yield amount("chip", 1 + box, f"{place}筹码{span}", rows, pile=piles["chip"][box], background=4,
                     desc=f"一球成名宝箱，必掉{span}筹码")
        yield amount("piece", 30 + box, f"{span}碎片", rows, background=4, desc=f"一球成名宝箱，必掉{span}碎片")
        if box >= 9:
            rows = tickets[box - 9]
            yield amount("ticket", box - 8, f"{place}门票", rows, BOX_TICKETS, piles["ticket"][box - 9], background=4,
                         desc=f"一球成名宝箱，必掉{rows[4]}~{rows[3]}门票")


def city_clear():
    gems = [(1,), (1, 2), (1, 2, 3)] + rolls("2/3/4/5/7 7/8/9/10/12 8/10/12/15/18 10/12/15/20/25")
    chances = [(1,), (.75, .25), (.25, .5, .25)] + [ROLL] * 4
    for city, name in enumerate(CITIES):
        yield amount("gem", 1 + city, f"{name}宝石", gems[city], chances[city], background=5, desc=f"{name}通关宝箱，必掉钻石",
                     unit="钻石")


def famous_levels():
    """The levels between the special ones, which are every fourth."""
    for city, worth in enumerate(WORTH):
        for place, factor in enumerate((1, 1, 2, 2, 3, 4, 4, 5, 6, 6, 7, 9)):
            serial, name = 12 * city + place, f"一球成名_{city + 1}_{place // 3 * 4 + place % 3 + 1}"
            yield amount("chip", 64 + serial, f"{name}_筹码", 2 * worth * factor, background=None if serial else 4)
            yield amount("piece", 93 + serial, f"{name}_碎片", worth * factor)


def club_tasks():
    """By city and quality. White and blue pay the same tickets, as do green and purple."""
    tickets = rolls("""1/1/1/2/1 1/1/1/2/1 1/1/1/2/1    2/2/2/3/1 2/2/2/3/1 2/2/2/3/1
                       2/2/2/3/1 2/2/3/4/2 2/2/3/4/2    2/2/3/4/2 4/4/5/7/3 3/3/4/6/2
                       4/4/5/7/3 5/5/7/9/4 4/4/6/8/3    5/5/7/9/4 7/7/10/13/5 6/6/9/12/5
                       6/6/9/12/5 9/9/14/18/7 8/8/12/16/6""")
    fixed_gems = (4, 5, 6), (8, 10, 12), (12, 15, 18), (15, 20, 25), (24, 30, 36), (30, 42, 54), (45, 60, 75)
    rolled_gems = rolls("""3/3/4/6/2 4/4/5/7/3    6/6/8/11/4 7/7/10/13/5    8/8/11/15/6 10/10/15/20/8
                           10/10/15/20/8 13/13/20/26/10    15/15/23/30/12 20/20/29/39/15
                           22/22/33/44/17 29/29/44/58/22    29/29/44/58/22 39/39/58/77/29""")
    for city, worth in enumerate(WORTH):
        chips = [60 * worth, 90 * worth, 120 * worth, 180 * worth, 240 * worth]
        if city == 5:
            chips[1], chips[3] = 720, 1440
        gems = [rolled_gems[2 * city], *fixed_gems[city], rolled_gems[2 * city + 1]]
        for quality, colour in enumerate(COLOURS):
            serial = 5 * city + quality

            def pay(kind, first, unit, amounts, background):
                return amount(kind, first + serial, f"俱乐部_{city + 1}_{colour}_任务_{unit}", amounts, unit=unit,
                              background=background, desc=f"俱乐部{city + 1}{colour}任务,必掉{unit}")

            yield pay("chip", 29, "筹码", chips[quality], quality + 1)
            yield pay("piece", 58, "碎片", chips[quality], quality + 1)
            yield pay("ticket", 20, "门票", tickets[3 * city + (0, 1, 0, 1, 2)[quality]], 4)
            yield pay("gem", 8, "钻石", gems[quality], quality + 1 if quality else 5)


def tasks():
    def pay(kind, first, source, amounts, piles="", **look):
        for place, n in enumerate(amounts):
            word = {"exp": "经验"}.get(kind, KINDS[kind][1])
            yield amount(kind, first + place, f"{source}{word}_{n}", n, pile=piles[place:place + 1], **look)

    main, daily, box = "主线任务", "每日任务", "活跃度宝箱"
    yield from pay("exp", 1, main, (100, 200, 400, 500, 800, 1600, 2400, 2500, 3200, 4800, 5000, 6400, 10000, 15000, 20000,
                                    25000))
    yield from pay("exp", 17, daily, (60, 90, 180, 240, 300, 450))
    yield from pay("chip", 148, main, (100, 200, 400, 500, 800, 1600, 2500, 3200, 4800, 5000, 6400, 10000, 15000, 20000,
                                       25000))
    yield from pay("chip", 163, daily, (60, 90, 120, 180, 240, 300, 450), "1111223")
    for first, look in (177, {"tip": "获取 %d {}", "width": 224}), (227, {}):
        yield from pay("piece", first, main, (50, 100, 200, 400, 800, 1200, 1600), **look)
        yield from pay("piece", first + 7, box, (60, 120, 180, 240, 300), **look)
    yield from pay("gem", 43, main, [50])
    yield from pay("gem", 45, main, [200])
    yield from pay("gem", 46, daily, (5, 10))
    yield from pay("gem", 48, main, (300, 10))
    yield from pay("ticket", 55, daily, [2], "2")


def ladder():
    coin = {"icon": "icon_gamecoin/icon_gamecoin.png", "background": 9}
    for kind, first, most, look in (("coin", 7, 32, coin), ("chip", 220, 40000, {}), ("piece", 239, 20000, {}),
                                    ("gem", 50, 400, {})):
        for place in range(5):
            n = most >> place
            yield amount(kind, first + place, f"天梯奖励{KINDS[kind][1]}_{n}", n, **look)


def templates():
    for source in master_road, cards_and_lives, famous_boxes, city_clear, famous_levels, club_tasks, tasks, ladder:
        for id, drop in source():
            yield "dropTable", id, drop


AMOUNTS = {id: drop["dropData"]["num"][0][0] if drop["dropData"]["num"] else 1 for _, id, drop in templates()}


def reward(id, *drops):
    """What a task or a level pays: drops with the amounts that they show."""
    return "reward", id, {"rewardData": [[drop, AMOUNTS[drop]] for drop in drops]}
