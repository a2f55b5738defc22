"""house.py SOURCE BUILD: keeps the order of the house (docs/architecture.md). Names every fault with file and line."""

import os
import re
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from fnmatch import fnmatch
from pathlib import Path

source, build = Path(sys.argv[1]), Path(sys.argv[2])
faults = []

# Folders may use their own floor and those below.
FLOORS = [["kernel"], ["engine", "services"], ["foundation", "flow"], ["game"], ["app", "benches"]]

# The game's subsystems, the lowest first: each may use those before it.
GAME = """
data ab_tests world_core localisation economy agents presentation world_map decoration production boosts shop missions
content events online leaderboard service_sim visitors screens startup settings tutorials universe composition
""".split()

# Libraries whose headers cost much compile time, and the sources that may include them (no header may).
HEAVY = {
    "SDL": ["engine/*", "app/*"],
    "epoxy/": ["engine/*", "benches/*"],
    "png.h": ["engine/gpu/*"],
    "ft2build.h": ["engine/paint/*"],
    "hb": ["engine/paint/*"],
    "AL/": ["engine/sound/*"],
    "rapidjson/": ["kernel/json*.cpp"],
    "pcre2.h": ["flow/patterns/pattern.cpp"],
    "sqlite3.h": ["engine/device/*", "services/*"],
    "openssl/": ["foundation/files/crypto.cpp", "services/*"],
    "curl/": ["services/*"],
}

MACHINE_PATH = re.compile(r"(?<![\w.}/~-])/(home|Users|root|work|tmp|mnt|media)/\w")


def fault(path, line, text):
    faults.append(f"{path.relative_to(source)}:{line}: {text}")


def files(folders, *endings):
    for folder in folders:
        for path in sorted((source / folder).rglob("*")):
            if path.is_file() and (not endings or path.suffix in endings):
                yield path


def floor(folder):
    top = folder.split("/")[0]
    return next(number for number, names in enumerate(FLOORS) if top in names)


def check_floors(uses):
    for folder, used in uses.items():
        for other in used:
            if floor(other) > floor(folder):
                faults.append(f"src/{folder}/CMakeLists.txt: uses {other}, which lies on a higher floor")


def subsystem(folder):
    top, *below = folder.split("/")
    return below[0] if top == "game" else None


def is_screens(folder):
    return subsystem(folder) and "ui" in folder.split("/")


def check_game(uses):
    known = [folder for folder in filter(subsystem, uses) if subsystem(folder) in GAME]
    for folder in set(filter(subsystem, uses)) - set(known):
        faults.append(f"src/{folder}: {subsystem(folder)} has no place among the subsystems (GAME in tests/house/house.py)")
    for folder in known:
        where = f"src/{folder}/CMakeLists.txt"
        for other in (other for other in uses[folder] if other in known):
            if GAME.index(subsystem(other)) > GAME.index(subsystem(folder)):
                faults.append(f"{where}: uses {other}, a subsystem above it (GAME in tests/house/house.py). Let "
                              "world_core/interfaces/ say what is asked of it, or move what both need below")
            if is_screens(other) and not is_screens(folder) and subsystem(other) == subsystem(folder):
                faults.append(f"{where}: uses {other}, but rules know nothing of their screens")


def check_circles(uses):
    done = set()

    def visit(folder, way):
        if folder in way:
            circle = " -> ".join([*way[way.index(folder) :], folder])
            faults.append(f"src/{way[-1]}/CMakeLists.txt: closes a circle: {circle}")
        elif folder not in done:
            for other in uses[folder]:
                visit(other, [*way, folder])
            done.add(folder)

    for folder in uses:
        visit(folder, [])


def closure(folder, uses):
    found, open_ = set(), [folder]
    while open_:
        folder = open_.pop()
        if folder not in found:
            found.add(folder)
            open_ += uses[folder]
    return found


def folder_of(place, uses):
    """The declared folder that a path below src/ or tests/ belongs to."""
    return next((str(parent) for parent in Path(place).parents if str(parent) in uses), None)


def check_includes(uses):
    reach = {folder: closure(folder, uses) for folder in uses}
    for path in files(["src", "tests", "benches"], ".hpp", ".cpp"):
        place = re.sub(r"^(src|tests)/", "", str(path.relative_to(source)))
        # The game's tests have all that the driver has.
        here = "app/driver" if path.is_relative_to(source / "tests/game") else folder_of(place, uses)
        for number, line in enumerate(path.read_text().splitlines(), 1):
            match = re.match(r'\s*#\s*include\s*[<"]([^>"]+)', line)
            if not match:
                continue
            included = match[1]
            if here and (source / "src" / included).exists():
                there = folder_of(included, uses)
                if included.endswith("/forward.hpp"):  # serves all folders below it
                    there = str(Path(included).parent)
                    is_used = any(Path(folder).is_relative_to(there) for folder in reach[here])
                else:
                    is_used = there in reach[here]
                if not is_used:
                    fault(path, number, f"includes {included}, but {here} does not use {there} (see its CMakeLists.txt)")
            for heavy, allowed in HEAVY.items():
                if included.startswith(heavy):
                    if path.suffix == ".hpp":
                        fault(path, number, f"a header must not include <{included}>: everybody would compile it")
                    elif not any(fnmatch(place, pattern) for pattern in allowed):
                        fault(path, number, f"<{included}> is only for {', '.join(allowed)} (HEAVY in tests/house/house.py)")


def check_format():
    paths = [str(path) for path in files(["src", "tests", "benches"], ".hpp", ".cpp")]
    share = os.cpu_count() or 1

    def unformatted(some):
        command = ["clang-format-19", "--dry-run", "-Werror", *some]
        return subprocess.run(command, stderr=subprocess.PIPE, text=True).stderr

    with ThreadPoolExecutor(share) as pool:
        output = "".join(pool.map(unformatted, filter(None, (paths[i::share] for i in range(share)))))
    first = {}
    for path, line in re.findall(r"^(.+?):(\d+):\d+: error", output, re.MULTILINE):
        first.setdefault(path, line)
    for path, line in first.items():
        fault(Path(path), line, "is not formatted: run clang-format-19 -i on it")


def check_needs():
    """A bare pointer to what content may lack ends the game; need<T>() and Ref() throw."""
    inner = r"\((?:[^()]|\((?:[^()]|\(\))*\))*\)"
    bare = re.compile(
        rf"""(?:\.|->)(?:(?:get|getBelow|getAbove)<[\w:]+>\(\)|find\("[^"]*"\))->(?!second)|Rectangle::of{inner}->"""
    )
    for path in files(["src/engine", "src/flow", "src/foundation", "src/game"], ".cpp"):
        for number, line in enumerate(path.read_text().splitlines(), 1):
            if bare.search(line) and not line.lstrip().startswith("//"):
                fault(path, number, "relies on content that may be broken: use need<T>() of engine/scene/need.hpp, or Ref(...)")


def check_text_keys():
    """Those that sources give to labels as they stand. The checker reads those of prefabs."""
    tables = source / "assets/texts/en"
    known = set()
    for path in tables.rglob("*.json"):
        table = path.relative_to(tables).parts[0].removesuffix(".json")
        known |= {f"{table}/{key}" for key in re.findall(r'"([^"]+)"\s*:', path.read_text())}
    for path in files(["src"], ".cpp"):
        text = path.read_text()
        for match in re.finditer(r'setKey\(\s*"([^"]+/[^"]+)"[,)]', text):
            if match[1] not in known and not match[1].startswith("World/"):
                fault(path, text.count("\n", 0, match.start()) + 1, f'there is no text "{match[1]}"')


def check_machine_paths():
    texts = [path for path in source.iterdir() if path.is_file() and path.name != ".git"]
    for path in [*texts, *files(["src", "tests", "benches", "assets", "docs", "cmake", "scripts", ".ci"])]:
        for number, line in enumerate(path.read_bytes().splitlines(), 1):
            match = MACHINE_PATH.search(line.decode(errors="replace"))
            if match:
                fault(path, number, f"{match[0]}... is a path of one machine")


lines = [line.split() for line in (build / "folders.txt").read_text().splitlines()]
uses = {folder: used for folder, *used in lines}
check_floors(uses)
check_game(uses)
check_circles(uses)
check_includes(uses)
check_format()
check_needs()
check_text_keys()
check_machine_paths()
print("\n".join(faults) or f"{len(uses)} folders in order")
sys.exit(bool(faults))
