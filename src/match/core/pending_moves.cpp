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

bool Contains(const std::vector<Ref<ActionBase>>& actions, const Text& id) {
    return std::ranges::any_of(actions, [&](auto& action) { return action->Id == id; });
}

// Whether the server's record contains the action. Games without a board don't record any, so they always do.
bool Shows(const GameDetailDto& game, const ActionBase& action) {
    auto classic = GetParcel<ClassicLexaroDataParcel>(game.Data);
    return !classic || Contains(classic->Actions, action.Id);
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
    Forget();
    auto name = Concat(userId, Service<DiskBasedCache>()->CacheVersionSuffix, ".dat");
    // Not in the folder of the cache, because that may be emptied at any time.
    _file = Engine::Device::DataFolder() / "PendingMoves" / name;
    auto stored = _storage->GetObject<Ref<PendingGames>>(_file);
    const bool isWhole = stored && !stored->Games.empty() &&
        std::ranges::all_of(stored->Games, [](auto& pending) { return pending && pending->Game; });
    if (!isWhole && _storage->Exists(_file)) return TellOfLoss();
    if (!stored) return;
    for (auto& pending : stored->Games) {
        Game& game = _games[pending->Game->GameId];
        game.Stored = pending;
        game.WasDisconnected = true;
    }
}

// The player relies on these moves being saved. If the file can't be read, a dialog says so after the start.
void PendingMoves::TellOfLoss() {
    std::error_code none;
    std::filesystem::rename(_file, _file.string() + ".damaged", none);
    _started = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
        if (e.State != StartupState::COMPLETE) return;
        _started.End();
        const LocalizableString title{"GAMES_DAMAGED_TITLE", "A file was damaged"};
        const LocalizableString goOn{"GAMES_DAMAGED_GO_ON", "Go on"};
        const LocalizableString message{"GAMES_DAMAGED_UNSENT",
            "A file with moves that had not been sent yet can't be read. Those moves are missing; please look at your games."};
        Engine::Dialog::Show(title.Localize(), message.Localize(), {goOn.Localize()}, nullptr);
    });
}

void PendingMoves::Forget() {
    _games.clear();
}

std::vector<Ref<GameDetailDto>> PendingMoves::Games() const {
    std::vector<Ref<GameDetailDto>> games;
    for (auto& [gameId, game] : _games) games.push_back(game.Stored->Game);
    return games;
}

void PendingMoves::Save() {
    if (_games.empty()) return _storage->DeleteObject(_file);
    auto stored = Make<PendingGames>();
    for (auto& [gameId, game] : _games) stored->Games.push_back(game.Stored);
    _storage->SaveObject(_file, stored);
}

// ---- Sending: one request per game at a time, with all moves that the server hasn't accepted yet ----

void PendingMoves::Add(Ref<GameDetailDto> record, const std::vector<Ref<ActionBase>>& actions) {
    if (actions.empty()) return;
    Game& game = _games[record->GameId];
    game.Stored->Game = record;
    for (auto& action : actions) {
        if (!Contains(game.Stored->Actions, action->Id)) game.Stored->Actions.push_back(action);
    }
    game.WasDisconnected |= !_network->HasNetworkConnectivity();
    Save();
    _storage->Finish();
}

void PendingMoves::WhenSettled(const Text& gameId, Answer<Response> callback) {
    if (callback && Has(gameId)) _games.at(gameId).Callbacks.push_back(std::move(callback));
}

void PendingMoves::Post(const Text& gameId) {
    if (!Has(gameId) || IsPosting(gameId)) return;
    Game& game = _games.at(gameId);
    game.IsPosting = true;
    game.Retry.Dispose();
    auto turn = Make<ProcessEventsRequest>();
    turn->Actions = game.Stored->Actions;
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
    if (!Has(gameId)) return;  // another player has signed in
    Game& game = _games.at(gameId);
    auto& actions = game.Stored->Actions;
    game.IsPosting = false;

    size_t taken = 0;
    if (answer->IsSuccess && answer->Data) {
        taken = std::erase_if(actions,
            [&](auto& action) { return Contains(sent, action->Id) && Shows(*answer->Data, *action); });
    }
    if (taken > 0) {
        game.Attempts = 0;
        game.Rejections = 0;
        game.Breakdowns = 0;
        game.WasWell = false;
    } else {
        OnNothingTaken(gameId, game, answer->Error);
    }

    if (actions.empty()) return Settle(gameId, answer);
    Save();
    if (taken > 0) return Post(gameId);  // moves that were made since
    if (game.Breakdowns > MaxBreakdowns) return FindWhatIsBroken(gameId, answer);
    TryAgainLater(gameId);
}

// Waits longer after each failed attempt. The first one is repeated at once.
void PendingMoves::TryAgainLater(const Text& gameId) {
    Game& game = _games.at(gameId);
    constexpr int maxSteps = 15;
    const int steps = std::min(game.Attempts - 1, maxSteps);
    game.Retry = TickerTimeout(RetryDelaySeconds * float(steps), [this, gameId] { Post(gameId); });
}

void PendingMoves::OnNothingTaken(const Text& gameId, Game& game, const Ref<Error>& error) {
    ++game.Attempts;
    const bool isBreakdown = error && error->ErrorCode == Errors::General::InternalServerError.ErrorCode;
    game.Breakdowns = isBreakdown ? game.Breakdowns + 1 : 0;
    game.WasWell &= isBreakdown;
    if (!error || !IsUndecided(*error)) ++game.Rejections;
    Log::Warn("Moves were not taken",
        {{"game_id", gameId}, {"attempts", game.Attempts}, {"error", error ? error->ToString() : "none"}});
    if (game.Rejections <= MaxRetries && !(error && IsRefusal(*error))) return;
    game.Stored->Actions.clear();
    game.Fate = MovesFate::REFUSED;
}

// After too many breakdowns, asks the server for the game alone. If that fails, too, the server is still
// broken. If it works, the server may have just recovered, so the moves are sent once more. If it still works
// after another breakdown, the moves themselves must be the cause, and they are given up.
void PendingMoves::FindWhatIsBroken(const Text& gameId, const Response& breakdown) {
    _games.at(gameId).IsPosting = true;
    _requests->SendNetworkRequest(
        Api::GetGame(gameId), [self = Weak(this), gameId, breakdown](const Response& answer) {
            if (!self || !self->Has(gameId)) return;
            Game& game = self->_games.at(gameId);
            game.IsPosting = false;
            const bool wasWell = std::exchange(game.WasWell, answer->IsSuccess);
            if (!answer->IsSuccess) return self->TryAgainLater(gameId);
            if (!wasWell) return self->Post(gameId);
            game.Fate = MovesFate::LOST;
            self->Settle(gameId, breakdown);
        });
}

void PendingMoves::Settle(const Text& gameId, const Response& answer) {
    auto game = std::move(_games.extract(gameId).mapped());
    _settled(gameId, answer, game.WasDisconnected, game.Fate);
    // Not before _settled has stored the server's record: if the program is killed in between, the moves are
    // sent again.
    Save();
    for (auto& callback : game.Callbacks) callback(answer);
}

}
