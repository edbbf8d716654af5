/*
 * Sends the player's answer to a game to the server: accept, decline or give up. AcceptGame builds
 * its request by hand and then changes the local game itself. DeclineGame and ForfeitGame go
 * through UseRules, which first loads the word list and then runs the game rules on a copy; the
 * changed copy and the request that the rules collected go to PlayTurn together.
 */
#include "app/games/start/answer_game.h"

#include "match/core/api/dictionary_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/games/game_queries.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/game_progress_manager.h"
#include "rules/play/rack_tiles.h"

namespace Lexaro {

// Calls `use` with the rules, which work on a copy of the game. If the game's word list can't be loaded,
// `use` is dropped uncalled, and with it the answer that it holds.
static void UseRules(Ref<GameDetailDto> game, Function<void(HxGameProgressManager&)> use) {
    // A game without a locale gets the US English word list.
    auto locale = game->GameLocale().value_or(GameLocale::English_US);
    Service<IDictionaryService>()->UseManager(
        locale, false, [game, use = std::move(use)](Ref<DictionaryManager> words) {
            if (!words) return;
            // The rules exist only during this callback, so `use` must not keep the reference.
            // What has to last, such as CurrentGame and the request, is handed on before it
            // returns.
            HxGameProgressManager rules(DeepCopy(game));
            rules.Init(words);
            use(rules);
        });
}

// Does nothing if the player has started the game or has answered already.
void AcceptGame(const Text& gameId) {
    const auto game = Service<IGameDataService>()->GetGameById(gameId);
    const auto ownState =
        game ? PlayerOf(*GetParcelOrFail<ClassicLexaroDataParcel>(game->Data), OwnUserId()) : nullptr;
    // An unknown game skips these checks, and the accept action is sent with the id alone.
    if (game) {
        const bool isPending = ownState && ownState->Status == LexaroPlayerStatus::Pending;
        if (!isPending || game->Players.front()->UserId == OwnUserId()) return;
    }
    auto request = Make<ProcessEventsRequest>();
    request->Actions.emplace_back(Make<AcceptGameAction>())->UserId = OwnUserId();
    Service<INetworkRequestService>()->SendNetworkRequest(Api::TakeTurn(request, gameId), nullptr);
    // The local game is changed without waiting for the server's answer. The check above has
    // returned unless ownState is set and pending, so it isn't null here.
    if (!game) return;
    ownState->Status = LexaroPlayerStatus::Play;
    game->Status = GameStatus::Playing;
}

void DeclineGame(Ref<GameDetailDto> game, Answer<bool> sent) {
    UseRules(std::move(game), [posted = std::move(sent)](HxGameProgressManager& rules) {
        // A multiplayer game gets a leave action for this player alone, whoever's turn it is.
        if (rules.CurrentGame->IsMultiplayer()) {
            auto leave = Make<PlayerLeaveByRejectAction>();
            leave->UserId = OwnUserId();
            leave->TurnDate = Clock::Instance()->ServerTime();
            rules.ProcessAction(leave);
        } else if (rules.CurrentGame->CurrentPlayerId == OwnUserId()) {
            rules.RejectGame();
        } else {
            // RejectGame would reject it in the name of the player whose turn it is.
            rules.ForfeitOutOfTurn(OwnUserId());
        }
        Service<IGameDataService>()->PlayTurn(rules.CurrentGame, rules.GetProcessRequest());
        // Reported right after the turn was handed over; the server's answer isn't awaited.
        posted(true);
    });
}

void ForfeitGame(Ref<GameDetailDto> game, Answer<bool> onForfeited) {
    // The lambda is mutable because it moves `over` into the inner callback below.
    UseRules(std::move(game), [over = std::move(onForfeited)](HxGameProgressManager& rules) mutable {
        if (rules.CurrentGame->CurrentPlayerId == OwnUserId()) {
            rules.Forfeit(OwnUserId());
        } else {
            rules.ForfeitOutOfTurn(OwnUserId());
        }
        // A null answer counts as a failure, just like one without success.
        Service<IGameDataService>()->PlayTurn(rules.CurrentGame, rules.GetProcessRequest(),
            [over = std::move(over)](auto answer) { over(answer && answer->IsSuccess); });
    });
}

}
