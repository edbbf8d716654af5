/*
 * Binds the match's service interfaces to their implementations and offers the number of turns as
 * a fact. MatchFeature holds both as functions, so nothing is registered or counted until they are
 * called.
 */
#include "match/core/register.h"

#include "match/core/api/turn_service.h"
#include "match/core/dictionary_service.h"
#include "match/core/game_data_service.h"
#include "match/core/game_service.h"
#include "match/core/turn_data.h"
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

const Feature MatchFeature{
    .services = RegisterMatchServices,
    .facts = {{"LexaroTurnCount",
        [] {
            using enum TurnType;
            // Counted afresh from the turn service at each call. Turns of types other than these
            // three are left out, so the result can be smaller than the list.
            return int(std::ranges::count_if(Service<ILexaroTurnService>()->Turns(), [](auto& turn) {
                return turn->TurnType == PLAY || turn->TurnType == SWAP || turn->TurnType == PASS;
            }));
        }}},
};

}
