/*
 * Runs the content check on the program's own content and on small folders written for a single
 * case. ClientThatKnows answers all questions about names alike, so the faults of the files
 * themselves can be told from those of unknown names. FaultsOf writes the given files, checks them
 * and removes them again. In the tables of cases, a null fault means that the content must pass,
 * which shows that a small difference decides.
 */
#include "server/content_check.h"

#include <gmock/gmock.h>

#include "base/files.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "server/core/content.h"

using namespace Lexaro;

// Returns a client that knows either all names or none.
static Server::ClientNames ClientThatKnows(bool allNames) {
    // One lambda serves functions with one and with two arguments. `auto&` also binds to the
    // constant texts they are given.
    auto knows = [allNames](auto&...) { return allNames; };
    // Fills the six members of ClientNames in the order of their declaration.
    return {knows, knows, knows, knows, knows, knows};
}

TEST(ContentCheck, ReportsUnknownNames) {
    CommonServiceFactory::Register<IClock, Clock>();
    CommonServiceFactory::Register<ISettings, Server::ServerSettings>();
    // Also guards the real content: a mistake in one of its files fails here. As nothing is
    // reported now, the faults below can only come from the client's answers.
    EXPECT_THAT(Server::FindContentFaults(ClientThatKnows(/*allNames=*/true)), testing::IsEmpty());

    const auto faults = Server::FindContentFaults(ClientThatKnows(/*allNames=*/false));
    // Parts of messages, each of which must occur in at least one fault. Further faults are
    // allowed. Some name real entries, such as QuickEmote001, so removing those from the content
    // means changing this list.
    const char* expected[] = {
        "nothing fires the trigger",
        "no feature's .facts has",
        "no feature's .popups has",
        "no place is called",
        ".Challenge.Label: content/texts/en_us has no text called",
        ".Challenge: dlc/events/",
        ".Challenge: dlc/icons/",
        "dlc/tiles/",
        "quickreactions/emoticons.ab has no QuickEmote001",
        "content/texts/en_us has no text called QuickPhrase.001",
        "ALBUM:",
        "COMMODITY_NAME:Tickets",
        "COMMODITY_PLURAL:Tickets",
        "COMMODITY_NAME:Charms.NoAds",
        "dlc/lexaromasters/masters.ab",
    };
    for (auto* fault : expected) {
        EXPECT_THAT(faults, testing::Contains(testing::HasSubstr(fault)));
    }
}

// Returns the faults of a folder with only these files, for a client that knows all names.
static std::vector<std::string> FaultsOf(const std::map<std::string, std::string>& files) {
    // Registered here as well, because each test can be run alone.
    CommonServiceFactory::Register<IClock, Clock>();
    CommonServiceFactory::Register<ISettings, Server::ServerSettings>();
    // The process number keeps test programs that run at the same time apart. Within one program
    // the folder is the same for each case, so it must be removed before the next.
    const auto folder = std::filesystem::temp_directory_path() / Concat("content-", getpid());
    for (auto& [name, text] : files) WriteFile(folder / name, text);
    const auto faults = Server::FindContentFaults(ClientThatKnows(/*allNames=*/true), folder);
    std::filesystem::remove_all(folder);
    return faults;
}

TEST(ContentCheck, LeavesOutTheFilesOfEditors) {
    // The name ends in .json but the text isn't JSON, so an empty result shows that the file was
    // passed over.
    EXPECT_THAT(FaultsOf({{".#store.json", "me@here.4711:1"}}), testing::IsEmpty());
}

TEST(ContentCheck, ReportsWhatTheMastersPageOfACurrencyLacks) {
    // Step 3 has the parent 2, which has the parent 1, the Id of the currency Medals. That chain
    // ties the step to the currency.
    const std::string step = R"({"Id": 3, "ParentId": 2, "Key": "Oak", "CompletionTasks": ["Medals"]})";
    const std::string event = R"([{"CurrentyCommodityKey": "Medals"}])";
    // The first case is complete. Each of the others lacks one piece: the event, the task that
    // asks for Medals, or the step itself.
    const struct {
        std::string steps, events;
        const char* fault;
    } cases[] = {
        {step, event, nullptr},
        {step, "[]", "features/masters.json: no entry has the CurrentyCommodityKey Medals"},
        {R"({"Id": 3, "ParentId": 2, "Key": "Oak"})", event, "Oak doesn't ask for Medals"},
        {"{}", event, "no collection with steps belongs to Medals"},
    };
    for (auto& [steps, events, fault] : cases) {
        // `steps` becomes the last element of Objects, so it must be one JSON object. "{}" stands
        // for no step and keeps the list valid.
        const auto masters =
            Concat(R"({"Currencies": [{"Id": 1, "Key": "Medals"}], "Objects": [{"Id": 2, "ParentId": 1}, )",
                steps, "]}");
        const auto faults = FaultsOf({{"masters.json", masters}, {"features/masters.json", events}});
        if (fault) {
            // Exactly one fault is expected, so a missing piece must not cause further complaints.
            EXPECT_THAT(faults, testing::ElementsAre(testing::HasSubstr(fault)));
        } else {
            EXPECT_THAT(faults, testing::IsEmpty());
        }
    }
}

TEST(ContentCheck, ReportsCopiesThatPlayersCannotBuyOrWin) {
    // Cases come with a counterpart where a copy is allowed: Shop@Veterans may not define Deal
    // anew, but may give "Shop" as its value.
    const struct {
        const char *file, *text, *fault;
    } cases[] = {
        {"store.json", R"({"Shop": {"Deal": {}}, "Shop@Veterans": {"Deal": {}}})", "has the listing Deal"},
        {"store.json", R"({"Shop": {"Deal": {}}, "Shop@Veterans": {"Deal": "Shop"}})", nullptr},
        {"arenas.json", R"({"Arenas": [{"Tier": {"TierId": 1}}, {"Tier": {"TierId": 1}}]})",
            "has the TierId 1"},
        {"duels.json", R"({"Events": [{"Name": "Hill"}, {"Name": "Hill"}]})", "has the Name Hill"},
        {"collections.json", R"({"PackMania": {"Events": [{"Targets": [{"Feature": "DUEL"}]}]}})",
            "nobody gets these packs in DUEL"},
        {"collections.json", R"({"PackMania": {"Events": [{"Targets": [{"Feature": "GAUNTLET"}]}]}})",
            nullptr},
    };
    for (auto& [file, text, fault] : cases) {
        // All cases fail at the same lines, so the message needs the text to show which one it
        // was.
        SCOPED_TRACE(text);
        const auto faults = FaultsOf({{file, text}});
        if (fault) {
            EXPECT_THAT(faults, testing::ElementsAre(testing::HasSubstr(fault)));
        } else {
            EXPECT_THAT(faults, testing::IsEmpty());
        }
    }
}

TEST(ContentCheck, ReportsDuplicateIdsAndKeys) {
    // The same tile stands in the list twice. Places count from 0, so the second is Objects[1],
    // and it gives two faults, first for the Id and then for the Key.
    const std::string tile = R"({"Id": 1, "Key": "Oak", "MetagameObjectType": "Tile"})";
    EXPECT_THAT(FaultsOf({{"cosmetics.json", Concat(R"({"Objects": [)", tile, ", ", tile, "]}")}}),
        testing::ElementsAre(testing::HasSubstr("Objects[1]: another one has the Id 1"),
            testing::HasSubstr("another one has the Key Oak")));
}
