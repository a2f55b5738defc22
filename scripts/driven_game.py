"""What the scripts that play share: a new game in the driver."""
import json, pathlib, subprocess, tempfile

root = pathlib.Path(__file__).resolve().parent.parent
minute, hour = 60, 3600


class Game:
    """Takes the driver's options. A command that is refused ends the script."""

    program = [root / "drive", "--assets", root / "assets"]

    def __init__(self, *options):
        self.options = options

    def __enter__(self):
        self.saves = tempfile.TemporaryDirectory()
        self.driver = subprocess.Popen(
            [*self.program, "--data", self.saves.name, *self.options], text=True, stdin=subprocess.PIPE,
            stdout=subprocess.PIPE)
        return self

    def __exit__(self, *failure):
        self.driver.communicate("quit\n")
        self.saves.cleanup()

    def do(self, command):
        print(command, file=self.driver.stdin, flush=True)
        answer = json.loads(self.driver.stdout.readline())
        if not answer["ok"]:
            raise SystemExit(f"{command}: {answer['error']}")
        return answer

    def now(self):
        """The device's clock, in seconds since 1970."""
        return int(pathlib.Path(self.saves.name, "driver-clock").read_text()) / 1e6

    def world(self):
        """The ordinary one that he was in last."""
        return self.do("state universe")["state"]["latestWorld"]

    def switch_to(self, world):
        self.do(f"console switch-world {world}")
        self.do("run 5")
