/*
 * These tests run the content check on the real content and on copies with one edit each, and
 * compare the faults it returns. FaultsWithout stands in for the client and decides by a substring
 * which names are unknown. EditedContent points the server at a temporary copy, where a test sets
 * a value, reads the faults and restores the file before the next row. The last test leaves the
 * name checks aside and starts the trial run in processes of its own.
 */
#include "server/checks/content_check.h"

#include <gmock/gmock.h>

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "server/checks/trial_run.h"
#include "server/core/content.h"

using namespace Lexaro;
using testing::HasSubstr;
namespace fs = std::filesystem;

// Returns the faults for a client that knows all names, except those that contain `unknown`.
static std::vector<std::string> FaultsWithout(const std::string& unknown) {
    // FindContentFaults gets only the client as an argument, so the clock and the settings go to
    // the service factory before it runs. This is repeated on each call, also for each row of the
    // tables below.
    CommonServiceFactory::Register<IClock, Clock>();
    CommonServiceFactory::Register<ISettings, Server::ServerSettings>();
    // One generic lambda fits all eight lookups, whether they take one name or two, and each name
    // given must lack `unknown`. An empty `unknown` is found at position 0 of any text, so that
    // client knows nothing. With "Misspelt", it knows all but the names that contain this word.
    auto knows = [unknown](auto&... names) {
        return ((names.View().find(unknown) == std::string_view::npos) && ...);
    };
    // A component is refused by throwing, not by returning false, as ClientNames demands. The data
    // arrives as text, so a member called Misspelt inside it is enough to be refused.
    auto checkComponent = [knows](const Text& type, const Text& data) {
        if (!knows(type, data)) throw FormatError("it can't be read");
    };
    // The values are matched to the members of ClientNames by position. The eight lookups come
    // first and checkComponent last, so a new member there needs its entry at the same place here.
    return Server::FindContentFaults(
        {knows, knows, knows, knows, knows, knows, knows, knows, checkComponent});
}

// This uses the real content without any edit. Each expected text stands for a kind of name that
// must be looked up, so the content has to keep using names such as lagoon or Stage3.
TEST(ContentCheck, ReportsUnknownNames) {
    const auto faults = FaultsWithout("");  // the client knows no name at all
    const char* expected[] = {
        "there is no trigger called",
        "there is no fact about players called",
        "there is no popup called",
        "there is no place in the game called",
        "there is no feature with the lock called Lock.Duels",
        "there is no art of duels called default1",
        "there is no art of arenas called lagoon",
        ".Challenge.Label: there is no text in content/texts/en_us called",
        ".Challenge: there is no content/archives/dlc/events/",
        ".Challenge: there is no content/archives/dlc/icons/",
        "there is no content/archives/dlc/tiles/",
        "there is no content/archives/dlc/frames/",
        "there is no content/archives/dlc/gauntlet/stages/Stage3",
        "there is no content/archives/dlc/lexaromasters/masters/",
        "there is no content/archives/quickreactions/emoticons/QuickEmote001",
        "called QuickPhrase.001",
        "called ALBUM:",
        "called COMMODITY_NAME:Tickets",
        "called COMMODITY_PLURAL:Tickets",
        "called COMMODITY_NAME:Charms.NoAds",
    };
    // Contains is content with one matching fault. The order of the faults and further ones don't
    // matter, so new content doesn't disturb this test.
    for (auto* fault : expected) EXPECT_THAT(faults, testing::Contains(HasSubstr(fault)));
}

namespace {

// A copy of content/server and content/rules, in which a test can change something. Until it is destroyed, the
// server uses this copy.
class EditedContent {
public:
    // Only the two folders that tests edit are really copied, and the others are linked to save
    // time. Don't call Set for a file in a linked folder: it would write through the link into the
    // original. A link keeps its target as given, so the content folder needs an absolute path to
    // be found from the temporary folder.
    EditedContent() {
        fs::create_directories(_copy);
        for (auto& entry : fs::directory_iterator(_original)) {
            const std::string name = entry.path().filename();
            if (name == "server" || name == "rules") {
                fs::copy(fs::canonical(entry), _copy / name, fs::copy_options::recursive);
            } else {
                fs::create_symlink(entry, _copy / name);
            }
        }
        // This comes last, when the copy is complete. If a step above throws, the server still
        // uses the original folder.
        Server::UseContentFolder(_copy);
    }
    // The server goes back to the original first, so that it doesn't point to a folder that is
    // being deleted. remove_all deletes the links themselves and leaves what they lead to.
    ~EditedContent() {
        Server::UseContentFolder(_original);
        fs::remove_all(_copy);
    }

    // Puts a value into a JSON file. `place` leads to it, as in "Levels/0/Turns". Without `json`, the value is
    // removed.
    void Set(const std::string& file, const std::string& place, const std::string& json) const {
        // The tree is read from the copy, so several edits of one file add up until Restore. An
        // empty `place` has no parts, and the value then replaces the whole file, as in the row
        // for version_status.json.
        const Value tree = ParseJson(AsChars(*ReadFile(_copy / file)));
        const Value value = json.empty() ? Value() : ParseJson(json);
        WriteFile(_copy / file, ToJson(With(tree, Split(place, "/", /*skipEmpty=*/true), value)));
    }
    // This undoes all edits of the file at once. Without overwrite_existing, copy_file would fail
    // because the target exists.
    void Restore(const std::string& file) const {
        fs::copy_file(_original / file, _copy / file, fs::copy_options::overwrite_existing);
    }

private:
    // Returns a copy of `owner` in which the value at `place` is replaced. It goes down one part
    // per call and rebuilds each level on the way back: for "Levels/0/Turns", the map of the file,
    // then the list, then the map of the first level, until no part is left and the value itself
    // is returned.
    static Value With(const Value& owner, std::span<const Text> place, const Value& value) {
        if (place.empty()) return value;
        if (owner.Is<Value::List>()) {
            auto list = owner.As<Value::List>();
            // In a list, the part must be the index of an existing element. To add one, set the
            // whole list.
            const size_t index = std::stoul(place[0].Str());
            list.at(index) = With(list[index], place.subspan(1), value);
            // An element that was set to nothing disappears here, and those after it move up by
            // one. After removing "Tiers/4", the former Tiers/5, if there is one, has the index 4.
            std::erase(list, Value());
            return list;
        }
        // A missing owner becomes an empty map, so a place may name members that don't exist yet,
        // even several levels deep.
        auto map = owner.None() ? Value::Map() : owner.As<Value::Map>();
        map.Set(place[0], With(owner[place[0]], place.subspan(1), value));
        // Removing the member makes it absent from the file, which isn't the same as a member that
        // is null.
        if (map.At(place[0]).None()) map.Remove(place[0]);
        return map;
    }

    // Members are initialized before the body of the constructor, so this still gets the folder
    // that was in use before the switch.
    const fs::path _original = Server::ContentFolder();
    // The process ID keeps tests that run in parallel processes apart. Within a process, only one
    // EditedContent may exist at a time, as a second one would get the same folder.
    const fs::path _copy = fs::temp_directory_path() / Concat("edited-content-", getpid());
};

}

// What people change on purpose must not be reported.
TEST(ContentCheck, AcceptsUnusualGames) {
    // The values are JSON, so a text needs its own quotes inside the raw string, as in
    // R"("GAUNTLET")", and "" removes the place. Indexes count from 0: "3/Tasks/0" is the first
    // task of the fourth quest.
    const struct {
        const char *file, *place, *value;  // as for EditedContent::Set
    } changes[] = {
        {"server/store.json", "CoinStore/Coins600/Debit/Gems", "0"},  // free
        {"server/store.json", "TicketStore/Tickets5/Debit/Gems", "250"},  // dearer than five single ones
        {"server/store.json", "GameBoosts_LEXARO_BLITZ", ""},  // no boosters
        {"server/settings.json", "store-lobby-sections", R"(["CoinStore"])"},
        {"server/settings.json", "home-lobby-footer-buttons", ""},
        {"server/settings.json", "duel-module-config/TurnDuration", "600000"},
        {"server/quests.json", "0", ""},  // fewer daily chests
        {"server/quests.json", "3/Tasks/0", ""},
        {"server/levels.json", "Levels", R"([{"Stars": 10, "Rewards": {}}, {"Stars": 5000000}])"},
        {"server/prize_boxes.json", "Boxes/PrizeBox.Wood",
            R"({"$type": "CommodityLoot", "CommodityKey": "Gems", "Quantity": 5000000})"},
        {"server/collections.json", "Albums/0/Books/Visitors", ""},  // no legendary card
        {"server/collections.json", "PackMania/Events/0/Targets/0/Feature", R"("GAUNTLET")"},
        {"server/metagame.json", "Objects/6/EligibilityRules", "[]"},  // open for everybody
        {"server/arenas.json", "Arenas", "[]"},
        {"server/leagues.json", "Tiers/4", ""},
        {"server/adventures.json", "Levels/3",
            R"({"Id": "sea", "Turns": 50, "Score": 9999, "Board": ["* . .", ". T .", ". - F"]})"},
        {"server/adventures.json", "Stages", R"({"3": {"Coins": 0}})"},
        {"server/duels.json", "Events/0/Steps", R"([{"Rewards": {"Coins": 5}}])"},
        {"server/gauntlet.json", "Events/0/Steps/1/Boards", "9"},
        {"server/express.json", "Events/0/Turns", "0"},  // no limit
        {"server/showdown.json", "Events/0/Levels/1/TimeLimit", "6000"},
        {"server/minigames.json", "WORD_FIND/Shapes", R"([["###"]])"},
        {"server/minigames.json", "WORD_FIND/Rules/GeneratorSettings/MinVowelsRatioPercent", "50"},
        {"server/arenas.json", "Arenas/3/MostRivalScore", "100"},  // weak rivals
        {"server/cosmetics.json", "Objects/3/DateEnd", R"("2020-01-01")"},  // out of the game
        {"server/leagues.json", "Tiers/1/Rules/Name", R"("Champions")"},
        {"server/features/popups.json", "0/StartDate", R"("2099-12-24")"},
        {"server/inbox.json", "Gifts/0/Title", R"("Merry Christmas!")"},
        {"server/features/popups.json", "0/EligibilityRules/0/Params/Value", "999"},  // nobody, for now
        {"server/opponents.json", "Opponents/10/Picture", ""},
        {"server/opponents.json", "Opponents/12", ""},  // also a member of game rooms
        {"server/opponents.json", "Opponents/10/Skill", R"({"Mind": "person 1.5"})"},
        {"server/opponents.json", "Crowd/0", R"("Somebody else")"},
        {"server/game_rooms.json", "Greeting", R"("QuickEmote.001")"},
        {"server/game_rooms.json", "Rooms", "[]"},
        {"server/quick_reactions.json", "Objects/17/Active", "false"},
        {"server/residents.json", "Turn", "[0, 0]"},  // at once
        {"server/coaching.json", "Glossary/Categories", "[]"},
        {"rules/daily_puzzle.json", "HintPrices", R"([{"CommodityKey": "Coins", "MaxUsages": -1}])"},
    };
    // One copy serves all rows. Each row edits a single file, so restoring that file is enough to
    // get back to the original content.
    const EditedContent content;
    for (auto& [file, place, value] : changes) {
        SCOPED_TRACE(Concat(file, ": ", place));
        content.Set(file, place, value);
        // No name in these rows contains Misspelt, so the client knows them all, and a fault can
        // only come from the server's side. The unedited content must be free of faults too, or
        // each row fails. A failed EXPECT goes on to Restore, so it doesn't spoil the later rows.
        EXPECT_THAT(FaultsWithout("Misspelt"), testing::IsEmpty());
        content.Restore(file);
    }
}

TEST(ContentCheck, ReportsMistakes) {
    // `fault` is a part of the expected message and not all of it. Messages may count from 1 where
    // places count from 0: "Levels/29" is the thirtieth level, and the message speaks of level 30.
    const struct {
        const char *file, *place, *value;  // as for EditedContent::Set
        const char* fault;
    } mistakes[] = {
        // ---- A name leads nowhere ----
        {"server/store.json", "CoinStore/Coins600/Credit", R"({"Coin": 600})",
            "CoinStore.Coins600.Credit.Coin: there is no commodity called Coin. Did you mean Coins?"},
        {"server/new_player.json", "Coin", "1000", "no commodity called Coin"},
        {"server/showdown.json", "Terms/GemsEntryFee/Key", R"("Gem")", "no commodity called Gem"},
        {"server/settings.json", "store-lobby-sections/0", R"("FreeOffer")", "Did you mean FreeOffers?"},
        {"server/settings.json", "one-gift-a-month", "true", "no setting called one-gift-a-month"},
        {"server/settings.json", "home-lobby-fotter-buttons", "{}", "no setting called home-lobby-fotter"},
        {"server/settings.json", "duel-module-config/TurnDuration", R"("long")",
            "this value isn't possible here"},
        {"server/settings.json", "events-lobby-recommended-events-configuration/0", R"("Exercise")",
            "Did you mean Exercises?"},
        {"server/settings.json", "multiplayer-preselection-bots-ids", "[11, 267]",
            "no UserId in opponents.json called 267"},
        {"server/opponents.json", "Opponents/10/Wears/Tiles", R"("Tile.Garden.Rosr")",
            "Did you mean Tile.Garden.Rose?"},
        {"server/opponents.json", "Opponents/10/Picture", R"("Amina")", "Did you mean amina?"},
        {"server/chat_manners.json", "ToWords/0", R"("QuickPhrase.02")", "called QuickPhrase.02"},
        {"server/leagues.json", "Tiers/1/Rules/LeagueCardChest", R"("LeagueCards.Bronce")",
            "no box in prize_boxes.json called LeagueCards.Bronce"},
        {"server/adventures.json", "Events/0/AlertSpot/DynamicContentId", "9282", "called 9282"},
        {"server/features/popups.json", "3/EligibilityRules/0/Params/StrValue", R"("Moderns")",
            "no group in segments.json called Moderns"},
        {"server/features/popups.json", "0/ServerComponents/0/Data/Misspelt", "1", "it can't be read"},
        {"server/features/masters.json", "0", "", "no entry has the CurrentyCommodityKey"},
        {"server/masters.json", "Objects/1/CompletionTasks", "", "doesn't ask for"},
        {"server/masters.json", "Objects/0/ParentId", "0", "no collection with steps belongs to"},
        {"server/segments.json", "Classic",
            R"([{"Key": "PLAYER", "Params": {"$type": "PlayerRuleParams", "Type": "SEGMENT", "StrValue": "Classic"}}])",
            "who belongs to it depends on who belongs to it"},
        // ---- Two things have the same name ----
        {"server/cosmetics.json", "Objects/1/Key", R"("AvatarFrame.0001")", "has the Key AvatarFrame.0001"},
        {"server/arenas.json", "Arenas/1/Tier/TierId", "1", "has the TierId 1"},
        {"server/store.json", "SpecialOfferStore@Veterans/StarterPack",
            R"({"Credit": {"Coins": 5}, "Debit": {"Gems": 1}})", "has the listing StarterPack"},
        {"server/invitation_gift.json", "RewardId", R"("welcome")", "has the RewardId welcome"},
        // ---- A mode would fail. The running server refuses these files, too ----
        {"server/levels.json", "Levels/3/Rewards/PrizeBox.Wood", "101",
            "players can get 100 of them at once"},
        {"server/levels.json", "Levels", "[]", "at least one"},
        {"server/masters.json", "Boxes/PrizeBox.Wood/Min", "80",
            "Boxes.PrizeBox.Wood.Min: it can't be more than Max"},
        {"server/masters.json", "Currencies", "[]", "the last, the current and the next"},
        {"server/prize_boxes.json", "Boxes/PrizeBox.Wood/Entries", "[]", "always empty"},
        {"server/charms.json", "CharmVariants/0/Buff/Duration", "", "a Buff with a Duration"},
        {"server/quests.json", "0", R"({"Challenge": {"ChallengeId": 9000, "Type": "WEEKLY_EXERCISE"}})",
            "for each of 7 days"},
        {"server/quests.json", "6/Tasks/6", "", "for each of 7 days"},
        {"server/adventures.json", "Levels/0/Board/2", R"(". . t . t . . .")", "as wide as it is high"},
        {"server/adventures.json", "Levels/0/Board/3", R"(". . . . . . .")", "needs a start (*)"},
        {"server/adventures.json", "Levels/29", "", "there is no level 30"},
        {"server/duels.json", "Events/0/Steps", "[]", "needs Steps"},
        {"server/gauntlet.json", "Events/0/Steps/1/Boards", "0", "each needs Boards"},
        {"server/gauntlet.json", "Events/0/Steps/0", "", "the first level needs \"SafeZone\": true"},
        {"server/showdown.json", "Events/1/Levels/4", "", "a level for each of the Rounds"},
        {"server/showdown.json", "Events/0/Levels/1/RackSize", "0", "must be from 2 to 8"},
        {"server/minigames.json", "WORD_FIND/Shapes", "[]", "at least one"},
        {"server/minigames.json", "RARADID/Rules/GeneratorSettings/PremiumWeights", "[]", "a letter premium"},
        {"server/leagues.json", "Tiers", "[]", "at least one league"},
        {"server/opponents.json", "Residents", "[]", "need at least one"},
        {"server/opponents.json", "Opponents/10/Skill", R"({"Mind": "persn 0.7"})", "persn 0.7"},
        {"server/residents.json", "Turn", "[60]", "two numbers"},
        {"server/version_status.json", "", R"([{"Below": "new"}])", "new is no version"},
    };
    const EditedContent content;
    for (auto& [file, place, value, fault] : mistakes) {
        SCOPED_TRACE(Concat(file, ": ", place));
        content.Set(file, place, value);
        // Both conditions must hold for the same fault: it has to name the edited file and contain
        // the text. The same words about another file don't count, but additional faults are fine,
        // since one edit can break several things. Misspelt matters for one row here, whose
        // component has a member of that name.
        EXPECT_THAT(FaultsWithout("Misspelt"),
            testing::Contains(
                testing::AllOf(testing::StartsWith(Concat("content/", file, ": ")), HasSubstr(fault))));
        content.Restore(file);
    }
}

TEST(ContentCheck, ATrialRunStartsEachModeOfTheGame) {
    // The trial run registers its own services, so each one gets a process.
    auto printFaults = [] {
        // EXPECT_EXIT compares what the process writes to stderr, so this is how the faults get
        // back to the test.
        for (auto& fault : Server::FindFaultsInTrialRun()) std::cerr << fault << '\n';
        // The process has to end itself, as EXPECT_EXIT fails if the statement returns. _exit runs
        // no destructors, so the copy isn't deleted while the test still needs it.
        _exit(0);
    };
    const EditedContent content;
    // The first run shows that the unedited copy starts without faults, so the fault of the second
    // run must come from the edit. Anything else written to stderr, such as a log message, would
    // also fail this.
    EXPECT_EXIT(printFaults(), testing::ExitedWithCode(0), testing::Eq(""));

    // The edit is in minigames.json, but the fault is expected for arenas.json, where the trial
    // fails to start a game. No Restore is needed, because the copy is deleted at the end of the
    // test.
    content.Set("server/minigames.json", "RARADID/Rules/BoardSettings/ReelLength", "1");
    EXPECT_EXIT(printFaults(), testing::ExitedWithCode(0),
        HasSubstr("content/server/arenas.json: no game can be started"));
}
