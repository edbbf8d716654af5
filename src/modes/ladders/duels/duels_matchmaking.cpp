/*
 * Carries one search from the request for a game to the moment when both antes are in. The
 * constructor sends the request, and OnGameCreated puts the game into an OpenMatch and registers
 * for what happens in it. From then on, newer records of the game, from GamesUpdatedEvent or from
 * the answer to the ante, go into UpdateRecord, and the match's callbacks move the search on: an
 * opponent leads to AnteUp, and resolved antes lead to the listener. The destructor forfeits a
 * match that is still held, so HandOver has to come first if the duel is to go on.
 */
#include "modes/ladders/duels/duels_matchmaking.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "match/core/api/dictionary_service.h"
#include "match/core/game_actions.h"
#include "match/core/open_match.h"
#include "metagame/api/profile_service.h"
#include "modes/ladders/duels/duels_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/game_progress_manager.h"

namespace Lexaro {

static constexpr float TIMEOUT_FOR_MATCH = 6;

// The answer is handled even if this object is gone, because the server has charged the entry all the same.
DuelsMatchmaking::DuelsMatchmaking(const Ref<LexaroGameCreateRequest>& request, Listener listener)
    : _listener(std::move(listener)) {
    // The timeout only reports and doesn't withdraw the request. A game that arrives after 6
    // seconds still reaches the handler below.
    _timeoutForCreateGame =
        TickerTimeout(TIMEOUT_FOR_MATCH, [failed = _listener.Failed] { failed(nullptr); });
    Service<IGameDataService>()->CreateGame(request,
        [self = Weak(this), isPaid = request->ExpectedEntryCost->Quantity > 0](
            Ref<ResponseOf<GameDetailDto>> answer) {
            if (answer->IsSuccess) {
                // The board shows the currencies.
                if (isPaid) Service<ILexaroProfileService>()->RefreshInventory();
                TheDuels()->ResetNextEntryCooldown();
            }
            if (self) {
                self->OnGameCreated(answer);
            } else if (answer->IsSuccess) {
                // Nobody is left to play this game, so it is given up instead of leaving an
                // opponent waiting in it.
                Forfeit(answer->Data);
            }
        });
}

DuelsMatchmaking::~DuelsMatchmaking() {
    if (_match) Forfeit(_match->Record());
}

// Needs a match, so it may be called only after the game was created and before HandOver.
Text DuelsMatchmaking::GameId() const {
    return _match->Record()->GameId;
}

void DuelsMatchmaking::HandOver() {
    // Ends before the match is released, because the handler of this connection reads the match
    // through GameId.
    _gamesConnection.End();
    _match = nullptr;
}

void DuelsMatchmaking::Forfeit(Ref<GameDetailDto> game) {
    if (!game || game->IsGameOver()) return;
    // DuelsLeaderboardService takes this flag as a duel whose result is still open, which no
    // longer holds for a forfeited game.
    PlayerPrefsProxy::PutBool(MATCHED_WITH_USER_PREF, false);
    TreeClimbHelper::ForfeitFailedMatch(Response::Success<GameDetailDto>(game));
}

void DuelsMatchmaking::OnGameCreated(const Ref<ResponseOf<GameDetailDto>>& answer) {
    _timeoutForCreateGame.Dispose();
    if (!answer->IsSuccess || !answer->Data) {
        // A success without data counts as a failure too. The new Error keeps it apart from a
        // timeout, which is reported with null.
        return _listener.Failed(answer->Error ? answer->Error : Make<Error>());
    }
    _match = Make<OpenMatch>(OwnUserId());
    _match->RegisterOpponentFound([this](int userId) {
        PlayerPrefsProxy::PutBool(MATCHED_WITH_USER_PREF, true);
        _listener.OpponentFound(userId);
        AnteUp();
    });
    _match->RegisterAntesResolved([this] {
        // Lets the listener hear of the antes once, even if the match reports them again.
        if (_isResolved) return;
        _isResolved = true;
        _listener.AntesResolved();
    });
    _gamesConnection =
        DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>([this](const GamesUpdatedEvent& updated) {
            auto game =
                std::ranges::find(updated.GameDtos, GameId(), [](auto& each) { return each->GameId; });
            if (game != updated.GameDtos.end()) _match->UpdateRecord(*game);
        });
    _listener.Created(*answer->Data);
    // Comes after the registrations and after Created, so that the listener knows the game before
    // this first record can set off a callback.
    _match->UpdateRecord(answer->Data);
}

static void SendAnte(Weak<OpenMatch> match, const Ref<DictionaryManager>& dictionary) {
    const auto game = match->Record();
    // The rules process the ante on a deep copy, so the record held by the match changes only
    // through UpdateRecord.
    HxGameProgressManager rules(DeepCopy(game));
    rules.Init(dictionary);
    auto ante = Make<AnteUpAction>();
    ante->UserId = OwnUserId();
    rules.ProcessAction(ante);
    auto request = rules.GetProcessRequest();
    GameActionsController::PublishPostedActions(*game, request->Actions);
    Service<IGameDataService>()->PlayTurnNow(
        game, request, [match](const Ref<ResponseOf<GameDetailDto>>& answer) {
            if (match && answer->IsSuccess && answer->Data) match->UpdateRecord(answer->Data);
        });
}

// Stakes the player's ante when the dictionary is loaded, because the clock starts with the last ante.
void DuelsMatchmaking::AnteUp() {
    const auto actions = ActionsOf(*_match->Record());
    const bool hasStaked = std::ranges::any_of(actions,
        [](auto& action) { return action.template Is<AnteUpAction>() && action->UserId == OwnUserId(); });
    if (hasStaked) return;
    // The search can end while the dictionary is loading. The weak reference then keeps an ante
    // from being staked in an abandoned game.
    Service<IDictionaryService>()->UseManager(*_match->Record()->GameLocale(), /*useCommon=*/false,
        [match = Weak<OpenMatch>(_match)](const Ref<DictionaryManager>& dictionary) {
            if (match && dictionary) SendAnte(match, dictionary);
        });
}

}
