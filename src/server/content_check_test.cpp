#include "server/content_check.h"

#include <gmock/gmock.h>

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
                        "dlc/tiles/", "ALBUM:"}) {
        EXPECT_THAT(faults, testing::Contains(testing::HasSubstr(fault)));
    }
}
