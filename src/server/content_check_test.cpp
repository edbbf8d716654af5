#include "server/content_check.h"

#include <gmock/gmock.h>

#include "base/files.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "server/core/content.h"

using namespace Lexaro;

TEST(ContentCheck, RefusesNamesThatNobodyKnows) {
    CommonServiceFactory::Register<IClock, Clock>();
    CommonServiceFactory::Register<ISettings, Server::ServerSettings>();
    auto any = [](auto&...) { return true; };
    auto none = [](auto&...) { return false; };
    EXPECT_THAT(Server::FaultsOfContent({any, any, any, any, any, any}), testing::IsEmpty());
    const auto faults = Server::FaultsOfContent({none, none, none, none, none, none});
    for (auto* fault : {"nothing fires the trigger", "no feature's .facts has", "no feature's .popups has", "no place is called",
                        ".Challenge.Label: content/texts/en_us has no text called", ".Challenge: dlc/events/", ".Challenge: dlc/icons/",
                        "dlc/tiles/", "ALBUM:", "COMMODITY_NAME:Tickets", "COMMODITY_PLURAL:Tickets", "COMMODITY_NAME:Charms.NoAds",
                        "dlc/lexaromasters/masters.ab"}) {
        EXPECT_THAT(faults, testing::Contains(testing::HasSubstr(fault)));
    }
}

TEST(ContentCheck, MissesWhatOpensTheMastersPageForANewCurrency) {
    CommonServiceFactory::Register<IClock, Clock>();
    CommonServiceFactory::Register<ISettings, Server::ServerSettings>();
    auto any = [](auto&...) { return true; };
    const auto folder = std::filesystem::temp_directory_path() / Concat("masters-", getpid());
    auto faultsWith = [&](const char* objects, const char* features) {
        WriteFile(folder / "masters.json", Concat(R"({"Currencies": [{"Id": 1, "Key": "Medals"}], "Objects": )", objects, '}'));
        WriteFile(folder / "features/masters.json", features);
        const auto faults = Server::FaultsOfContent({any, any, any, any, any, any}, folder);
        std::filesystem::remove_all(folder);
        return faults;
    };
    const char *steps = R"([{"Id": 2, "ParentId": 1}, {"Id": 3, "ParentId": 2, "CompletionTasks": ["Medals"]}])", *event = R"([{"CurrentyCommodityKey": "Medals"}])";
    EXPECT_THAT(faultsWith(steps, event), testing::IsEmpty());
    EXPECT_THAT(faultsWith(R"([{"Id": 2, "ParentId": 1}, {"Id": 3, "ParentId": 2, "Key": "Oak"}])", event), testing::ElementsAre(testing::HasSubstr("Oak doesn't ask for Medals")));
    EXPECT_THAT(faultsWith(R"([{"Id": 2, "ParentId": 1}])", event), testing::ElementsAre(testing::HasSubstr("no collection with steps belongs to Medals")));
    EXPECT_THAT(faultsWith(steps, "[]"), testing::ElementsAre(testing::HasSubstr("features/masters.json: no entry has the CurrentyCommodityKey Medals")));
}
