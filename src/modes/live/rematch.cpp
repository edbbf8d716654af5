/*
 * Settles which client creates the game of a rematch, and turns repeated declines into a block
 * that ends by itself. For a rematch, the opponent's answer or a timeout leads to CreateGame,
 * which uses up the stored function. For declines, two lists of end times are loaded at the start
 * and saved after each decline that counts; the session asks them whether the current game may be
 * played live, and a timer makes it available again.
 */
#include "modes/live/rematch.h"

#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "match/core/api/game_service.h"
#include "modes/api/records/settings.h"
#include "modes/live/live_matches.h"
#include "platform/games/game_queries.h"
#include "platform/services/user_service.h"
#include "social/api/records/reactions.h"

namespace Lexaro {

// ---- The next game ----

void LiveRematch::Request(Action<> create) {
    _isRequested = true;
    _create = std::move(create);
    _gameTimeout.Start(double(Settings::PeerDataTimeout()));
    // The opponent creates the game. If it doesn't come in time, _gameTimeout creates it.
    if (!_offersToCreate && _live.Model.IsOpponentTryingRematch) return;
    // Set before the message goes out, because OnWishReceived ignores answers while there is no
    // offer.
    _offersToCreate = true;
    _live.Connection.SendRematch(
        /*requiresFeedback=*/true, /*isTrying=*/true, Service<ILexaroGameService>()->OpponentsIds());
}

void LiveRematch::OnSessionStarted() {
    _offersToCreate = false;
    _isRequested = false;
    _live.Model.IsOpponentTryingRematch = false;
}

void LiveRematch::OnCloseBoard() {
    _gameTimeout.Stop();
    _isRequested = false;
    // On the way to another board the wish is kept, since LiveSession still reads it to recognise
    // a rematch.
    if (!_live.IsNavigatingToBoard()) _live.Model.IsOpponentTryingRematch = false;
}

// Answers without requiring feedback, so that the two clients don't keep answering each other.
void LiveRematch::OnWishRequested(int opponentId) {
    _live.Connection.SendRematch(/*requiresFeedback=*/false, _offersToCreate, {opponentId});
}

void LiveRematch::OnWishReceived(int opponentId, const ValueContextMessageDto& message) {
    // A wish that belongs to another game than the current one doesn't count.
    const bool isOpponentTrying = ToLower(message.Value) == "true" && message.Context == _live.Model.GameId;
    if (isOpponentTrying) _live.Model.IsOpponentTryingRematch = true;
    if (!_offersToCreate) return;
    // If players 12 and 40 both offer, 12 creates the game, while the client of 40 withdraws its
    // offer. Its _gameTimeout keeps running in case the game doesn't come. If the opponent isn't
    // trying, there is nothing to settle and the game is created at once.
    if (!_live.Model.IsOpponentTryingRematch || OwnUserId() < opponentId) {
        CreateGame();
    } else {
        _offersToCreate = false;
    }
}

void LiveRematch::CreateGame() {
    _gameTimeout.Stop();
    // Emptied before the call, so a timeout and a late answer can't both create a game.
    if (auto create = std::exchange(_create, {})) create();
}

// ---- Opponents who keep declining ----

static constexpr auto DeclinedKey = "livepvp-repeated-decline-time-margin",
                      BlockedKey = "livepvp-user-blocked-time-by-repeated-decline";
static const Setting<int> DeclinedSeconds{DeclinedKey, 30};
static const Setting<int> BlockedSeconds{BlockedKey, 300};

// Reads entries such as "103=2027-03-10T15:00:00Z", and leaves out those that have ended.
InviteBlocks::ExpiryTimes InviteBlocks::LoadExpiryTimes(const char* key) {
    ExpiryTimes times;
    for (auto& entry : Split(PlayerPrefsProxy::GetString(PlayerKey(key)), ",", true)) {
        const auto parts = Split(entry, "=");
        const auto user = ParseNumber<int>(parts[0]);
        // An entry that doesn't split into exactly two parts gets no date and is skipped.
        const auto until = parts.size() == 2 ? DateTime::Parse(parts[1]) : std::nullopt;
        if (user && until && *until > DateTime::UtcNow()) times.Set(*user, *until);
    }
    return times;
}

// Replaces the whole stored list. Entries that have ended are written too; loading drops them.
void InviteBlocks::SaveExpiryTimes(const char* key, const ExpiryTimes& times) {
    std::vector<std::string> entries;
    for (auto& [user, until] : times) {
        entries.push_back(Concat(user, '=', until.Format("yyyy-MM-ddTHH:mm:ssZ")));
    }
    PlayerPrefsProxy::PutString(PlayerKey(key), Join(entries, ","));
}

InviteBlocks::InviteBlocks(LiveMatches& live)
    : _live(live),
      _declineCountsUntil(LoadExpiryTimes(DeclinedKey)),
      _blockedUntil(LoadExpiryTimes(BlockedKey)),
      _unblockTimer([this] {
          // Other states are left alone, as SetAvailable would overwrite a waiting or connected
          // one.
          if (_live.Model.Is(LivePVPState::DISABLED)) _live.Session.SetAvailable();
      }) {}

// LiveSession calls this before Leave, whose SetAvailable then already sees a new block. Declines
// during a block don't prolong it.
void InviteBlocks::OnDeclined(int userId) {
    if (IsBlocked(userId)) return;
    const DateTime now = Clock::Instance()->DeviceTime();
    // With 30 and 300 seconds, declines at 0 and 20 s block until 320 s. If the second comes at 40
    // s, the first no longer counts, and the new one counts until 70 s.
    if (now < _declineCountsUntil.Get(userId)) {
        _declineCountsUntil.Remove(userId);
        _blockedUntil.Set(userId, now.AddSeconds(BlockedSeconds()));
        _unblockTimer.Start(double(BlockedSeconds()));
    } else {
        _declineCountsUntil.Set(userId, now.AddSeconds(DeclinedSeconds()));
    }
    SaveExpiryTimes(DeclinedKey, _declineCountsUntil);
    SaveExpiryTimes(BlockedKey, _blockedUntil);
}

bool InviteBlocks::IsBlocked(int userId) const {
    return Clock::Instance()->DeviceTime() < _blockedUntil.Get(userId);
}

bool InviteBlocks::IsCurrentGameBlocked() const {
    return std::ranges::any_of(_live.Model.Players, [this](auto& player) { return IsBlocked(player.first); });
}

void InviteBlocks::OnOpenBoard() {
    for (auto& [user, presence] : _live.Model.Players) {
        if (IsBlocked(user)) {
            // Waits only for what is left: a block until 15:05 leaves 120 seconds if the board
            // opens at 15:03.
            _unblockTimer.Start((_blockedUntil.Get(user) - Clock::Instance()->DeviceTime()).TotalSeconds());
        }
    }
}

}
