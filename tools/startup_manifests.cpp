// startup_manifests FILE: the lists that a client needs before anybody can sign in, as the server would send them. The program has
// them with it, so that its first start needn't wait for them.
#include <iostream>

#include "app/startup/api/records/client_storage.h"
#include "base/files.h"
#include "metagame/api/records/metagame_objects.h"
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "server/economy/commodities.h"
#include "server/economy/metagame.h"
#include "server/players/levels.h"
#include "wire/serializers.h"

using namespace Lexaro;

int main(int count, char** arguments) try {
    if (count != 2) throw InvalidArgument("call it with FILE");
    CommonServiceFactory::Register<IClock, Clock>();
    CommonServiceFactory::Register<ISettings, Server::ServerSettings>();
    CachedStartupConfigs manifests;
    manifests.CommodityManifest = Server::AllCommodities();
    manifests.AchievementsManafest = Server::AllLevels();
    manifests.Metagame = Server::AllMetagameObjects();
    if (!WriteFile(arguments[1], Serializers().Serialize(manifests))) {
        throw IoError(Concat("Cannot write ", arguments[1]));
    }
} catch (const std::exception& e) {
    std::cerr << "startup_manifests: " << e.what() << '\n';
    return 1;
}
