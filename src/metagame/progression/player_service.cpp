/*
 * Serves player lookups, searches and favourite changes around one repository of shared models.
 * Domain events keep that repository current: clearing the cache swaps in an empty one, updated
 * games look up their opponents ahead of time, and a loaded profile is copied into the model
 * already known. Searches and lookups by code go straight to the server and build new models, so a
 * caller may hold a model that the repository doesn't know. A favourite change therefore has to
 * reach both.
 */
#include "metagame/progression/player_service.h"

#include "framework/mvvm/client_events.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/score_service.h"
#include "metagame/api/triggers.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/game_events.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/play/api/records/game.h"
#include "sdk/analytics/api/records/client_events.h"
#include "social/api/chat_room_service.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/players.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

void LexaroPlayerService::Init() {
    // Callers may still hold models from the old repository. FindKnownPlayer doesn't find those in
    // the new one, so later profile events and block changes no longer reach them.
    auto resetRepository = [this](auto&) { _repository = Make<PlayerRepository>(); };
    _connections += DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>(resetRepository);
    _connections += DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>([this](auto& e) {
        // The returned model is dropped and nobody waits for an answer. The call only makes the
        // repository know the opponent before a screen asks for it.
        for (int opponent : e.Opponents) GetPlayer(opponent, nullptr);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<BasePlayerUpdatedEvent>([this](auto& e) {
        // When PlayerRepository raises this event, it has already updated its model.
        auto knownPlayer = e.FromProfile ? _repository->FindKnownPlayer(e.Player->UserId) : nullptr;
        // The model is filled in place, so whoever got it from GetPlayer sees the profile's
        // values. A player that was never looked up is skipped, and no model is made for it.
        if (knownPlayer) knownPlayer->Hydrate(*e.Player);
    });
}

// ---- Searches ----

static void ListPlayers(
    TypedRequest<PlayerListResponse> request, Answer<ILexaroPlayerService::Players> callback) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(request), [callback = std::move(callback)](const auto& answer) {
            // Stays empty if the request fails, so the caller can't tell a failure from a search
            // without matches. The callback is called in both cases.
            ILexaroPlayerService::Players players;
            if (answer->IsSuccess && answer->Data) {
                for (auto& record : answer->Data->Players) {
                    players.push_back(Make<LexaroPlayerModel>(*record));
                }
            }
            callback(players);
        });
}

void LexaroPlayerService::SearchPlayers(const Text& query, int take, Answer<Players> callback) {
    auto request = Make<PlayerSearchRequest>();
    request->Query = query;
    request->Take = take;
    ListPlayers(Api::SearchPlayers(request), std::move(callback));
}

void LexaroPlayerService::RandomPlayer(int count, PlayerSearchRule rule, Answer<Players> callback) {
    auto request = Make<PlayerRandomRequest>();
    request->Rule = rule;
    request->Take = count;
    ListPlayers(Api::GetRandomPlayers(request), std::move(callback));
}

void LexaroPlayerService::GetBySecret(const Text& code, Answer<Player, Ref<Error>> callback) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetPlayerBySecret(code), [callback = std::move(callback)](const auto& answer) {
            const bool isFound = answer->IsSuccess && answer->Data && answer->Data->Player;
            // A successful answer without a player also gives null here, so callers have to test
            // the player and not rely on the error alone.
            callback(isFound ? Make<LexaroPlayerModel>(*answer->Data->Player) : nullptr, answer->Error);
        });
}

void LexaroPlayerService::ShowPlayerProfile(int userId, Node* sourceButton) {
    if (Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::PROFILE)) {
        Service<ITriggerService>()->CheckTrigger(
            Triggers::ClickLockedProfile, /*callback=*/nullptr, /*allowDynamic=*/false);
        return;
    }
    // The answer can come after the button's screen has closed, so the button is held weakly and
    // the waiting callback doesn't keep it alive.
    GetPlayer(userId, [source = Weak(sourceButton)](const Player& player) {
        if (player && player->IsRealPlayer()) {
            Service<INavigationService>()->Navigate(Make<ScoreNavigationModel>(player, source.Get()));
        }
    });
}

// ---- Favourites and blocked players ----

namespace {

struct FavoriteEvent : AnalyticsEvent {
    Text PlayerId;
    bool IsFavorite, FromProfile;
    // Read when the event is constructed. FavoritePlayer does that after the server's answer, so
    // the level and the count are those of that moment, not of the tap.
    int PlayerLevel = Service<ILexaroProfileService>()->Self()->Level;
    int ThisUserFavourites = Service<ISocialPlayerService>()->GetFavoritesCount();

    FavoriteEvent(int playerId, bool isFavorite, bool fromProfile)
        : PlayerId(Concat(playerId)), IsFavorite(isFavorite), FromProfile(fromProfile) {}
    Text GetAnalyticsEventName() const override { return "favourite_action"; }
    bool TrackMarketing() const override { return true; }
    Value GetDefaultValue() const override { return PlayerId; }
    std::vector<Text> GetEventIndices() const override {
        // With FromProfile the indices are "favourite_action" and "profile". Otherwise the base
        // class chooses them.
        return FromProfile ? std::vector<Text>{GetAnalyticsEventName(), "profile"}
                           : AnalyticsEvent::GetEventIndices();
    }
    Value::Map ToEventSpec() const override {
        return {{"is_favorite", IsFavorite}, {"from_profile", FromProfile}, {"player_id", PlayerId},
            {"player_level", PlayerLevel}, {"this_user_favourites", ThisUserFavourites},
            {"action_type", IsFavorite ? "favorite_add" : "favorite_remove"}};
    }
};

}

void LexaroPlayerService::FavoritePlayer(
    Player player, bool isFavorite, Answer<HarbixResponse<>> callback, bool fromProfile) {
    // Either source is enough to refuse. The callback then gets the error before this method
    // returns, and no request is sent. The player must not be null.
    if (player->IsBlocked || Service<IChatRoomLexaroService>()->IsUserBlocked(player->UserId)) {
        return callback(HarbixDataState::ERROR);
    }
    auto onAnswer = [self = Weak(this), player, isFavorite, fromProfile, callback = std::move(callback)](
                        const Ref<Response>& answer) {
        // Comes before the check of self, so the caller gets an answer even if the service has
        // gone. The flag hasn't been changed yet at this point.
        callback(HarbixResponse<>(answer));
        if (!self) return;
        if (!answer->IsSuccess) {
            return self->Log()
                .WithDimension("error", HarbixResponse<>(answer).ToString())
                .Warn("Error favoring player");
        }
        // The caller's model may come from a search and differ from the repository's, so both get
        // the flag. If they are the same object, it is set twice to the same value. The second is
        // null for a player the repository doesn't know.
        for (auto& model : {player, self->_repository->FindKnownPlayer(player->UserId)}) {
            if (!model) continue;
            model->SetFlag(LexaroPlayerFlags::FAVORITE, isFavorite);
            model->RaiseChange();
        }
        // FavoriteEvent reads the favourites count in the next statement, so a count that a
        // handler adjusts during this call is already included.
        LexaroFavoriteStateChangedEvent::Raise(player->UserId, isFavorite);
        Service<IDataEventService>()->Publish(FavoriteEvent(player->UserId, isFavorite, fromProfile));
    };
    Service<INetworkRequestService>()->SendNetworkRequest(
        isFavorite ? Api::AddFavorite(player->UserId) : Api::RemoveFavorite(player->UserId),
        std::move(onAnswer));
}

void LexaroPlayerService::GetFavoritesCount(Answer<HarbixResponse<int>> callback) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::CountFavorites(), [callback = std::move(callback)](const auto& answer) {
            // A success without data is treated as an error, so the caller can tell an unknown
            // number from a real 0.
            if (answer->IsSuccess && answer->Data) return callback(HarbixResponse<int>(answer->Data->Count));
            Log::Warn(
                "Error receiving number of favourites", {{"error", HarbixResponse<>(answer).ToString()}});
            callback(HarbixDataState::ERROR);
        });
}

void LexaroPlayerService::ToggleUserBlocked(int userId, bool blocked) {
    if (auto known = _repository->FindKnownPlayer(userId)) known->IsBlocked = blocked;
}

}
