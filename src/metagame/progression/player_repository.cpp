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
        auto player = _hardCoded[userId] = Make<LexaroPlayerModel>(userId, name);
        player->UserName = name;
        return player;
    };
    for (int userId : SEARCHING_USERS) add(userId, LexaroPlayerModel::DEFAULT_SEARCHING_NAME);
    add(FtueBotId, "Dovo")->IsVisibleBot = true;
}

// ---- Lookup ----

PlayerRepository::Player PlayerRepository::Known(int userId) const {
    auto found = _players.find(userId);
    return found == _players.end() ? nullptr : found->second;
}

PlayerRepository::Player PlayerRepository::Lookup(int userId) {
    if (_hardCoded.contains(userId)) return _hardCoded.at(userId);
    if (userId == _profile->Self()->UserId) return _profile->Self();
    if (auto known = Known(userId)) return known;
    auto kept = IsRealUser(userId) ? _profile->TryGetCachedPlayer(userId) : nullptr;
    return _players[userId] = kept ? Make<LexaroPlayerModel>(*kept)
                                   : Make<LexaroPlayerModel>(userId, LexaroPlayerModel::DEFAULT_DISPLAY_NAME);
}

// The player's own model and the hard-coded ones are always valid.
bool PlayerRepository::IsValid(const Player& player) const {
    return player != Known(player->UserId) || IsFresh(player->CacheTime, InvalidAfter);
}

PlayerRepository::Player PlayerRepository::GetPlayer(int userId, Answer<Player> callback) {
    auto player = Lookup(userId);
    const bool fromServer = IsRealUser(userId) && Known(userId);
    if (fromServer && !IsFresh(player->CacheTime, StaleAfter)) Refresh(userId);
    if (!fromServer || IsValid(player)) {
        callback(player);
    } else {
        _waiting[userId].push_back(std::move(callback));
    }
    return player;
}

void PlayerRepository::GetPlayers(const std::vector<int>& userIds, Answer<Players> callback) {
    Players valid;
    std::vector<int> missing;
    for (int userId : userIds) {
        if (!IsRealUser(userId)) continue;
        if (auto player = Lookup(userId); IsValid(player)) {
            valid.push_back(player);
        } else if (std::ranges::count(missing, userId) == 0) {
            missing.push_back(userId);
        }
    }
    if (missing.empty()) return callback(valid);
    if (missing.size() > MaxPlayersRequestCount) {
        Log::Error("Max players count reached when trying to request Players from server in PlayerRepository",
            {{"total_user_ids_count", int(userIds.size())}, {"uncapped_pending_count", int(missing.size())}});
        missing.resize(MaxPlayersRequestCount);
    }
    Fetch(missing, [valid, callback = std::move(callback)](Players fetched) {
        fetched.insert(fetched.end(), valid.begin(), valid.end());
        callback(fetched);
    });
}

// ---- Requests ----

void PlayerRepository::Refresh(int userId) {
    if (_underWay.contains(userId) || std::ranges::count(_pending, userId) > 0) return;
    _pending.push_back(userId);
    if (_pending.size() == 1) _routines.Start(SendPendingAtEndOfFrame());
}

Routine PlayerRepository::SendPendingAtEndOfFrame() {
    co_await EndOfFrame();
    Fetch(std::exchange(_pending, {}), nullptr);
}

void PlayerRepository::Fetch(std::vector<int> userIds, Answer<Players> callback) {
    _underWay.insert(userIds.begin(), userIds.end());
    auto request = Make<PlayerListRequest>();
    request->UserIds = userIds;
    auto onAnswer = [self = Weak(this), userIds, callback = std::move(callback)](
                        const Ref<ResponseOf<PlayerListResponse>>& answer) {
        if (!self) return;
        for (int userId : userIds) self->_underWay.erase(userId);
        if (!answer->IsSuccess || !answer->Data) {
            Log::Warn("Failed getting PlayerListResponse");
            self->RetryLater();
            return callback({});
        }
        Players players;
        for (auto& record : answer->Data->Players) players.push_back(self->Take(record));
        // Players that the server doesn't know are answered, too. They keep the default name.
        for (int userId : userIds) {
            if (self) self->AnswerWaiting(userId);
        }
        callback(players);
    };
    Service<INetworkRequestService>()->SendNetworkRequest(Api::GetPlayers(request), std::move(onAnswer));
}

PlayerRepository::Player PlayerRepository::Take(const Ref<BasePlayer>& record) {
    auto player = Known(record->UserId);
    if (!player) player = _players[record->UserId] = Make<LexaroPlayerModel>();
    record->LastRefresh = Clock::Instance()->ServerTime();
    player->Hydrate(*record);
    BasePlayerUpdatedEvent::Raise(record, false);
    return player;
}

void PlayerRepository::AnswerWaiting(int userId) {
    auto waiting = _waiting.extract(userId);
    if (!waiting) return;
    auto player = Known(userId);
    for (auto& callback : waiting.mapped()) callback(player);
}

void PlayerRepository::RetryLater() {
    _retry = TickerTimeout(RetryAfterSeconds, [this] {
        for (auto& [userId, callbacks] : _waiting) Refresh(userId);
    });
}

}
