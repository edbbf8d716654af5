/*
 * Hands out one shared model per player and keeps it up to date from the server. A lookup tries
 * the hard-coded players, the player's own profile, the known models and the saved records, in
 * that order. GetPlayer collects outdated ids until the end of the frame, while GetPlayers
 * requests missing ones directly. Both end in FetchPlayers, whose answer updates the models
 * through Take and then releases the waiting callbacks.
 */
#include "metagame/progression/player_repository.h"

#include "metagame/api/profile_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/board/api/constants/user_ids.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"

namespace Lexaro {

using namespace Constants::UserConstants;

static constexpr int FtueBotId = 2;
static constexpr size_t MaxPlayersRequestCount = 200;
// Older data is still used, but refreshed in the background.
static const TimeSpan StaleAfter = TimeSpan::FromSeconds(198);
// Callers don't get older data, but wait for the server's answer.
static const TimeSpan InvalidAfter = TimeSpan::FromDays(7);
static constexpr float RetryAfterSeconds = 3;

PlayerRepository::PlayerRepository() {
    auto add = [&](int userId, const char* name) {
        auto player = _hardCodedPlayers[userId] = Make<LexaroPlayerModel>(userId, name);
        player->UserName = name;
        return player;
    };
    for (int userId : SEARCHING_USERS) add(userId, LexaroPlayerModel::DEFAULT_SEARCHING_NAME);
    add(FtueBotId, "Dovo")->IsVisibleBot = true;
}

// ---- Lookup ----

PlayerRepository::Player PlayerRepository::FindKnownPlayer(int userId) const {
    auto found = _players.find(userId);
    return found == _players.end() ? nullptr : found->second;
}

PlayerRepository::Player PlayerRepository::FindOrAddPlayer(int userId) {
    if (_hardCodedPlayers.contains(userId)) return _hardCodedPlayers.at(userId);
    if (userId == _profile->Self()->UserId) return _profile->Self();
    if (auto known = FindKnownPlayer(userId)) return known;
    auto savedRecord = IsRealUser(userId) ? _profile->TryGetCachedPlayer(userId) : nullptr;
    // The model is stored even if it has just the default name. Callers can hold it at once, and
    // Take later fills the same object.
    return _players[userId] = savedRecord
        ? Make<LexaroPlayerModel>(*savedRecord)
        : Make<LexaroPlayerModel>(userId, LexaroPlayerModel::DEFAULT_DISPLAY_NAME);
}

// The player's own model and the hard-coded ones are always valid.
bool PlayerRepository::IsValid(const Player& player) const {
    return player != FindKnownPlayer(player->UserId) || IsFresh(player->CacheTime, InvalidAfter);
}

// Returns a model at once, but the callback may come later. With data 200 seconds old it runs now
// and a refresh starts; with data 8 days old it waits for the server's answer.
PlayerRepository::Player PlayerRepository::GetPlayer(int userId, Answer<Player> callback) {
    auto player = FindOrAddPlayer(userId);
    const bool fromServer = IsRealUser(userId) && FindKnownPlayer(userId);
    if (fromServer && !IsFresh(player->CacheTime, StaleAfter)) Refresh(userId);
    if (!fromServer || IsValid(player)) {
        callback(player);
    } else {
        _waitingCallbacks[userId].push_back(std::move(callback));
    }
    return player;
}

void PlayerRepository::GetPlayers(const std::vector<int>& userIds, Answer<Players> callback) {
    Players validPlayers;
    std::vector<int> missingIds;
    for (int userId : userIds) {
        if (!IsRealUser(userId)) continue;
        if (auto player = FindOrAddPlayer(userId); IsValid(player)) {
            validPlayers.push_back(player);
        } else if (std::ranges::count(missingIds, userId) == 0) {
            missingIds.push_back(userId);
        }
    }
    if (missingIds.empty()) return callback(validPlayers);
    if (missingIds.size() > MaxPlayersRequestCount) {
        Log::Error("Max players count reached when trying to request Players from server in PlayerRepository",
            {{"total_user_ids_count", int(userIds.size())},
                {"uncapped_pending_count", int(missingIds.size())}});
        // With 250 missing ids, the last 50 are left out of both the request and the answer.
        missingIds.resize(MaxPlayersRequestCount);
    }
    FetchPlayers(missingIds, [validPlayers, callback = std::move(callback)](Players fetched) {
        // The fetched players come first, so the order differs from userIds. After a failure
        // fetched is empty, and the caller still gets the valid ones.
        fetched.insert(fetched.end(), validPlayers.begin(), validPlayers.end());
        callback(fetched);
    });
}

// ---- Requests ----

void PlayerRepository::Refresh(int userId) {
    if (_requestedIds.contains(userId) || std::ranges::count(_pendingIds, userId) > 0) return;
    _pendingIds.push_back(userId);
    // Only the first id of a frame starts the routine. Three different ids in one frame give one
    // request with all three.
    if (_pendingIds.size() == 1) _routines.Start(SendPendingAtEndOfFrame());
}

Routine PlayerRepository::SendPendingAtEndOfFrame() {
    co_await EndOfFrame();
    FetchPlayers(std::exchange(_pendingIds, {}), nullptr);
}

void PlayerRepository::FetchPlayers(std::vector<int> userIds, Answer<Players> callback) {
    _requestedIds.insert(userIds.begin(), userIds.end());
    auto request = Make<PlayerListRequest>();
    request->UserIds = userIds;
    auto onAnswer = [self = Weak(this), userIds, callback = std::move(callback)](
                        const Ref<ResponseOf<PlayerListResponse>>& answer) {
        if (!self) return;
        // Needed after a failure too, as Refresh ignores ids that are still in this set.
        for (int userId : userIds) self->_requestedIds.erase(userId);
        if (!answer->IsSuccess || !answer->Data) {
            Log::Warn("Failed getting PlayerListResponse");
            // The callbacks in _waitingCallbacks stay queued for the retry. Only the callback of
            // this request is answered now, with an empty list.
            self->RetryLater();
            return callback({});
        }
        Players players;
        for (auto& record : answer->Data->Players) players.push_back(self->Take(record));
        // Players that the server doesn't know are answered, too. They keep the default name.
        for (int userId : userIds) {
            // A callback can end the repository's life, so self is tested before each id.
            if (self) self->AnswerWaitingCallers(userId);
        }
        callback(players);
    };
    Service<INetworkRequestService>()->SendNetworkRequest(Api::GetPlayers(request), std::move(onAnswer));
}

PlayerRepository::Player PlayerRepository::Take(const Ref<BasePlayer>& record) {
    auto player = FindKnownPlayer(record->UserId);
    if (!player) player = _players[record->UserId] = Make<LexaroPlayerModel>();
    // Set before Hydrate and the event, so that both get the record with its new time.
    record->LastRefresh = Clock::Instance()->ServerTime();
    player->Hydrate(*record);
    BasePlayerUpdatedEvent::Raise(record, false);
    return player;
}

void PlayerRepository::AnswerWaitingCallers(int userId) {
    // Taken out of the map first, since a callback may call GetPlayer for the same id and add to
    // the map again.
    auto waiting = _waitingCallbacks.extract(userId);
    if (!waiting) return;
    auto player = FindKnownPlayer(userId);
    for (auto& callback : waiting.mapped()) callback(player);
}

void PlayerRepository::RetryLater() {
    _retryTimer = TickerTimeout(RetryAfterSeconds, [this] {
        // Ids without a waiting caller aren't retried here. The next GetPlayer asks for them.
        for (auto& [userId, callbacks] : _waitingCallbacks) Refresh(userId);
    });
}

}
