/*
 * Tries the comparison of the client's files with the server's content on small pieces of JSON in
 * memory. Each test passes a lambda in place of the client: for FindClientFileFaults it returns a
 * parsed file, an empty Value or throws, and for FindTextsBeyondSeries it says whether a text
 * exists. The expectations look for parts of messages, so further faults don't matter unless a
 * test rules them out. The fixture chooses the content folder and registers the services before a
 * test body runs.
 */
#include "server/checks/client_files_check.h"

#include <gmock/gmock.h>

#include "base/json.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "server/core/content.h"

using namespace Lexaro;
using testing::HasSubstr;

namespace {

struct ClientFilesCheck : testing::Test {
    ClientFilesCheck() {
        // The folder of the preset "race" has no texts.
        const char* complete = std::getenv("LEXARO_CONTENT");
        // Without the variable, the folder stays the one that is already in use.
        if (complete) Server::UseContentFolder(complete);
        CommonServiceFactory::Register<IClock, Clock>();
        CommonServiceFactory::Register<ISettings, Server::ServerSettings>();
    }
};

}

// The client's files are compared with those in content/server.
TEST_F(ClientFilesCheck, ReportsNamesThatTheServerDoesNotHave) {
    // The mapper asks for stages with 3 and with 2 levels, but Stage has only the places A and B,
    // so 3 is a fault and 2 isn't. The Ids 0 and 2 leave a gap at 1.
    const std::map<std::string, const char*> files = {
        {"globals/data/commodities/CommodityThemeRepository",
            R"({"Commodities": [{"Id": "Gem"}, {"Id": "Coins"}], "Chests": [{"Id": "TIER_1_DEFAULT"}]})"},
        {"lobby/store/prefabs/PrePurchaseThemeAssetRepository",
            R"({"Cards": [{"Id": "Common"}, {"Id": "Epik"}], "Chests": [{"Id": "TIER_1"}, {"Id": "TIER1"}]})"},
        {"dlc/leaguetiersr15/shared/LeagueTiersRepositoryR15", R"({"_config": [{"Id": 0}, {"Id": 2}]})"},
        {"dlc/gauntlet/stages/GauntletStageMapper", R"({"Map": [[3, "Stage"], [2, "Stage"]]})"},
        {"dlc/gauntlet/stages/Stage", R"({"GauntletStageVM": {"_levelTransforms": ["A", "B"]}})"},
        {"lobby/scenes2/Lobby2", R"({"LobbyScene": {"_tabs": [{"view": "LOBBY_STORE"}]}})"},
        {"hints/HintVM", R"({"HintVM": {"_styles": [{}]}})"},
    };

    const auto faults = Server::FindClientFileFaults([&](const std::string& file) {
        const auto found = files.find(file);
        return found == files.end() ? Value() : ParseJson(found->second);
    });

    for (auto* expected : {"no commodity called Gem. Did you mean Gems?", "no rarity called Epik",
             "no chest is called TIER1", "the Id 1 is missing", "Stage has places for 2 levels, not for 3",
             "there are 1 styles", "the view LOBBY_CHALLENGES is missing"}) {
        EXPECT_THAT(faults, testing::Contains(HasSubstr(expected)));
    }
    // The space after TIER_1 keeps it from matching longer names such as TIER_1_DEFAULT.
    for (auto* right : {"called Coins", "called Common", "TIER_1 ", "Id 0 ", "not for 2", "LOBBY_STORE"}) {
        EXPECT_THAT(faults, testing::Not(testing::Contains(HasSubstr(right))));
    }
}

TEST_F(ClientFilesCheck, ABrokenFileDoesNotHideTheFaultsOfOthers) {
    const auto faults = Server::FindClientFileFaults([](const std::string& file) {
        if (file == "hints/HintVM") throw FormatError("a comma is missing");
        return file.ends_with("GauntletStageMapper") ? ParseJson(R"({"Map": [[5]]})") : Value();
    });

    // The row [5] lacks its second element. This must be reported although another file threw an
    // exception.
    EXPECT_THAT(faults, testing::Contains(HasSubstr("each row needs the number of levels")));
}

TEST_F(ClientFilesCheck, FindsTextsThatContinueASeries) {
    // quick_reactions.json has the phrases from 001 to 008.
    auto findWith = [](std::string_view last) {
        // Comparing the keys as texts works because their numbers are padded to three digits.
        return Server::FindTextsBeyondSeries(
            [last](const Text& key) { return key.View().starts_with("QuickPhrase.") && key.View() <= last; });
    };

    EXPECT_THAT(findWith("QuickPhrase.008"), testing::IsEmpty());
    // ElementsAre wants exactly one fault, so the phrases up to 008 must not be in the result.
    EXPECT_THAT(findWith("QuickPhrase.009"), testing::ElementsAre(HasSubstr("the text QuickPhrase.009")));
}
