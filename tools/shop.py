"""The goods of the shop, and the voice packs that it sells."""
import pathlib
import re

from drops import templates as drops

CARD = "11602001"
# What is offered in turn, for a day each: name, price, and the drop that pays it.
GOODS = (("碎片", "chip", 500, "46104008"), ("碎片", "chip", 950, "46104012"), ("碎片", "gem", 20, "46104016"),
         ("碎片", "gem", 45, "46104022"), ("碎片", "gem", 10, "46104012"), ("绿色配件", "chip", 800, "26107031"),
         ("蓝色配件", "gem", 15, "36107032"), ("紫色配件", "gem", 60, "46107033"), ("橙色配件", "gem", 240, "56107034"),
         ("蓝色大轮", "gem", 20, "36107013"), ("蓝色皮头", "gem", 20, "36107018"), ("紫色先角", "gem", 80, "46107023"))
PACKS = pathlib.Path(__file__).resolve().parent.parent / "data/templateData/talkPack"
PACK_PRICE = 60


def item(id, name, price, num, source, desc="", **texture):
    return "shopItem", id, {"basicData": {"id": id, "name": name, "desc": desc, "price": price},
                            "goodsData": {"num": num, "item": [[source]]}, "textureData": texture}


def templates():
    drop = {id: template for _, id, template in drops()}
    for serial, (name, currency, amount, source) in enumerate(GOODS, 1):
        rows = drop[source]["dropData"]["num"]
        yield item(f"11601{serial:03}", name, [currency, amount], rows[0][0] if rows else 1, source,
                   **drop[source]["textureData"])
    yield "idIndex", "shopItem", [[f"11601{serial:03}"] for serial, _ in enumerate(GOODS, 1)]
    # A VIP gets 60 gems a day: a week must cost more than those.
    yield item(CARD, "天VIP", ["gem", 450], 7, "16113007",
               icon={"path": "res://ani/asset/dynamic/img/icon_reward/", "image": "", "sprite": ["icon_month_card.png"]})
    packs = sorted(PACKS.glob("*.rec"))
    for pack, file in enumerate(packs, 1):
        name = re.search(r'\bname *= *"([^"]+)"', file.read_text())[1]
        yield item(f"11603{pack:03}", name, ["gem", PACK_PRICE], 1, file.stem.removeprefix("talkPack_"),
                   text={"path": "res://ani/asset/general/spi/talk_01.plist", "image": "", "sprite": [f"text_talk_{pack:02}.png"]})
    yield "idIndex", "shopItemTalk", [[f"11603{pack:03}"] for pack, _ in enumerate(packs, 1)]
