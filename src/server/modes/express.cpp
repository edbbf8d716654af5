#include "server/modes/express.h"

#include "modes/api/records/tree_climb.h"
#include "platform/foundation/clock.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/limit_parcels.h"
#include "server/core/content.h"

namespace Lexaro::Server {

static constexpr int FreeBoosts = 1;

static Ref<LexaroExpressResponse> Offer() { return ReadContent<LexaroExpressResponse>("express.json"); }

static int UsualTurns() {
    const Text setting = ReadSettings().Get("express-module-config", "{}");
    return FromJson<ExpressModuleConfig>(setting.View())->TurnLimit;
}

Ref<Response> ListExpressEvents(Call&) { return Response::Success<LexaroExpressResponse>(Offer()); }

Ref<GameDetailDto> NewExpressGame(const Text& id, const std::vector<int>& players, GameLocale locale, const Text& eventKey) {
    auto offer = Offer();
    auto event = std::ranges::find_if(offer->Events, [&](auto& each) {
        return each->Key == eventKey && each->Active && Clock::Instance()->ServerTime() < each->EndDate + each->GracePeriod;
    });
    const bool usual = event == offer->Events.end();
    const int size = usual ? offer->DefaultBoardLayoutSize : (*event)->BoardLayoutSize;
    auto game = NewClassicGame(id, players, ReadBoard(ContentFolder() / Concat("rules/boards/express_", size, ".txt"), locale), locale);

    auto limit = Make<TurnLimitDataParcel>();
    limit->TurnLimit = usual ? UsualTurns() : (*event)->Turns;
    limit->StatusOnExpire = GameStatus::Won;
    game->Data.push_back(limit);
    game->Config->Modules.insert(game->Config->Modules.end(), {"ExpressGameModule", "TurnLimitGameModule"});
    game->GameMode = GameMode::MODERN;  // whose boosts it has, at the same prices
    OfferBoosts(*game, FreeBoosts);
    game->GameMode = GameMode::EXPRESS;
    return game;
}

}
