"""The cities of the famous mode and their treasure boxes."""
from drops import CITIES

RULES = ("|cffffffff基本规则：\n|cff6380fe  ●每座城市16关，每4关装满一个宝箱\n|cff6380fe  ●连续进球，得分越来越高\n"
         "|cff6380fe  ●没进球要损失一次机会")
# A level's three stars need these scores in the first city; each further city asks for a fifth more.
STARS = 300, 450, 600


def templates():
    for city, name in enumerate(CITIES, 1):
        boxes = [f"110{city:02}{box:03}" for box in range(1, 5)]
        id = f"109{city:02}017"
        yield "famous", id, {"basicData": {"id": id, "name": name, "desc": RULES}, "linkData": {"famousBox": boxes}}

        # Four levels fill a box. The special level of the last one wants three boxes that were full.
        stars = [4 * score * (4 + city) // 5 for score in STARS]
        targets = {f"target_{star}": {"score": score} for star, score in enumerate(stars, 1)}
        targets["target_special"] = {"score": 3 * stars[-1]}
        for box in boxes:
            yield "famousBox", box, {"basicData": {"id": box}, "targetData": targets}
