// startup_manifests FILE
//
// Writes the lists that the client needs before the player can sign in, as the server would send them. They
// are packed with the program, so that its first start doesn't have to wait for a download.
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
    if (count != 2) throw InvalidArgument("the argument must be FILE");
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
    std::cerr << e.what() << '\n';
    return 1;
}
