"""Plays the economy as it is: 500 people start together, race each other for a year and spend what they earn.

Prints when each kind of player reaches what, how much of the collection they have after a season and a year, and their
coins after the year; then the checks. A failed check makes the exit code 1.

Simplified: materials count in common ones, at the scraps' rate. Whoever waits races together, whatever their trophies,
as on a small server. Once the passes are through they come again, with coins for what a player already has.

What the servers decide stands in content/server/numbers.json, what there is in the catalogues of content/data, and
what clients and servers reckon with in Constants.h and Constants.cpp: each is read from there.
"""
import functools
import json
import math
import random
import re
import sys
from bisect import bisect
from collections import Counter
from datetime import date
from pathlib import Path
from statistics import median

ROOT = Path(__file__).resolve().parents[2]
CONSTANTS = "".join((ROOT / "src/shared/records" / name).read_text(encoding="utf-8") for name in ("Constants.h", "Constants.cpp"))
RARITIES = "COMMON", "RARE", "EPIC"


def read(path):
    return json.loads((ROOT / "content" / path).read_text(encoding="utf-8"))


@functools.cache
def constant(name):
    """A number, or one for each rarity."""
    number, rarities = re.search(rf"\b{name}(?: = ([\d.]+)|{{([^}}]*)}})", CONSTANTS).groups()
    return float(number) if number else dict(zip(RARITIES, map(float, re.findall(r"[\d.]+", rarities))))


def things(catalogue, having=None):
    return [thing for part in catalogue.values() for thing in part if thing["id"] != "default" and (not having or thing.get(having))]


N = read("server/numbers.json")
RACE, SHOP, BOXES = N["mainRace"], N["shop"], N["boxes"]["kinds"]
PASSES, ROAD, UPGRADES = read("data/passes.json"), read("data/trophyRoad.json")["rewards"], read("data/scienceUpgrades.json")["all"]
SKINS, BLUEPRINTS, MATERIALS = read("data/skins.json"), read("data/blueprints.json"), read("data/materials.json")
IN_BOXES = {rarity: [thing["id"] for thing in things({rarity: part}, "boxEnabled")] for rarity, part in BLUEPRINTS.items()}
RARITY = {thing["id"]: rarity for catalogue in (SKINS, BLUEPRINTS, MATERIALS) for rarity, part in catalogue.items() for thing in part}
WORTH = {rarity: round(1 / rate) for rarity, rate in constant("MATERIAL_DROP_RATES").items()}  # in common materials
CONVERTED = {kind: int(coins) for kind, coins in re.findall(r"{RewardItemType::(\w+), (\d+)}", CONSTANTS)}
END_REWARD = re.search(r"PASS_END_REWARD{\.type = ClaimableRewardType::(\w+)", CONSTANTS)[1]
BEGINS = {league: int(trophies) for league, trophies in re.findall(r'{"(\w+)", (\d+)}', CONSTANTS.split("CLUB_LEAGUES{")[0])}
LEAGUES = RACE["leagues"]
THRESHOLDS = [BEGINS[league["id"]] for league in LEAGUES]
COLLECTION = {(kind, thing["id"]) for kind, name in (("GLIDER_SKIN", "gliderSkins"), ("HOOK_SKIN", "hookSkins"), ("PLAYER_ICON", "playerIcons"))
              for thing in things(read(f"data/{name}.json"))}
COLLECTION |= {("EMOTE", id) for id in N["emotes"]}
COLLECTION |= {("SKIN", thing["id"]) for thing in things(SKINS)} | {("TRAIL", thing["id"]) for thing in things(BLUEPRINTS)}
SALES = [("DIAMONDS", kind, id, price) for kind, prices in SHOP["skinOffers"]["prices"].items() for id, price in prices.items()]
SALES += [(currency, "SKIN", thing["id"], constant(prices)[RARITY[thing["id"]]])
          for currency, flag, prices in (("STARS", "starShopEnabled", "SHOP_SKIN_STAR_PRICES"),
                                         ("PLATINUM_TROPHIES", "platinumShopEnabled", "SHOP_SKIN_PLATINUM_PRICES"))
          for thing in things(SKINS, flag)]
EVENTS = [(date.fromisoformat("2027-" + event["starts"]).timetuple().tm_yday - 1, event) for event in N["events"].values()]
PORTAL_DAY = date.fromisoformat("2027-" + N["secretSkin"]["starts"]).timetuple().tm_yday - 1

PLAYERS, DAYS, SEASON, ROUNDS = 500, 365, N["season"]["days"], 48  # a round: 2.5 minutes in which people race
KINDS = {"10 minutes a day": (4, 200, 10), "30 minutes a day": (12, 200, 30), "2 hours a day": (48, 240, 60)}
SHARES = (6, 3, 1)  # of the kinds; each has its races, usable tokens and materials given to club mates a day
MEDALS = {"weak": 2, "average": 3, "strong": 4}  # the best that they win: silver, gold, author
INGREDIENT_COINS = {"COMMON": 0, "RARE": 200, "EPIC": 1000}  # for the simpler trails that a recipe asks for


CRAFTING = {"coins": constant("CRAFTING_COST"), "materials": constant("REFERENCE_TRAIL_MATERIAL_COSTS")}


def needed(kind, level):
    """The experience that passes a level."""
    return min(constant(f"{kind}_START_VALUE") + constant(f"{kind}_INCREMENT") * (level - 1), constant(f"{kind}_CAP"))


def draw(lines):
    return random.choices(lines, [line["chance"] for line in lines])[0]


class Player:
    def __init__(self):
        self.skill = random.gauss(0, 1)
        self.strength = "weak" if self.skill < -0.67 else "strong" if self.skill > 0.67 else "average"
        self.kind = random.choices(list(KINDS), SHARES)[0]
        self.races, self.usable_tokens, self.donation = KINDS[self.kind]
        start = N["newPlayer"]
        self.purse = Counter(COINS=start["coins"], DIAMONDS=start["diamonds"], TOKEN_DOUBLERS=start["tokenDoublers"],
                             MATERIAL=sum(start["materials"].values()))
        self.trophies = self.league = self.road = self.xp = self.science_xp = self.today = self.news = 0
        self.level, self.science_level = start["level"], start["scienceLevel"]
        self.places, self.bought, self.recipes = Counter(), Counter(), []
        self.wishes = random.sample(SALES, len(SALES))
        self.first, self.waits = {}, [(0, 0)]  # the day on which each thing was reached, and the days without any before it

    def reach(self, what):
        if what not in self.first:
            self.first[what] = self.today
            self.waits.append((self.today, self.today - self.news))
            self.news = self.today

    def give(self, kind, sub=None, amount=1, rarity=None):
        if kind in BOXES:
            for i in range(amount * BOXES[kind]["draws"]):
                last = "lastDraw" in BOXES[kind] and i % BOXES[kind]["draws"] == 0
                line = BOXES[kind]["lastDraw"] if last else draw(BOXES[kind]["chances"])
                self.give(line["type"], None, random.randint(line.get("from", 1), line.get("to", 1)), line.get("rarity"))
        elif kind in ("MATERIAL", "CHOOSABLE_MATERIAL"):
            self.purse["MATERIAL"] += amount * WORTH[rarity or RARITY.get(sub, "COMMON")]
        elif kind == "FEATURE":
            self.reach(sub)
        elif kind == "BLUEPRINT_FROM_RARITY" or kind == "BLUEPRINT" and rarity:
            unknown = set(IN_BOXES[rarity or sub]) - set(self.recipes)
            instead = N["boxes"]["whenAllBlueprintsOwned"][rarity or sub]
            if unknown:
                self.give("BLUEPRINT", random.choice(sorted(unknown)))
            elif instead == "COINS":
                self.purse["COINS"] += CONVERTED["BLUEPRINT"]
            else:
                self.give("BLUEPRINT", None, 1, instead)
        elif sub is None:
            self.purse[kind] += amount
        elif (kind, sub) in self.first:
            self.purse["COINS"] += CONVERTED[kind]
        else:
            self.reach((kind, sub))
            if kind == "BLUEPRINT":
                self.recipes = sorted(self.recipes + [sub], key=lambda id: WORTH[RARITY[id]])
            if kind == "SKIN" and RARITY[sub] == "EPIC":
                self.reach("epic skin")

    def grant(self, reward):
        self.give(reward["type"], reward.get("subType"), reward["amount"], reward.get("rarity"))

    def live(self, day):
        """What the day's races pay, and what the player does with it."""
        self.today, level = day, self.level
        refill = constant("TOKEN_LIMIT") if day % (N["tokens"]["refillEveryHours"] // 24) == 0 else 0
        tokens = min(self.usable_tokens + refill, sum(self.places[i] * paid for i, paid in enumerate(RACE["tokensByPlace"])))
        self.xp += sum(self.places[i] * paid for i, paid in enumerate(RACE["xpByPlace"]))
        if "CLUBS" in self.first:  # the materials given come back from the others
            self.purse["COINS"] += self.donation * constant("CLUB_MATERIAL_DONATION_COINS")
            self.xp += self.donation * constant("CLUB_MATERIAL_DONATION_XP")
        while self.xp >= (need := needed("XP_PER_LEVEL", self.level)):
            self.xp, self.level = self.xp - need, self.level + 1
        tokens += (self.level - level) * constant("TOKENS_FOR_LEVEL_UP")
        while self.league + 1 < len(LEAGUES) and self.trophies >= THRESHOLDS[self.league + 1]:
            self.league, tokens = self.league + 1, tokens + RACE["tokensForNewLeague"]
            self.reach(LEAGUES[self.league]["id"])
        doubled = min(tokens, self.purse["TOKEN_DOUBLERS"])
        self.purse.update(TOKENS=tokens + doubled, TOKEN_DOUBLERS=-doubled)
        while self.road < len(ROAD) and self.trophies >= ROAD[self.road]["trophies"]:
            self.grant(ROAD[self.road]["reward"])
            self.road += 1
        self.climb_pass(day)
        self.grant(draw(SHOP["dailyOffers"]["slots"][0])["reward"])
        medals = [N["medals"]["official"]] * (day < 12) + [N["medals"]["daily"]] * (self.races > 4 or day % 3 == 0)
        for rewards in medals:
            for reward in list(rewards.values())[:MEDALS[self.strength]]:
                self.grant(reward)
        self.visit_event(day)
        if day == PORTAL_DAY and self.races > 12 and "HARD_LEVELS" in self.first:  # it takes friends, and a search
            self.grant(N["secretSkin"]["reward"])
        for currency in ("DIAMONDS", "STARS", "PLATINUM_TROPHIES"):  # everybody saves for one thing after another
            wish = next((sale for sale in self.wishes if sale[0] == currency and sale[1:3] not in self.first), None)
            if wish and self.purse[currency] >= wish[3]:
                self.purse[currency] -= wish[3]
                self.give(*wish[1:3])
        self.craft()
        self.places.clear()

    def climb_pass(self, day):
        steps = PASSES[str(day // SEASON % len(PASSES) + 1)]["steps"]
        if day % SEASON == 0:
            self.step, self.skips = -1, constant("SKIP_PASS_STEP_FREE_COUNT")
            self.purse["TOKENS"] *= day == 0
        while self.step + 1 < len(steps):
            cost = steps[self.step + 1]["tokens"]
            if self.purse["TOKENS"] >= cost:
                self.purse["TOKENS"] -= cost
            elif self.step + 1 + self.skips >= len(steps):  # skips are kept for the last steps, the dearest
                self.skips -= 1
            else:
                return
            self.step += 1
            self.grant(steps[self.step]["freeReward"])
            self.grant(steps[self.step]["paidReward"])
        self.reach(f"pass {day // SEASON + 1}")
        self.give(END_REWARD, None, int(self.purse["TOKENS"] // constant("PASS_END_REWARD_TOKENS")))
        self.purse["TOKENS"] %= constant("PASS_END_REWARD_TOKENS")

    def visit_event(self, day):
        for start, event in EVENTS:
            if 0 <= day - start < event["days"]:
                currency = event["currency"]
                self.purse[currency] += self.races // 2  # every other race carries one
                for i, offer in enumerate(event["shop"]["offers"]):
                    if offer["currency"] == currency and self.bought[currency, i] < offer["maxClaimCount"]:
                        if self.purse[currency] < offer["price"]:
                            break
                        self.purse[currency] -= offer["price"]
                        self.bought[currency, i] += 1
                        self.give(offer["claimableRewardType"], offer.get("subType"), offer["amount"])

    def craft(self):
        """One trail a day at most: the simplest that is missing; with all of them made, the last again for its experience."""
        for id in ([id for id in self.recipes if ("TRAIL", id) not in self.first] or self.recipes[-1:])[:1]:
            rarity = RARITY[id]
            coins, materials = CRAFTING["coins"][rarity] + INGREDIENT_COINS[rarity], CRAFTING["materials"][rarity]
            for (offer,) in SHOP["dailyOffers"]["slots"][1:4]:
                if self.purse["MATERIAL"] < materials and self.purse["COINS"] >= coins + offer["price"]:
                    self.purse["COINS"] -= offer["price"]
                    self.grant(offer["reward"])
            if self.purse["COINS"] >= coins and self.purse["MATERIAL"] >= materials:
                self.purse.update(COINS=-coins, MATERIAL=-materials)
                self.reach("first trail")
                self.reach(("TRAIL", id))
                self.science_xp += math.ceil(5 * math.ceil(materials * constant("SCIENCE_XP_PER_MATERIAL") / 5) * 2 * constant("SCIENCE_XP_BONUS")[rarity])
        while self.science_xp >= (need := needed("SCIENCE_XP_PER_LEVEL", self.science_level)):
            self.science_xp, self.science_level = self.science_xp - need, self.science_level + 1
            self.purse["POINTS"] = min(constant("SCIENCE_POINTS_CAP"), self.purse["POINTS"] + constant("SCIENCE_POINTS_FOR_LEVEL_UP"))
        for upgrade in UPGRADES if "SCIENCE_LAB" in self.first else ():
            if upgrade["type"] not in self.first and self.purse["POINTS"] >= upgrade["price"] \
                    and all(required in self.first for required in upgrade["requirements"]):
                self.purse["POINTS"] -= upgrade["price"]
                self.reach(upgrade["type"])
                self.grant(upgrade["reward"])

    def share(self, days):
        return sum(self.first.get(item, DAYS) < days for item in COLLECTION) * 100 // len(COLLECTION)


def race(players):
    """A day of races: in every round whoever plays is put into fours; recorded runs fill the last one."""
    starts = [(random.randrange(ROUNDS), player) for player in players]
    for now in range(ROUNDS):
        waiting = [player for start, player in starts if (now - start) % ROUNDS < player.races]
        random.shuffle(waiting)
        waiting += [None] * (-len(waiting) % RACE["runners"])
        for i in range(0, len(waiting), RACE["runners"]):
            runners = [(-random.gauss(player.skill if player else 0, 1), i, player) for i, player in enumerate(waiting[i:i + 4])]
            for place, (_, _, player) in enumerate(sorted(runners)):
                if player:
                    league, finished = LEAGUES[bisect(THRESHOLDS, player.trophies) - 1], random.random() < 0.95
                    player.trophies = max(0, player.trophies + (league["byPlace"][place] if finished else league["unplaced"]))
                    player.places[place] += finished


def play():
    """The players after a year, and everybody's trophies at the end of each season."""
    players, seasons = [Player() for _ in range(PLAYERS)], []
    for day in range(DAYS):
        if day and day % SEASON == 0:
            seasons.append([player.trophies for player in players])
            for player in players:
                lost = int(max(0, player.trophies - N["season"]["trophyReset"]["above"]) * N["season"]["trophyReset"]["share"])
                player.trophies -= lost
                player.purse["PLATINUM_TROPHIES"] += lost
        race(players)
        for player in players:
            player.live(day)
    return players, seasons


def coins_back(kind, amount):
    """What a thing pays at most to somebody who has everything: overflowing materials and things owned turn into coins."""
    if kind in BOXES:
        return amount * BOXES[kind]["draws"] * sum(
            line["chance"] * coins_back(line["type"], (line.get("from", 1) + line.get("to", 1)) / 2)
            for line in BOXES[kind]["chances"])
    return amount * (1 if kind == "COINS" else CONVERTED["MATERIAL"] if "MATERIAL" in kind else CONVERTED.get(kind, 0))


def report(players):
    goals = {"trail": "first trail", "clubs": "CLUBS", "lab": "SCIENCE_LAB", "season levels": "SEASON_LEVELS",
             "epic skin": "epic skin", "pass 1": "pass 1", "pass 2": "pass 2", "pass 3": "pass 3"}
    print(f"{'day on which half of them have':<32}" + "".join(f"{name:>14}" for name in goals) + "   season, year     coins")
    for kind in KINDS:
        for strength in MEDALS:
            group = [player for player in players if (player.kind, player.strength) == (kind, strength)]
            days = [median(player.first.get(goal, DAYS) + 1 for player in group) for goal in goals.values()]
            print(f"{kind:>16}, {strength:<14}" + "".join(f"{day:14.0f}" if day <= DAYS else f"{'-':>14}" for day in days)
                  + "".join(f"{median(player.share(days) for player in group):6.0f} %" for days in (SEASON, DAYS))
                  + f"{median(player.purse['COINS'] for player in group):9.0f}")


def check(players, seasons):
    """Yields what must hold, with what was found."""
    lists = [box["chances"] for box in BOXES.values()] + SHOP["dailyOffers"]["slots"] + [N["ads"]["offer"]["chances"]]
    yield f"all {len(lists)} lists of chances sum to 1", all(
        math.isclose(sum(line["chance"] for line in lines), 1) for lines in lists)
    yield "materials are only choosable where the call names one", "CHOOSABLE" not in json.dumps(
        [N[part] for part in ("boxes", "shop", "gifts", "promoCodes")] + [UPGRADES, END_REWARD])
    for_coins = [(offer["reward"], offer["price"]) for slot in SHOP["dailyOffers"]["slots"] for offer in slot
                 if offer["price"] and offer["reward"]["type"] == "MATERIAL"]
    for_coins += [({"type": offer["claimableRewardType"], "amount": offer["amount"]}, offer["price"])
                  for _, event in EVENTS for offer in event["shop"]["offers"] if offer["currency"] == "COINS"]
    for_coins += [(offer["rewards"][0], offer["price"]) for offer in SHOP["specialOffers"] if not offer["priceInDiamonds"]]
    back = max(coins_back(reward["type"], reward["amount"]) / price for reward, price in for_coins)
    yield f"whoever owns everything gets back at most {back:.0%} of the coins that a thing costs", back < 1
    for_diamonds = [line["type"] for box in BOXES.values() for line in box["chances"]] + [
        offer["reward"]["type"] for slot in SHOP["dailyOffers"]["slots"] for offer in slot if offer["price"]]
    yield "nothing that is sold contains diamonds", "DIAMONDS" not in for_diamonds
    tiers = [Counter(LEAGUES[bisect(THRESHOLDS, trophies) - 1]["id"].split("_")[0] for trophies in season) for season in seasons]
    print("\ntrophies at the end of each season: " + ", ".join(f"{median(season):.0f}" for season in seasons) + " (median)")
    print("leagues after the last one: " + ", ".join(f"{name} {count}" for name, count in tiers[-1].most_common()))
    later = [median(season) for season in seasons[2:]]
    yield "trophies stand still after the second season (within 10 %)", max(later) < 1.1 * min(later)
    yield "no league holds more than 40 % of the players", max(tiers[-1].values()) <= 0.4 * PLAYERS
    yield "everybody reaches the season levels", all("SEASON_LEVELS" in player.first for player in players)
    missing = COLLECTION - {what for player in players for what in player.first}
    yield f"after a year nobody has yet: {', '.join(id for _, id in missing) or 'nothing'}", len(missing) < 2
    for name, days, most in (("while there are new passes", len(PASSES) * SEASON, 30), ("in the whole year", DAYS, 60)):
        wait = sorted(max(length for day, length in player.waits if day < days) for player in players)[PLAYERS * 9 // 10]
        yield f"nine of ten never wait more than {wait} days for something new {name}", wait <= most


if __name__ == "__main__":
    random.seed(1)
    players, seasons = play()
    report(players)
    failed = 0
    for text, holds in check(players, seasons):
        print("ok    " if holds else "FAILED", text)
        failed += not holds
    sys.exit(failed > 0)
