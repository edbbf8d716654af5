#include "modes/ladders/duels/duels_matchmaking.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "match/core/api/dictionary_service.h"
#include "match/core/game_actions.h"
#include "metagame/api/profile_service.h"
#include "modes/ladders/duels/duels_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/game_progress_manager.h"

namespace Lexaro {

static constexpr float TIMEOUT_FOR_MATCH = 6;

template <class A>
static bool HasAction(const GameDetailDto& game, std::optional<int> userId = std::nullopt) {
    auto rules = GetParcel<GameRulesDataParcel>(game.Data);
    return rules && std::ranges::any_of(rules->Actions, [&](auto& action) { return action.template Is<A>() && (!userId || action->UserId == userId); });
}

// The server takes the entry whether or not anybody still waits for the game.
DuelsMatchmaking::DuelsMatchmaking(const Ref<LexaroGameCreateRequest>& request, Listener listener) : _listener(std::move(listener)) {
    _timeoutForCreateGame = TickerTimeout(TIMEOUT_FOR_MATCH, [failed = _listener.Failed] { failed(nullptr); });
    Service<IGameDataService>()->CreateGame(request, [self = Weak(this), isPaid = request->ExpectedEntryCost->Quantity > 0](Ref<ResponseOf<GameDetailDto>> answer) {
        if (answer->IsSuccess) {
            if (isPaid) Service<ILexaroProfileService>()->RefreshInventory();  // an earlier try may have paid
            TheDuels()->ResetNextEntryCooldown();
        }
        if (self) self->OnGameCreated(answer);
        else if (answer->IsSuccess) Forfeit(answer->Data);
    });
}

Text DuelsMatchmaking::GameId() const { return _game->GameId; }

void DuelsMatchmaking::Forfeit(Ref<GameDetailDto> game) {
    if (!game || game->IsGameOver()) return;
    PlayerPrefsProxy::PutBool(MATCHED_WITH_USER_PREF, false);
    TreeClimbHelper::ForfeitFailedMatch(Response::Success<GameDetailDto>(game));
}

void DuelsMatchmaking::OnGameCreated(const Ref<ResponseOf<GameDetailDto>>& answer) {
    _timeoutForCreateGame.Dispose();
    if (!answer->IsSuccess || !answer->Data) return _listener.Failed(answer->Error ? answer->Error : Make<Error>());
    _game = answer->Data;
    _updates = DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>([this](const GamesUpdatedEvent& updated) {
        for (auto& game : updated.GameDtos) Read(game);
    });
    _listener.Created(*_game);
    Read(answer->Data);
}

void DuelsMatchmaking::Read(const Ref<GameDetailDto>& game) {
    if (!_game || game->GameId != _game->GameId) return;
    _game = game;
    auto opponent = std::ranges::find_if(game->Players, [](auto& player) {
        return player->UserId != OwnUserId() && Constants::UserConstants::IsRealUser(player->UserId);
    });
    if (opponent != game->Players.end() && !std::exchange(_hasOpponent, true)) {
        PlayerPrefsProxy::PutBool(MATCHED_WITH_USER_PREF, true);
        _listener.OpponentFound((*opponent)->UserId);
        AnteUp();
    }
    if (HasAction<ResolveAntesAction>(*game) && !std::exchange(_isResolved, true)) _listener.AntesResolved();
}

// Not before the words are loaded: with the last ante the clock begins to run.
void DuelsMatchmaking::AnteUp() {
    if (HasAction<AnteUpAction>(*_game, OwnUserId())) return;
    Service<IDictionaryService>()->UseManager(*_game->GameLocale(), false, [self = Weak(this)](Ref<DictionaryManager> words) {
        if (!self || !self->_game || !words) return;
        HxGameProgressManager rules(DeepCopy(self->_game));
        rules.Init(words);
        auto ante = Make<AnteUpAction>();
        ante->UserId = OwnUserId();
        rules.ProcessAction(ante);
        auto request = rules.GetProcessRequest();
        GameActionsController::PublishPosted(*self->_game, request->Actions);
        Service<IGameDataService>()->PlayTurnNow(self->_game, request, [self](const Ref<ResponseOf<GameDetailDto>>& answer) {
            if (self && answer->IsSuccess && answer->Data) self->Read(answer->Data);
        });
    });
}

}
