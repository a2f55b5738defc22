"""What the scripts that play share: a game in the driver."""
import argparse, datetime, functools, json, pathlib, shutil, subprocess, tempfile, threading

root = pathlib.Path(__file__).resolve().parent.parent
pictures = root / "build" / "failures"
minute, hour = 60, 3600


def words(head):
    """The arguments of a script whose only option is --help, which prints its head."""
    options = argparse.ArgumentParser(
        usage=argparse.SUPPRESS, description=head, formatter_class=argparse.RawDescriptionHelpFormatter
    )
    options.add_argument("words", nargs="*", help=argparse.SUPPRESS)
    return options.parse_args().words


class Failure(SystemExit):
    """Tells what went wrong, when, what was on the screen, and where a picture of it lies."""


@functools.cache
def driver():
    subprocess.run([root / "scripts" / "build", "play", "driver"], check=True)
    return root / "build" / "play" / "bin" / "driver"


class Game:
    """Takes the driver's options, and plays the content of assets/. A command that is refused is a Failure. The game is
    new, or goes on from a copy of the `saves`."""

    content = ["--assets", root / "assets"]
    patience = 10 * minute  # of real time, for one command

    def __init__(self, *options, name="game", tell=print, saves=None):
        self.options, self.name, self.tell, self.origin = options, name, tell, saves

    def __enter__(self):
        self.saves = tempfile.TemporaryDirectory()
        if self.origin:
            shutil.copytree(self.origin, self.saves.name, dirs_exist_ok=True)
        self.log = tempfile.TemporaryFile("w+")
        self.driver = subprocess.Popen(
            [driver(), *self.content, "--data", self.saves.name, *self.options], text=True, stdin=subprocess.PIPE,
            stdout=subprocess.PIPE, stderr=self.log)
        return self

    def __exit__(self, failure, *_):
        try:
            if not failure:
                self.do("quit")
            elif self.driver.poll() is None:
                self.driver.kill()
            self.driver.communicate()
            if not failure and self.driver.returncode:
                self.fail_over("quit")
        finally:
            self.log.close()
            self.saves.cleanup()

    def do(self, command):
        answer = self.ask(command)
        if not answer["ok"]:
            self.fail(f"{command}: {answer['error']}")
        return answer

    def ask(self, command):
        """The same, but it may be refused."""
        alarm = threading.Timer(self.patience, self.driver.kill)
        alarm.start()
        try:
            print(command, file=self.driver.stdin, flush=True)
            return json.loads(self.driver.stdout.readline())
        except (BrokenPipeError, json.JSONDecodeError):
            self.driver.wait()
            self.fail_over(command)
        finally:
            alarm.cancel()

    def fail_over(self, command):
        """The driver is gone, and has left only its log."""
        self.log.seek(0)
        last = "".join(self.log.readlines()[-30:])
        raise Failure(f"{command}: the driver ended with {self.driver.returncode}\n{last}") from None

    def fail(self, why):
        when = datetime.datetime.fromtimestamp(self.now(), datetime.timezone.utc)
        seen = ", ".join(item["key"] for item in self.ask("see").get("items", []))
        pictures.mkdir(parents=True, exist_ok=True)
        picture = pictures / f"{self.name}.png"
        drawn = self.ask(f"picture {picture}")
        raise Failure(f"{why}\n  at {when:%F %T}, when a player could touch: {seen}"
                      f"\n  {picture if drawn['ok'] else drawn['error']}")

    def play(self, seconds, **choices):
        """The sensible player does, and meets no fault. Tells what did not work for him at once."""
        told = "".join(f" {name}={value}" for name, value in choices.items())
        played = self.do(f"play {seconds}{told}")
        for mishap in played["mishaps"]:
            self.tell(f"mishap: {mishap}")
        self.look_for_faults()
        return played

    def look_for_faults(self, where="the game"):
        if faults := self.do("faults")["faults"]:
            self.fail(f"{where} has faults: " + "; ".join(faults))

    def now(self):
        """The device's clock, in seconds since 1970."""
        return int(pathlib.Path(self.saves.name, "driver-clock").read_text()) / 1e6

    def world(self):
        """The ordinary one that he was in last."""
        return self.do("state universe")["state"]["latestWorld"]

    def switch_to(self, world):
        self.do(f"console switch-world {world}")
        self.do("run 5")


class ReleasedGame(Game):
    """Plays the packed content, as players get it."""

    content = []


def write_balance(name, table):
    """In place of what docs/balance.md has between its marks for this name."""
    page, begin, end = root / "docs" / "balance.md", f"<!-- {name} -->\n", f"<!-- /{name} -->"
    text = page.read_text()
    page.write_text(text[: text.index(begin) + len(begin)] + table + text[text.index(end) :])
