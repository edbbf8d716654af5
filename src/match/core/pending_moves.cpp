#include "match/core/pending_moves.h"

#include "engine/device.h"
#include "engine/dialog.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/client_events.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "platform/games/api/records/game_routes.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

namespace {

constexpr int MaxRetries = 3;
constexpr int MaxBreakdowns = 10;
constexpr float RetryDelaySeconds = 2;

bool ContainsAction(const std::vector<Ref<ActionBase>>& actions, const Text& id) {
    return std::ranges::any_of(actions, [&](auto& action) { return action->Id == id; });
}

// Whether the server's record contains the action. Games without a board don't record any, so they always do.
bool HasRecorded(const GameDetailDto& game, const ActionBase& action) {
    auto classic = GetParcel<ClassicLexaroDataParcel>(game.Data);
    return !classic || ContainsAction(classic->Actions, action.Id);
}

// Whether the server has refused the moves for good.
bool IsRefusal(const Error& error) {
    int code = error.ErrorCode;
    return code == Errors::Turns::NotYourTurn.ErrorCode || code == Errors::Turns::GameNotPlayable.ErrorCode ||
        code == LexaroErrors::LexaroGame::UnavailableTilesUsed.ErrorCode;
}

// Whether the server hasn't even looked at the moves: the answer was lost or garbled, the server was busy or
// shut down, its disk was full, or it didn't know who was asking.
bool IsUndecided(const Error& error) {
    int code = error.ErrorCode;
    bool isGeneral = code < 0 && code > -1000 && code != Errors::General::EntityNotFound.ErrorCode;
    bool isAboutSession = code >= 4000 && code < 5000;
    return isGeneral || isAboutSession || code == LexaroErrors::General::DiskFull.ErrorCode;
}

}

// ---- On the disk ----

void PendingMoves::Load(int userId) {
    Unload();
    auto name = Concat(userId, Service<DiskBasedCache>()->CacheVersionSuffix, ".dat");
    // Not in the folder of the cache, because that may be emptied at any time.
    _file = Engine::Device::DataFolder() / "PendingMoves" / name;
    auto stored = _storage->GetObject<Ref<PendingGames>>(_file);
    const bool isWhole = stored && !stored->Games.empty() &&
        std::ranges::all_of(stored->Games, [](auto& pending) { return pending && pending->Game; });
    if (!isWhole && _storage->Exists(_file)) return ShowDamageDialog();
    if (!stored) return;
    for (auto& pending : stored->Games) {
        Game& game = _games[pending->Game->GameId];
        game.StoredGame = pending;
        game.WasDisconnected = true;
    }
}

// The player relies on these moves being saved. If the file can't be read, a dialog says so after the start.
void PendingMoves::ShowDamageDialog() {
    std::error_code none;
    std::filesystem::rename(_file, _file.string() + ".damaged", none);
    _startupStateChanged = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
        if (e.State != StartupState::COMPLETE) return;
        _startupStateChanged.End();
        const LocalizableString title{"GAMES_DAMAGED_TITLE", "A file was damaged"};
        const LocalizableString goOn{"GAMES_DAMAGED_GO_ON", "Continue"};
        const LocalizableString message{"GAMES_DAMAGED_UNSENT",
            "A file with moves that had not been sent yet can’t be read. Those moves are missing; please look at your games."};
        Engine::Dialog::Show(title.Localize(), message.Localize(), {goOn.Localize()}, nullptr);
    });
}

void PendingMoves::Unload() {
    _games.clear();
}

std::vector<Ref<GameDetailDto>> PendingMoves::Games() const {
    std::vector<Ref<GameDetailDto>> games;
    for (auto& [gameId, game] : _games) games.push_back(game.StoredGame->Game);
    return games;
}

void PendingMoves::Save() {
    if (_games.empty()) return _storage->DeleteObject(_file);
    auto stored = Make<PendingGames>();
    for (auto& [gameId, game] : _games) stored->Games.push_back(game.StoredGame);
    _storage->SaveObject(_file, stored);
}

// ---- Sending: one request per game at a time, with all moves that the server hasn't accepted yet ----

void PendingMoves::Add(Ref<GameDetailDto> record, const std::vector<Ref<ActionBase>>& actions) {
    if (actions.empty()) return;
    Game& game = _games[record->GameId];
    game.StoredGame->Game = record;
    for (auto& action : actions) {
        if (!ContainsAction(game.StoredGame->Actions, action->Id)) game.StoredGame->Actions.push_back(action);
    }
    game.WasDisconnected |= !_network->HasNetworkConnectivity();
    Save();
}

void PendingMoves::WhenSettled(const Text& gameId, Answer<Response> callback) {
    if (callback && HasMoves(gameId)) _games.at(gameId).Callbacks.push_back(std::move(callback));
}

void PendingMoves::Post(const Text& gameId) {
    if (!HasMoves(gameId) || IsPosting(gameId)) return;
    Game& game = _games.at(gameId);
    game.IsPosting = true;
    game.RetryTimer.Dispose();
    auto turn = Make<ProcessEventsRequest>();
    turn->Actions = game.StoredGame->Actions;
    _requests->SendNetworkRequest(
        Api::TakeTurn(turn, gameId), [self = Weak(this), gameId, turn](const Response& answer) {
            if (self) self->OnAnswer(gameId, turn->Actions, answer);
        });
}

void PendingMoves::PostAll() {
    for (auto& [gameId, game] : _games) Post(gameId);
}

// ---- The server's answer ----

void PendingMoves::OnAnswer(
    const Text& gameId, const std::vector<Ref<ActionBase>>& sent, const Response& answer) {
    if (!HasMoves(gameId)) return;  // another player has signed in
    Game& game = _games.at(gameId);
    auto& actions = game.StoredGame->Actions;
    game.IsPosting = false;

    size_t acceptedCount = 0;
    if (answer->IsSuccess && answer->Data) {
        acceptedCount = std::erase_if(actions, [&](auto& action) {
            return ContainsAction(sent, action->Id) && HasRecorded(*answer->Data, *action);
        });
    }
    if (acceptedCount > 0) {
        game.FailedAttempts = 0;
        game.Rejections = 0;
        game.Breakdowns = 0;
        game.WasServerWorking = false;
    } else {
        OnNothingAccepted(gameId, game, answer->Error);
    }

    if (actions.empty()) return Settle(gameId, answer);
    Save();
    if (acceptedCount > 0) return Post(gameId);  // moves that were made since
    if (game.Breakdowns > MaxBreakdowns) return FindCauseOfBreakdowns(gameId, answer);
    TryAgainLater(gameId);
}

// Waits longer after each failed attempt. The first one is repeated at once.
void PendingMoves::TryAgainLater(const Text& gameId) {
    Game& game = _games.at(gameId);
    constexpr int maxSteps = 15;
    const int steps = std::min(game.FailedAttempts - 1, maxSteps);
    game.RetryTimer = TickerTimeout(RetryDelaySeconds * float(steps), [this, gameId] { Post(gameId); });
}

void PendingMoves::OnNothingAccepted(const Text& gameId, Game& game, const Ref<Error>& error) {
    ++game.FailedAttempts;
    const bool isBreakdown = error && error->ErrorCode == Errors::General::InternalServerError.ErrorCode;
    game.Breakdowns = isBreakdown ? game.Breakdowns + 1 : 0;
    game.WasServerWorking &= isBreakdown;
    if (!error || !IsUndecided(*error)) ++game.Rejections;
    Log::Warn("Moves were not taken",
        {{"game_id", gameId}, {"attempts", game.FailedAttempts},
            {"error", error ? error->ToString() : "none"}});
    if (game.Rejections <= MaxRetries && !(error && IsRefusal(*error))) return;
    game.StoredGame->Actions.clear();
    game.Fate = MovesFate::REFUSED;
}

// After too many breakdowns, asks the server for the game alone. If that fails, too, the server is still
// broken. If it works, the server may have just recovered, so the moves are sent once more. If it still works
// after another breakdown, the moves themselves must be the cause, and they are given up.
void PendingMoves::FindCauseOfBreakdowns(const Text& gameId, const Response& breakdown) {
    _games.at(gameId).IsPosting = true;
    _requests->SendNetworkRequest(
        Api::GetGame(gameId), [self = Weak(this), gameId, breakdown](const Response& answer) {
            if (!self || !self->HasMoves(gameId)) return;
            Game& game = self->_games.at(gameId);
            game.IsPosting = false;
            const bool wasServerWorking = std::exchange(game.WasServerWorking, answer->IsSuccess);
            if (!answer->IsSuccess) return self->TryAgainLater(gameId);
            if (!wasServerWorking) return self->Post(gameId);
            game.Fate = MovesFate::LOST;
            self->Settle(gameId, breakdown);
        });
}

void PendingMoves::Settle(const Text& gameId, const Response& answer) {
    auto game = std::move(_games.extract(gameId).mapped());
    _onSettled(gameId, answer, game.WasDisconnected, game.Fate);
    // Not before _onSettled has stored the server's record: if the program is killed in between, the moves
    // are sent again.
    Save();
    for (auto& callback : game.Callbacks) callback(answer);
}

}
