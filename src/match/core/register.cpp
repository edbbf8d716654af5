#include "match/core/register.h"

#include "match/core/dictionary_service.h"
#include "match/core/game_data_service.h"
#include "match/core/game_service.h"
#include "match/core/turn_service.h"
#include "platform/games/peer_data_service.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

static void RegisterMatchServices() {
    using Services = CommonServiceFactory;
    Services::Register<ILexaroTurnService, LexaroTurnService>();
    Services::Register<ILexaroGameService, LexaroGameService>();
    Services::Register<IDictionaryService, DictionaryService>();
    Services::Register<IGameDataService, GameDataService>();
    Services::Register<IPeerDataUpdaterService, PeerDataUpdaterService>();
}

const Feature MatchFeature{.services = RegisterMatchServices};

}
