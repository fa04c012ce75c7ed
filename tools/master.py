"""The master road: its cities, its levels, and what they pay."""
import pathlib
import re

from drops import AMOUNTS, CITIES, master_road, reward

MAPS = pathlib.Path(__file__).resolve().parent.parent / "data/templateData/map"
RINGS = ("12501001", 12), ("12502001", 15), ("12503001", 9)  # by city, with the medals that each asks for
LEVELS = 21
EXAMS = {19: "初考", 20: "中考", 21: "终考"}
K_CITY, K_LEVELS = 6, 3  # the city of the K-ball levels

RULES = ("|cfffbe7ae怎样过关：\n|cfff4efe3  ●每一步只打一杆，第一杆有箭头带路\n|cfff4efe3  ●把目标球打进没有打叉的袋口\n"
         "|cfff4efe3  ●让母球停进光环，越靠中心分越高\n|cfffbe7ae\n|cfffbe7ae奖励：\n|cfff4efe3  ●拿到2颗星，得到关卡奖励\n"
         "|cfff4efe3  ●每一步都停在光环中心，得到奖牌\n|cfff4efe3  ●集齐{medals}枚奖牌，得到这座城市的戒指")

# Pieces rise every three levels, by five times these.
PIECES = 1, 3, 5
PIECE_DROPS = {AMOUNTS[drop]: drop for drop, _ in master_road() if drop.startswith("46104")}


def pays(city, level):
    """An exam gives two parts of a cue, better ones in each city."""
    if level not in EXAMS:
        return [PIECE_DROPS[5 * PIECES[city - 1] * ((level + 2) // 3)]]
    quality = city + 1
    return [f"{quality}6107{6 * quality - 6 + slot:03}" for slot in (2 * level - 37, 2 * level - 36)]


def stage(city, level, title, price, rewards):
    """The level's map tells what it teaches."""
    id, map = f"108{city:02}{level:03}", f"1151{city}{level:03}"
    file = MAPS / f"map_{map}.rec"
    taught = re.search(r'\bname *= *"([^"]+)"', file.read_text()) if file.exists() else None
    name = f"{title} {taught[1]}" if taught else title
    return "masterStage", id, {"basicData": {"id": id, "name": name, "price": price},
                               "linkData": {"mapId": [[map]]},
                               "targetData": {"target_2": {"reward": [{"rewardId": reward} for reward in rewards]}}}


def templates():
    for city, (ring, medals) in enumerate(RINGS, 1):
        id, name = f"113{city:02}001", CITIES[city - 1]
        yield "master", id, {"basicData": {"id": id, "name": name, "desc": RULES.replace("{medals}", str(medals))},
                             "targetData": {"target_1": {"reward": [{"rewardId": ring}], "perfectNum": medals}}}
        for level in range(1, LEVELS + 1):
            exam = EXAMS.get(level)
            price = ["gem", 20 * city] if exam else ["chip", 1000 * city]
            paid = f"16001{city}{level:02}"
            yield stage(city, level, exam or f"第{level}关", price, [paid])
            yield reward(paid, *pays(city, level))
    for level in range(1, K_LEVELS + 1):
        yield stage(K_CITY, level, f"K球{level}", ["chip", 1000 * K_CITY], [])
