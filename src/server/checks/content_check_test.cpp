#include "server/checks/content_check.h"

#include <gmock/gmock.h>

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "server/checks/likely_slips.h"
#include "server/core/content.h"
#include "server/checks/rules_check.h"
#include "server/checks/trial_run.h"

using namespace Lexaro;
using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

struct ContentCheck : testing::Test {
    ContentCheck() {
        // The folder of the preset "race" has no texts.
        const char* complete = std::getenv("LEXARO_CONTENT");
        if (complete) Server::UseContentFolder(complete);
    }
};

}

// Returns a client that knows all names, except those that contain `unknown`.
static Server::ClientNames ClientWithout(const std::string& unknown) {
    auto knows = [unknown](auto&... names) {
        return ((names.View().find(unknown) == std::string_view::npos) && ...);
    };
    auto checkComponent = [knows](const Text& type, const Text& data) {
        if (!knows(type, data)) throw FormatError("it can't be read");
    };
    auto hasPlaceholder = [](const Text& key) { return key.View().starts_with("QUEST_TASK_"); };
    return {knows, knows, knows, knows, knows, knows, checkComponent, "1.5", hasPlaceholder};
}

// Returns the faults of the files in content/server.
static std::vector<std::string> ServerFaults(const Server::ClientNames& client) {
    CommonServiceFactory::Register<IClock, Clock>();
    CommonServiceFactory::Register<ISettings, Server::ServerSettings>();
    return Server::FindContentFaults(client);
}

TEST_F(ContentCheck, ReportsUnknownNames) {
    const auto faults = ServerFaults(ClientWithout(""));  // knows no name at all
    const char* expected[] = {
        "nothing fires the trigger",
        "no feature's .facts has",
        "no feature's .popups has",
        "no place is called",
        ".Challenge.Label: content/texts/en_us has no text called",
        ".Challenge: content/archives/dlc/events/",
        ".Challenge: content/archives/dlc/icons/",
        "dlc/tiles/",
        "dlc/frames/",
        "dlc/events/lagoon/game has no BG_Header",
        "quickreactions/emoticons has no QuickEmote001",
        "content/texts/en_us has no text called QuickPhrase.001",
        "ALBUM:",
        "COMMODITY_NAME:Tickets",
        "COMMODITY_PLURAL:Tickets",
        "COMMODITY_NAME:Charms.NoAds",
        "dlc/lexaromasters/masters has no",
        "stage 1 has 3 levels, but",
    };
    for (auto* fault : expected) EXPECT_THAT(faults, testing::Contains(HasSubstr(fault)));
}

namespace {

// A copy of content/server and content/rules, in which a test can make mistakes. Until it is destroyed, the
// server uses this copy.
class EditedContent {
public:
    EditedContent() {
        for (auto& entry : fs::directory_iterator(_original)) {
            if (entry.path().filename() == "server" || entry.path().filename() == "rules") continue;
            fs::create_directories(_copy);
            fs::create_symlink(entry, _copy / entry.path().filename());
        }
        for (const char* folder : {"server", "rules"}) {
            fs::copy(fs::canonical(_original / folder), _copy / folder, fs::copy_options::recursive);
        }
        Server::UseContentFolder(_copy);
    }
    ~EditedContent() {
        Server::UseContentFolder(_original);
        fs::remove_all(_copy);
    }

    void Write(const std::string& file, const std::string& text) const { WriteFile(_copy / file, text); }
    void Delete(const std::string& file) const { fs::remove(_copy / file); }
    void Restore(const std::string& file) const {
        const bool isNew = !fs::exists(_original / file);
        if (isNew) return Delete(file);
        fs::copy_file(_original / file, _copy / file, fs::copy_options::overwrite_existing);
    }
    // Puts a value into a JSON file. Without a `place`, `json` is the whole text of any file, or if it is empty,
    // the file is deleted. `place` leads to it, as in "Levels/0/Turns". `json` can also name a place
    // whose value is copied, as in "@Levels/1". If it is empty, the value is removed.
    void Set(const std::string& file, const std::string& place, const std::string& json) const {
        if (place.empty()) return json.empty() ? Delete(file) : Write(file, json);
        const Value tree = ParseJson(AsChars(*ReadFile(_copy / file)));
        Value value;
        if (json.starts_with('@')) {
            value = tree;
            for (auto& name : Split(json.substr(1), "/")) value = Member(value, name);
        } else if (!json.empty()) {
            value = ParseJson(json);
        }
        Write(file, ToJson(With(tree, Split(place, "/"), value), /*indented=*/true));
    }

private:
    static Value Member(const Value& owner, const Text& name) {
        return owner.Is<Value::List>() ? owner.As<Value::List>().at(std::stoul(name.Str())) : owner[name];
    }
    static Value With(const Value& owner, std::span<const Text> place, const Value& value) {
        if (place.empty()) return value;
        const Value inner = With(Member(owner, place[0]), place.subspan(1), value);
        if (owner.Is<Value::List>()) {
            auto list = owner.As<Value::List>();
            const auto entry = list.begin() + std::stol(place[0].Str());
            if (inner.None()) {
                list.erase(entry);
            } else {
                *entry = inner;
            }
            return list;
        }
        auto map = owner.None() ? Value::Map() : owner.As<Value::Map>();
        if (inner.None()) {
            map.Remove(place[0]);
        } else {
            map.Set(place[0], inner);
        }
        return map;
    }

    const fs::path _original = Server::ContentFolder();
    const fs::path _copy = fs::temp_directory_path() / Concat("edited-content-", getpid());
};

}

// Returns the faults after a change of this file.
static std::vector<std::string> FaultsAfterAnEditOf(const std::string& file) {
    // The server reads the settings of the daily puzzle, like its own files.
    const bool isRule = file.starts_with("rules/") && file != "rules/daily_puzzle.json";
    return isRule ? Server::FindRuleFaults() : ServerFaults(ClientWithout("Misspelt"));
}

TEST_F(ContentCheck, AcceptsTheGameAsItIsAndWhatEditorsLeaveBesideIt) {
    const EditedContent content;
    content.Write("server/.#store.json", "me@here.4711:1");

    EXPECT_THAT(ServerFaults(ClientWithout("Misspelt")), testing::IsEmpty());
    EXPECT_THAT(Server::FindRuleFaults(), testing::IsEmpty());
}

// What people change on purpose must not be reported.
TEST_F(ContentCheck, AcceptsUnusualGames) {
    const struct {
        const char *file, *place, *value;
    } changes[] = {
        // ---- Quests, prizes and the store ----
        {"server/store.json", "CoinStore/Coins600/Debit/Gems", "0"},  // free
        {"server/quests.json", "0", ""},  // fewer daily chests
        {"server/levels.json", "Levels", R"([{"Stars": 10, "Rewards": {}}, {"Stars": 500, "Rewards": {}}])"},
        {"server/prize_boxes.json", "Boxes/PrizeBox.Wood",
            R"({"$type": "CommodityLoot", "CommodityKey": "Coins", "Quantity": 5})"},
        {"server/prize_boxes.json", "Boxes/PrizeBox.Wood/Entries/0/Chance", "0.5"},
        {"server/match_of_the_day.json", "Rewards", "[]"},
        {"server/store.json", "GameBoosts_LEXARO_BLITZ", ""},  // no boosters
        {"server/settings.json", "store-lobby-sections", "[\"CoinStore\"]"},
        {"server/collections.json", "Albums/0/Books/Visitors", ""},  // no legendary card
        {"server/metagame.json", "Objects/6/EligibilityRules", "[]"},  // open for everybody
        // ---- Modes ----
        {"server/collections.json", "PackMania/Events/0/Targets/0/Feature", "\"GAUNTLET\""},
        {"server/arenas.json", "Arenas/0/Tier/EntryCommodityQuantity", "0"},  // free
        {"server/arenas.json", "Arenas/0/Tier/RoundTimeMilliseconds", "10000"},
        {"server/arenas.json", "Arenas/0/Tier/RankPrizes",
            R"([{"RankThreshold": 3, "Prizes": []}, {"RankThreshold": 2, "RankType": "Percentile", "Prizes": []}])"},
        {"server/arenas.json", "FurtherRewardThresholds",  // the prize of a fourth star is left over
            R"([{"RewardLevel": 1}, {"RewardLevel": 2}, {"RewardLevel": 3}, {"RewardLevel": 4}])"},
        {"server/leagues.json", "Tiers/0", ""},
        {"server/adventures.json", "Levels/3",  // a long level
            R"({"Id": "sea", "Turns": 50, "Score": 600, "Board": ["* . .", ". T .", ". - F"]})"},
        {"server/adventures.json", "Stages", R"({"3": {"Coins": 0}})"},
        {"server/gauntlet.json", "Events/0/Steps/1/KeepGems", "0"},
        {"server/settings.json", "gauntlet-module-config/AvailablePurchases", "[1, 1, 1, 1, 0, 0, 0]"},
        {"server/settings.json", "duel-module-config/TurnDuration", "600000"},
        {"server/duels.json", "Events/0/Steps", R"([{"Rewards": {"Coins": 5}}])"},
        {"server/express.json", "Events/0/Turns", "98"},
        {"server/showdown.json", "Events/0/Levels/1/TimeLimit", "600"},
        {"server/showdown.json", "Terms/GemsEntryFee/Amount", "0"},
        {"server/minigames.json", "WORD_FIND/Shapes", R"([["###"]])"},
        {"rules/daily_puzzle.json", "HintPrices", R"([{"CommodityKey": "Coins", "MaxUsages": -1}])"},
        {"server/features/popups.json", "0/StartDate", "\"2099-12-24\""},
        {"server/features/popups.json", "0/EligibilityRules/0/Params/Value", "999"},  // nobody, for now
        {"server/features/popups.json", "0/EligibilityRules",  // who installed the game on 24 December
            R"([{"Key": "PLAYER", "Params": {"$type": "PlayerRuleParams", "Type": "INSTALL_DATE",
                    "Operator": "MORE", "DateValue": "2026-12-24"}},
                {"Key": "PLAYER", "Params": {"$type": "PlayerRuleParams", "Type": "INSTALL_DATE",
                    "Operator": "LESS", "DateValue": "2026-12-25"}}])"},
        {"server/features/masters.json", "0/ServerComponents/0/Data/EventStartText", "\"QUEST_TASK_WORDS\""},
        {"server/settings.json", "home-lobby-footer-buttons", ""},
        // ---- Players ----
        {"server/opponents.json", "Opponents/10/Picture", ""},
        {"server/game_rooms.json", "Greeting", R"("QuickEmote.001")"},
        {"server/quick_reactions.json", "Objects/12/DateEnd", "\"2021-01-01\""},
        {"server/quick_reactions.json", "Objects/17/Active", "false"},  // computer players never use it
        {"server/pages/terms.html", "", "<section lang=en></section>"},
        {"server/game_rooms.json", "Rooms", "[]"},
        {"server/residents.json", "Turn", "[0, 0]"},  // at once
        {"server/residents.json", "Turn", "[60, 600]"},
        {"server/coaching.json", "Glossary/Categories", "[]"},
        {"rules/coach.de.json", "Praise/hook", R"("<b>Klasse</b>, 10 > 9 < 11! <move_score>")"},
        // ---- Rules ----
        {"rules/boards/classic.txt", "",
            ". . . . . . . . . * . . . . . . . . .\nT . . . . . . . . . . . . . . . . . T\n"},
        {"rules/bad_words.txt", "", "stupid/er/est fat put-/a/o idiot*"},
        {"rules/unplayed_words/german.txt", "", "# none"},
        {"rules/ai_tunings.json", "ai-config-hard/Phases/0", "{\"ScoreShift\": 40, \"BlockRackEmpty\": 0}"},
        {"server/definitions/english.json", "aa", "\"\""},
    };
    const EditedContent content;
    for (auto& [file, place, value] : changes) {
        SCOPED_TRACE(Concat(file, ": ", place));
        content.Set(file, place, value);
        EXPECT_THAT(FaultsAfterAnEditOf(file), testing::IsEmpty());
        content.Restore(file);
    }
}

TEST_F(ContentCheck, MultiplayerNeedsNoCardsWhenItIsSwitchedOff) {
    const EditedContent content;
    content.Set("server/settings.json", "home-lobby-active-games-cards-config",
        R"({"Sections": [{"Cards": ["PVP_ALL"]}]})");
    EXPECT_THAT(
        ServerFaults(ClientWithout("Misspelt")), testing::Contains(HasSubstr("MULTIPLAYER_PLAY is missing")));

    content.Set("server/settings.json", "multiplayer-feature-enabled-segmented", "false");

    EXPECT_THAT(ServerFaults(ClientWithout("Misspelt")), testing::IsEmpty());
}

// One mistake after the other, as people make them. The client knows all names, except those with "Misspelt".
TEST_F(ContentCheck, ReportsMistakes) {
    const struct {
        const char *file, *place, *value;  // as for EditedContent::Set
        const char* fault;
    } mistakes[] = {
        // ---- Quests, prizes and the store ----
        {"server/store.json", "SpecialOfferStore@Veterans/StarterPack", "@SpecialOfferStore/StarterPack",
            "another one has the listing StarterPack"},
        {"server/store.json", "GameBoosts_LEXARO_BLIZ", "@GameBoosts_LEXARO_BLITZ",
            "no place in the game opens this storefront. Did you mean GameBoosts_LEXARO_BLITZ?"},
        {"server/store.json", "CoinStore/Coins600/Debit", "{}", "nobody can buy it without a price"},
        {"server/store.json", "CoinStore/Coins600/Credit", R"({"Coin": 600})", "Did you mean Coins?"},
        {"server/store.json", "SpecialOfferStore/DailyDeal/LimitResetFixed", "", "its limit ends at once"},
        {"server/store.json", "FreeOffers/FreeChest/LimitReset", "\"4\"", "04:00:00 is four hours"},
        {"server/settings.json", "store-lobby-sections/0", "\"FreeOffer\"", "Did you mean FreeOffers?"},
        {"server/settings.json", "card-item-pack-config",
            R"({"Types": [{"Type": "GOLD", "NumberOfCards": 5}]})", "RarityWeights needs a weight above 0"},
        {"server/collections.json", "Albums/0/Books/Visitors/owl", "5", "a number from 1 to 4"},
        {"server/charms.json", "CharmVariants/0/Buff/Duration", "", "a charm needs a Duration"},
        {"server/metagame.json", "Objects/6/Key", "\"Lock.Duel\"", "Did you mean Lock.Duels?"},
        {"server/masters.json", "Boxes/PrizeBox.Wood/Min", "80", "can't be more than Max"},
        {"server/cosmetics.json", "Objects/1/Id", "@Objects/0/Id", "Objects[1]: another one has the Id"},
        {"server/cosmetics.json", "Objects/1/Key", "@Objects/0/Key", "another one has the Key"},
        {"server/levels.json", "Levels/3", "@Levels/2", "must be more than the one before"},
        {"server/levels.json", "Levels", R"([{"Stars": 100}, {"Stars": 300}, {"Stars": 6000}])",
            "a digit too many"},
        {"server/levels.json", "Levels/3/Rewards/PrizeBox.Wood", "101", "can't get more than 100 of them"},
        {"server/new_player.json", "Coins", "-1000", "it can't be less than 0"},
        {"server/new_player.json", "Coin", "1000", "there is no commodity called Coin"},
        {"server/invitation_gift.json", "RewardId", "\"welcome\"", "has the RewardId welcome"},
        {"server/version_status.json", "",
            R"([{"Below": "20", "Status": "Deprecated", "Message": "Too old", "AcceptButtonText": "Update"}])",
            "nobody could start the game"},
        {"server/store.json", "TicketStore/Tickets5/Debit/Gems", "250", "is dearer than"},
        {"server/store.json", "CoinStore/Coins8000/Debit/Gems", "30", "costs less than the smaller offer"},
        {"server/store.json", "FreeOffers/FreeChest/LimitReset", "\"7:00:00\"", "7.00:00:00 is 7 days"},
        {"server/metagame.json", "Objects/6/EligibilityRules/0/Params/Operator", "\"EQUAL\"",
            "locks it again"},
        {"server/charms.json", "CharmVariants/0/Buff/Duration", "\"00:02:00\"",
            "2h, so its Duration must be"},
        {"server/inbox.json", "KeptForDays", "14", "another number of days in the text INBOX_KEPT"},
        {"server/inbox.json", "KeptForDays", "0", "at least one day"},
        {"server/puzzle_calendar.json", "Rewards", R"([{"RequiredPieces": 1040}])", "February has only 112"},
        {"server/prize_boxes.json", "ForAWin/Box", "\"PrizeBox.wood\"", "Did you mean PrizeBox.Wood?"},
        {"server/prize_boxes.json", "Boxes/PrizeBox.Wood/Entries", "[]", "this box is always empty"},
        {"server/prize_boxes.json", "Boxes/PrizeBox.Wood/Entries/0/Chance", "1000", "must be from 0 to 100"},
        {"server/quests.json", "0",
            R"({"Counts": "Wins", "Challenge": {"ChallengeId": 9000, "Goal": 15, "Milestones": [{"Milestone": 50}]}})",
            "nobody reaches the Milestone 50"},
        {"server/quests.json", "0",
            R"({"Tasks": [{"Counts": "Wins", "Challenge": {"ChallengeId": 9001}}], "Challenge": {"ChallengeId": 9000, "Goal": 2}})",
            "nobody can finish 2 tasks"},
        {"server/quests.json", "0",
            R"({"Days": 7, "Counts": "Wins", "Challenge": {"ChallengeId": 9000, "Goal": 7, "Type": "WEEKLY_EXERCISE"}})",
            "7 tasks, one for each day"},
        {"server/metagame.json", "Objects/5", "", "Lock.Showdown is missing"},
        {"server/quick_reactions.json", "Objects/12/Active", "false", "QuickPhrase.001 is switched off"},
        // ---- Modes ----
        {"server/minigames.json", "Rules/FeedbackPhrases/INVALID/0", "\"Misspelt\"", "has no text called"},
        {"server/masters.json", "Objects/1/CompletionTasks", "", "doesn't ask for"},
        {"server/masters.json", "Objects/0/ParentId", "0", "no collection with steps belongs to"},
        {"server/features/masters.json", "0", "", "no entry has the CurrentyCommodityKey"},
        {"server/features/masters.json", "4/ServerComponents/0/Data/CTADeeplinkParams", "\"933\"",
            "has the FeatureId 933"},
        {"server/features/popups.json", "0/ServerComponents/0/Data/Misspelt", "1", "it can't be read"},
        {"server/features/popups.json", "0/EligibilityRules/0/Params/Operator", "", "needs an Operator"},
        {"server/features/popups.json", "1/EligibilityRules/2",
            R"({"Key": "PLAYER", "Params": {"$type": "PlayerRuleParams", "Type": "LEVEL", "Operator": "LESS", "Value": 6}})",
            "nobody can meet these rules about LEVEL"},
        {"server/features/popups.json", "1/ServerComponents/0/Data/BodyCopy", "\"QUEST_TASK_WORDS\"",
            "players would see {0}"},
        {"server/features/popups.json", "2/ServerComponents/0/Data/FooterIndexValue", "1",
            "GEM_STORE has the number 0"},
        {"server/features/popups.json", "1/ServerComponents/0/Data/StorefrontContext", "\"ChestShop\"",
            "called ChestShop. Did you mean ChestStore?"},
        {"server/features/arenas.json", "0/ServerComponents/0/Data/EndTime", "\"2019-01-01\"",
            "must be before EndTime"},
        {"server/features/gifts.json", "0/GameTriggers", "",
            "players only get its Credits with GameTriggers"},
        {"server/arenas.json", "Arenas/1/Tier/TierId", "@Arenas/0/Tier/TierId", "another one has the TierId"},
        {"server/duels.json", "Events/1", "@Events/0", "another one has the Name"},
        {"server/adventures.json", "Levels/0/Board/2", "\". . t . t . . .\"",
            "Levels[0] (first-steps): Row 3 of the board has 8 squares"},
        {"server/adventures.json", "Levels/0/Board/2", "\". . x . t . .\"", "No square is called x"},
        {"server/adventures.json", "Levels/0/Board/3", "\". . . . . . .\"", "A board needs a start, *"},
        {"server/adventures.json", "Levels/0/Turns", "0", "at least one turn"},
        {"server/adventures.json", "Levels/3/Score", "550", "Is there a zero too many?"},
        {"server/adventures.json", "Levels/2/Board", R"(["* . -", ". - -", "- . F"])", "No way leads"},
        {"server/adventures.json", "Levels/29", "", "only the levels 1 to 29"},
        {"server/adventures.json", "Events/0/AlertSpot/DynamicContentId", "9282", "has the FeatureId 9282"},
        {"server/gauntlet.json", "Events/0/Steps/1/Boards", "5", "1 to 4 boards"},
        {"server/gauntlet.json", "Events/0/Steps", "[]", "an event needs steps"},
        {"server/gauntlet.json", "Events/0/Steps/0", "", "the first level must have"},
        {"server/gauntlet.json", "Events/1/StyleId", "\"dlc/gauntlet/Misspelt.ab\"", "has no Data"},
        {"server/duels.json", "Events/0/StyleId", "\"Misspelt\"",
            "content/archives/dlc/duels/Misspelt has no BG"},
        {"server/duels.json", "Events/0/Steps/7/Rewards", "{}", "top prize"},
        {"server/express.json", "Events/0/Turns", "0", "need an even number"},
        {"server/settings.json", "duel-module-config/TurnDuration", "45", "in milliseconds"},
        {"server/showdown.json", "Events/1/Levels/4", "", "there are 4 levels, but 5 Rounds"},
        {"server/showdown.json", "Events/0/Levels/1/TimeLimit", "40000", "times are in seconds"},
        {"server/showdown.json", "Terms/GemsEntryFee/Key", "\"Gem\"", "no commodity called Gem"},
        {"server/minigames.json", "WORD_FIND/Shapes/0/0", "\"#######x\"", "has more than 7 cells"},
        {"server/minigames.json", "WORD_FIND/Rules/GeneratorSettings/MinPremiumTilesSetup", "40",
            "MinPremiumTilesSetup (40) can't be more than MaxPremiumTilesSetup (6)"},
        {"server/minigames.json", "RARADID/Rules/GeneratorSettings/PremiumWeights", "[]", "DOUBLE_LETTER"},
        {"rules/daily_puzzle.json", "Rules/NormalizedScoreMilestones/2", "85", "shares of the score"},
        {"rules/daily_puzzle.json", "HintPrices/0/CommodityKey", "\"Gem\"", "no commodity called Gem"},
        {"server/puzzle_calendar.json", "Rewards/8/RequiredPieces", "1040",
            "February has only 112 puzzle pieces"},
        {"server/collections.json", "PackMania/Events/0/Targets/0/Feature", "\"DUEL\"",
            "nobody gets these packs in DUEL"},
        {"server/arenas.json", "Arenas/0/Tier/RoundTimeMilliseconds", "300", "a round of 0.3 seconds"},
        {"server/arenas.json", "Arenas/0/Tier/RoundTimeMilliseconds", "90000000",
            "longer than its room is open"},
        {"server/arenas.json", "Arenas/0/Tier/MinJackpot/CommodityKey", "\"Coins\"", "must be in Gems"},
        {"server/arenas.json", "FurtherRewardThresholds/2/RewardLevel", "4", "from 1 to 3, and not 4"},
        {"server/arenas.json", "Arenas/0/MostRivalScore", "1", "can't be more than MostRivalScore (1)"},
        {"server/arenas.json", "Common/RankPrizes/0/JackpotShare", "50", "it must be from 0 to 1"},
        {"server/arenas.json", "Arenas/0/Calendar/BreakHours", "-2", "it can't be less than 0"},
        {"server/leagues.json", "Tiers/1/Rules/LeagueCardChest", "\"LeagueCards.Bronce\"",
            "has no LeagueCards.Bronce"},
        {"server/leagues.json", "Tiers/1/Rules/Metadata/BonusXpPercent", "\"5\"", "For 5 %, write"},
        {"server/leagues.json", "Tiers/1/Rules/Name", "@Tiers/0/Rules/Name", "another one has the Name"},
        {"server/leagues.json", "Tiers/3/Most", "5200", "Is there a zero too many?"},
        {"rules/daily_puzzle.json", "Rules/WordCelebrationsConfig/Configuration/1/ScoreRangeMax", "190",
            "is in the next range"},
        {"server/leagues.json", "Tiers/1/Rules/Promotions", "60", "can't be more than the TotalPlayers"},
        {"server/masters.json", "Objects/1/CompletionTasks/0/Rules/0/Params/Value", "90000",
            "Each must need more than the one before"},
        {"server/features/popups.json", "0",
            R"({"TemplateId": "winter", "StartDate": "2027-01-10", "EndDate": "2026-12-24"})",
            "must be before EndDate"},
        {"server/residents.json", "Turn", "[60, 15]", "first the shortest time and then the longest"},
        // ---- Players ----
        {"server/features/popups.json", "3/EligibilityRules/0/Params/StrValue", "\"Moderns\"",
            "no group in content/server/segments.json called Moderns. Did you mean Modern?"},
        {"server/settings.json", "home-lobby-footer-buttons/HomeLobbyButtons/2", "",
            "can't return to the home page"},
        {"server/settings.json", "home-lobby-active-games-cards-config/Sections/1/Cards/2", "",
            "the card PVP_PLAY is missing"},
        {"server/settings.json", "home-lobby-fotter-buttons", "{}",
            "Did you mean home-lobby-footer-buttons?"},
        {"server/settings.json", "home-lobby-footer-buttons/HomeLobbyButtons/5/TopLevelRouteData",
            "\"POPUP_Misspelt\"", "no place is called POPUP/POPUP_Misspelt"},
        {"server/settings.json", "events-lobby-recommended-events-configuration/0", "\"Exercise\"",
            "Did you mean Exercises?"},
        {"server/opponents.json", "Opponents/10/Wears/Tiles", R"("Tile.Garden.Rosr")",
            "Did you mean Tile.Garden.Rose?"},
        {"server/opponents.json", "Opponents/10/Wears/Tiles", R"("AvatarFrame.0003")",
            "belongs to \"AvatarFrames\""},
        {"server/opponents.json", "Opponents/10/Picture", R"("Amina")", "Did you mean amina?"},
        {"server/opponents.json", "Opponents/10/Identity", "", "Amina: it needs an Identity"},
        {"server/opponents.json", "Opponents/10/Identity", R"("FIRST_CHALLENGER")",
            "never challenges anybody"},
        {"server/opponents.json", "Opponents/10/Skill", R"({"Mind": "person 7"})", "at most 1, not 7"},
        {"server/opponents.json", "Crowd/0", "", "the order of the names must stay"},
        {"server/coaching.json", "Glossary/Categories/0/Topics/1/Key", "@Glossary/Categories/0/Topics/0/Key",
            "another one has the topic"},
        {"server/opponents.json", "Residents", "[]", "need at least one"},
        {"server/settings.json", "multiplayer-preselection-bots-ids", "[11, 267]", "has the UserId 267"},
        {"server/game_rooms.json", "Rooms/0/Members", "[12, 13, 25]", "has the UserId 25"},
        {"server/game_rooms.json", "Rooms/0/Members", "[11, 12]",
            "need the Leader and all Admins, so also 13"},
        {"server/game_rooms.json", "Rooms/1/Id", "@Rooms/0/Id", "another room has the Id coffee-table"},
        {"server/game_rooms.json", "Rooms/0/Name", R"(" ")", "coffee-table: it needs a Name"},
        {"server/game_rooms.json", "Rooms/0/Name", R"("The Very Large Coffee Table")",
            "At most 25 are possible"},
        {"server/game_rooms.json", "Rooms/0/Locale", "", "nobody can play in this Locale"},
        {"server/game_rooms.json", "MostMembers", "10", "nobody can join"},
        {"server/chat_manners.json", "ToWords/0", R"("QuickPhrase.02")", "there is no QuickPhrase.02"},
        {"server/residents.json", "BetweenTiles", "[500, 1300]", "Times are in seconds"},
        {"server/residents.json", "BeforeAnswer", "[20, 50]", "players wait for 10 seconds"},
        {"server/residents.json", "Declines", "10", "from 0 to 1"},
        {"server/coaching.json", "TeacherId", "300", "has the UserId 300"},
        {"server/coaching.json", "Glossary/Categories/0/Topics/0/Key", R"("premum")", "glossary-premum.svg"},
        {"server/coaching.json", "Statistics/bingos", R"("COACH_STAT:bingo-count")", "nobody counts bingos"},
        {"rules/coach.json", "Praise/hook", R"("Fine: <move_scor>")",
            "Praise.hook: nobody fills in <move_scor>"},
        {"rules/coach.de.json", "Praise/hook", R"("Gut: <punkte>")", "nobody fills in <punkte>"},
        {"server/chat_manners.json", "ToWords/0", R"("Hello!")", "such as QuickPhrase.001"},
        {"server/pages/terms.html", "", "<section lang=\"en\"><p></p><section lang=\"de\"></section>",
            "needs a </section>"},
        {"server/pages/terms.html", "", "<section lang=\"de-DE\"></section>", "two small letters"},
        {"server/pictures/tobias.svg", "", R"(<svg><image xlink:href="me.jpg"/></svg>)", "Embed the photo"},
        {"rules/coach.de.json", "Warnings/q-without-u", "", "the message q-without-u is missing"},
        // ---- Rules ----
        {"rules/win_chances.txt", "", "", "is missing"},
        {"rules/unplayed_words/german.txt", "", "", "is missing"},
        {"rules/unplayed_words/german.txt", "", "\n", "is empty"},
        {"rules/unplayed_words/german.txt", "", "s*", "would no longer use"},
        {"rules/unplayed_words/german.txt", "", "groß*", "write it as on tiles: gross"},
        {"rules/boards/express_9.txt", "", ". .\n. .", "needs a start"},
        {"rules/boards/express_9.txt", "", ". *\n. . .", "row 2 has 3 squares"},
        {"rules/bags/en-us.txt", "", "a\t9\nb\t90", "b: 90 tiles are more than a quarter"},
        {"rules/bad_words.txt", "", "# Bad\nDamn/s", "line 2: \"Damn/s\" finds nothing"},
        {"rules/bad_words.txt", "", "damn, blast", "\"damn,\" finds nothing"},
        {"rules/bad_words.txt", "", "put/a/o",
            "everyday words, which the game's own texts have, too: put (en_"},
        {"rules/ai_tunings.json", "ai-config-hard", "", "the entry ai-config-hard is missing"},
        {"rules/ai_tunings.json", "ai-config-hard/Phases/1/BlockRackEmpty", "0.5",
            "BlockRackEmpty must be 0"},
        {"rules/ai_tunings.json", "ai-config-hrad", "{}", "Did you mean ai-config-hard?"},
        {"rules/ai_tunings.json", "ai-config-hard/Phases/3/UseHighScoreTiles", "3", "must be from 0 to 1"},
        {"rules/win_chances.txt", "", "-300 1 0", "it needs a line that begins with \"-300 2\""},
        {"server/definitions/english.json", "ice cream", "\"noun: a cold sweet\"", "no tiles can spell this"},
        {"server/definitions/english.json", "aa", "\"rough lava\"", "must begin with the part of speech"},
    };
    const EditedContent content;
    for (auto& [file, place, value, fault] : mistakes) {
        SCOPED_TRACE(Concat(file, ": ", place));
        content.Set(file, place, value);

        const auto faults = FaultsAfterAnEditOf(file);

        EXPECT_THAT(faults, testing::Contains(testing::AllOf(HasSubstr(file), HasSubstr(fault))));
        content.Restore(file);
    }
}

// The build mentions these, and starts the game.
TEST_F(ContentCheck, MentionsLikelySlips) {
    const struct {
        const char *file, *place, *value;  // as for EditedContent::Set
        const char* slip;
    } edits[] = {
        {"server/arenas.json", "Arenas/0/Tier/EntryCommodityQuantity", "50",
            "less than the first star pays each time"},
        {"server/arenas.json", "Common/RankPrizes/1/Prizes/0/Quantity", "200", "worth less than those"},
        {"server/arenas.json", "Common/RankPrizes/2/JackpotShare", "0.5", "130 % of the jackpot"},
        {"server/duels.json", "Events/0/Steps/7/Rewards", R"({"Coins": 200})",
            "the last step has the top prize"},
        {"server/showdown.json", "Terms/Rounds/3/Rewards", R"([{"CommodityKey": "Coins", "Quantity": 100}])",
            "those of the round before"},
        {"server/cosmetics.json", "Objects/46/Costs/0/Amount", "40", "other Costs than in"},
        {"server/cosmetics.json", "Objects/46/AssetName", "\"Royal\"", "looks like AvatarFrame.0007"},
        {"server/metagame.json", "Objects/6/EligibilityRules/0/Params/Value", "10",
            "Lock.Duels (content/server/metagame.json) only opens at level 10"},
        {"server/features/events.json", "12", "", "has the trigger CLICK_LOCKED_"},
        {"server/features/ads.json", "1/ServerComponents/0", "", "the store hides the offers"},
        {"server/collections.json", "PackMania/Events/0/Targets/0/Feature", "\"GAUNTLET\"",
            "leads to the mode ADVENTURE"},
        {"server/collections.json", "Albums/1/Tiles/0", "\"Tile.Garden.Rose\"",
            "also a prize of the album Garden"},
        {"server/collections.json", "Albums/1/Rewards", "{}", "in no other entry of the list"},
        {"server/inbox.json", "TicketsADay", "-1", "-1 is less than 0"},
        {"server/cosmetics.json", "Objects/46/DateStart", "\"2062-01-22\"", "only begins on 2062-01-22"},
        {"server/collections.json", "Albums/1/Tiles/3", "", "nobody gets Tile.Ocean.Kelp"},
        {"server/settings.json", "store-lobby-sections/1", "\"FreeOffers\"", "is in this list twice"},
        {"server/showdown.json", "BoostCooldowns/ShowdownQuickWord", "60", "only once"},
        {"server/segments.json", "Classic", "", "the group Classic is missing"},
        {"server/storefront_mappings.json", "EligibilityManifest/0/Rules", "[]",
            "all players see the offers"},
        {"rules/daily_puzzle.json", "Rules/WordCelebrationsConfig/Configuration/1/ScoreRangeMin", "15",
            "have none"},
        {"rules/boards/express_9.txt", "", "T . T\nT . .\nT * T\nT . T", "row 2 isn't the same"},
        {"rules/boards/express_9.txt", "", ". * .", "it has 9 × 9 squares, but it has 3 × 1"},
        {"rules/unplayed_words/english.txt", "", "s*", "s* also stands for"},
        {"rules/bags/en-us.txt", "", "a\t9\nb\t0", "b: the bag has no tile with this letter"},
        {"server/store.json", "TicketStore/Tickets5/Debit", R"({"Gems": 6})", "the same as for Tickets1"},
        {"server/store.json", "CardPacksStore/GoldPack/Credit", R"({"CardPack.Silver": 1})",
            "players don't get CardPack.Gold"},
        {"server/game_rooms.json", "Rooms/0/Locale", R"("Italian")",
            "only players with Italian see this room"},
        {"server/version_status.json", "",
            R"([{"Status": "Maintenance", "Message": "Soon", "AcceptButtonText": "OK"}])",
            "nobody can start the game"},
    };
    CommonServiceFactory::Register<IClock, Clock>();
    auto client = ClientWithout("Misspelt");
    client.isTrigger = [](const Text& name) { return name == "CLICK_LOCKED_SHOWDOWN"; };
    const EditedContent content;
    content.Set("server/metagame.json", "Objects/6/EligibilityRules", "[]");  // open for everybody
    EXPECT_THAT(Server::FindLikelySlips(client), testing::IsEmpty());
    content.Restore("server/metagame.json");

    for (auto& [file, place, value, slip] : edits) {
        SCOPED_TRACE(Concat(file, ": ", place));
        content.Set(file, place, value);
        EXPECT_THAT(Server::FindLikelySlips(client), testing::Contains(HasSubstr(slip)));
        content.Restore(file);
    }
}

TEST_F(ContentCheck, MentionsNoSlipsInOrdinaryEdits) {
    struct Edit {
        const char *file, *place, *value;  // as for EditedContent::Set
    };
    const Edit tileWithoutAlbum = {"server/collections.json", "Albums/1/Tiles/3", ""};
    const Edit lockWithoutHint = {"server/features/events.json", "12", ""};
    const std::vector<Edit> ordinary[] = {
        // Nobody needs a way to a tile that is over, or a hint for a lock that is open.
        {tileWithoutAlbum, {"server/cosmetics.json", "Objects/30/DateEnd", "\"2021-01-01\""}},
        {lockWithoutHint, {"server/metagame.json", "Objects/5/DateEnd", "\"2021-01-01\""}},
        {tileWithoutAlbum, {"server/features/gifts.json", "0/Credits", R"({"Tile.Ocean.Kelp": 1})"}},
        {{"rules/boards/old/express_9.txt", "", ". * ."}},
    };
    CommonServiceFactory::Register<IClock, Clock>();
    auto client = ClientWithout("Misspelt");
    client.isTrigger = [](const Text& name) { return name == "CLICK_LOCKED_SHOWDOWN"; };
    const EditedContent content;
    for (auto& edits : ordinary) {
        SCOPED_TRACE(edits.back().file);
        for (auto& [file, place, value] : edits) content.Set(file, place, value);
        EXPECT_THAT(Server::FindLikelySlips(client), testing::IsEmpty());
        for (auto& edit : edits) content.Restore(edit.file);
    }
}

TEST_F(ContentCheck, ATrialRunStartsEachModeOfTheGame) {
    // The trial run registers its own services, so each one gets a process.
    auto printFaults = [] {
        for (auto& fault : Server::FindFaultsInTrialRun()) std::cerr << fault << '\n';
        _exit(0);
    };
    const EditedContent content;
    EXPECT_EXIT(printFaults(), testing::ExitedWithCode(0), testing::Eq(""));

    content.Set("server/gauntlet.json", "Events/0/Steps/0/Boards", "9");
    EXPECT_EXIT(printFaults(), testing::ExitedWithCode(0),
        HasSubstr("content/server/gauntlet.json: no game can be started"));
}
