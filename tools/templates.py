"""Templates that follow rules, written as records."""
import cards
import clubs
import drops
import famous
import ladder
import loading
import master
import shop
import tasks


def record(value):
    if isinstance(value, dict):
        return "{" + ",".join(f"{key}={record(item)}" for key, item in value.items()) + "}"
    if isinstance(value, (list, tuple)):
        return "{" + ",".join(map(record, value)) + "}"
    return '"' + value.replace("\n", "\\n") + '"' if isinstance(value, str) else str(value).lower()


def place(family, id):
    # The lists of what the game offers lie apart.
    return f"global/idIndex/{id}" if family == "idIndex" else f"{family}/{family}_{id}"


def jobs(target):
    """One for each module, which makes all of its files."""
    for module in cards, clubs, drops, famous, ladder, loading, master, shop, tasks:
        files = {f"data/templateData/{place(family, id)}.rec": f"return {record(template)}\n"
                 for family, id, template in module.templates()}

        def write(files=files):
            for file, text in files.items():
                (target / file).write_text(text)

        yield list(files), "".join(files.values()), write
