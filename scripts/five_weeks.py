"""Five weeks in which the rushes, the weekend's offer and the event world all have to keep their times. Summer time
begins in the third.

The times are written here a second time on purpose: the game is held against them, not against its own data.
"""
import datetime, re, zoneinfo

from driven_game import hour, minute

zone = zoneinfo.ZoneInfo("Europe/Berlin")
monday, weeks = datetime.datetime(2026, 3, 9, tzinfo=zone), 5
mon, tue, wed, thu, fri, sat, sun, next_mon = range(0, 8 * 24, 24)
rushes = {"CustomerRush": (mon + 9, tue + 21), "CutRush": (wed + 9, thu + 21), "CookRush": (fri + 9, sun + 21)}
weekend = fri + 18, next_mon + 6
event_world, event_level = "PRWorld", 7
cycle = ["Idle", "SilentTimer", "VisibleTimer", "Active", "CollectRewards", "Idle"]
lasts = {"SilentTimer": hour, "VisibleTimer": 24 * hour, "Active": 48 * hour}
between_looks = 2 * minute
slack = 90  # seconds: the console tells whole minutes, and a start takes a moment
options = "--zone", zone.key, "--now", f"{monday:%F} 09:00:00"


def local(time):
    return f"{datetime.datetime.fromtimestamp(time, zone):%a %d %b %H:%M}"


def windows(hours):
    """When it opens and closes in each week, by the clock on the wall."""
    return [[(monday + datetime.timedelta(weeks=week, hours=edge)).timestamp() for edge in hours]
            for week in range(weeks + 1)]


def closing(hours, now):
    """Of the window that is open, if one is."""
    return next((end for begin, end in windows(hours) if begin <= now < end), None)


class Witness:
    """Looks at the game now and then, and tells what is news."""

    def __init__(self, game):
        self.game, self.now = game, game.now()

    def tell(self, news):
        self.game.tell(f"{local(self.now)}  {news}")

    def expect(self, is_so, complaint):
        if not is_so:
            self.game.fail(complaint)

    def console(self, operation):
        return self.game.do(f"console {operation}")["lines"]


class Calendar(Witness):
    edges = sorted(edge for hours in [*rushes.values(), weekend] for window in windows(hours) for edge in window)

    def __init__(self, game):
        super().__init__(game)
        self.runs, self.scored = set(), set()

    def look(self):
        self.now = self.game.now()
        if any(0 <= self.now - edge < 10 for edge in self.edges):
            return
        told = [re.fullmatch(r"(\w+): (\d+) points, (\d+) minutes left", line) for line in self.console("rushes")]
        running = {one[1]: (int(one[2]), self.now + int(one[3]) * minute) for one in told}
        for name, hours in rushes.items():
            end = closing(hours, self.now)
            self.expect((name in running) == bool(end), f"{name} {'does not run' if end else 'runs'}")
            if end and name in running:
                points, told_end = running[name]
                self.expect(abs(told_end - end) < slack, f"{name} ends {local(told_end)}, not {local(end)}")
                self.note(name, end)
                if points:
                    self.scored.add(name)
        end = closing(weekend, self.now)
        is_offered = "Weekend Offered" in self.console("offers")
        self.expect(is_offered == bool(end), f"the weekend's offer {'is missing' if end else 'stands'}")
        if end and is_offered:
            self.note("the weekend's offer", end)

    def note(self, name, end):
        if (name, end) not in self.runs:
            self.runs.add((name, end))
            self.tell(f"{name}, until {local(end)}")

    def conclude(self):
        self.expect(self.scored == set(rushes), f"he never scored in {set(rushes) - self.scored}")


class EventWorld(Witness):
    """Each state has its whole time from the moment it starts, and none starts while the player is away."""

    def __init__(self, game):
        super().__init__(game)
        self.step, self.due = 0, None

    def look(self, arrival):
        before, self.now = self.now, self.game.now()
        state, minutes = re.fullmatch(rf"{event_world} (\w+) (\d+) min", self.console("event-worlds")[0]).groups()
        due = self.now + int(minutes) * minute if state in lasts else None
        if self.step == 0:
            level = self.game.do("state world")["state"]["level"]
            self.expect((state != "Idle") == (level >= event_level), f"{event_world} is {state} at level {level}")
        if state == cycle[self.step]:
            if due:
                self.expect(abs(due - self.due) < slack, f"{state} now ends {local(due)}, not {local(self.due)}")
                self.expect(self.now < self.due + slack, f"{state} outlasts {local(self.due)}")
            return

        if cycle[self.step] == "Active" and state == "Idle":  # he has collected already
            self.step += 1
        self.step += 1
        self.expect(cycle[self.step : self.step + 1] == [state], f"{state} comes out of turn")
        self.tell(f"{event_world} is {state}" + (f", until {local(due)}" if due else ""))
        if self.due:
            self.expect(self.now > self.due - slack, f"{state} comes before {local(self.due)}")
        if due:
            earliest, latest = [max(self.due, arrival)] * 2 if self.due else (max(before, arrival), self.now)
            start = due - lasts[state]
            self.expect(earliest - slack < start < latest + slack, f"{state} counts from {local(start)}")
        self.due = due

    def conclude(self):
        self.expect(self.step == len(cycle) - 1, f"{event_world} never got beyond {cycle[self.step]}")
        steps = self.game.do("state universe")["state"]["persistentEventWorldData"][0]["thresholds"]
        reached = [step["threshold"] for step in steps if step["thresholdSurpassed"]]
        paid = [step["threshold"] for step in steps if step["freeRewardIsClaimed"]]
        self.tell(f"of the pass he has reached {reached}")
        self.expect(reached and paid == reached, f"he was paid for {paid}")


def absence(dice, now, edges):
    """Mostly some hours, and seldom days. At times he is back just before an edge, to see it pass."""
    hours = dice.choices([(0.1, 8), (8, 30), (30, 80)], [14, 5, 1])[0]
    back = now + dice.uniform(*hours) * hour
    missed = [edge - minute for edge in edges if edge and now + minute < edge - minute < back]
    return int((dice.choice(missed) if missed and dice.random() < 0.3 else back) - now)


def play(game, dice):
    """In visits and absences of random length."""
    game.do("run 1")
    calendar, event, player = Calendar(game), EventWorld(game), Witness(game)
    end, visits = game.now() + weeks * 7 * 24 * hour, 0
    while (arrival := game.now()) < end:
        for _ in range(dice.randint(1, 6) if visits else 15):
            played = game.play(between_looks)
            player.now = game.now()
            for deed in played["deeds"]:
                if re.search("rush|reward[s ]|travel", deed["what"]):
                    player.tell(deed["what"])
            calendar.look()
            event.look(arrival)
        visits += 1
        game.do(f"{dice.choice(['away', 'put-away', 'sleep'])} {absence(dice, game.now(), [*calendar.edges, event.due])}")
    calendar.conclude()
    event.conclude()
    game.tell(f"{visits} visits, {len(calendar.runs)} rushes and weekends")
