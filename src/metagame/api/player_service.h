#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "metagame/api/player_model.h"
#include "social/api/enums/players.h"

namespace Engine {
class Node;
}

namespace Lexaro {

// The server has said something new of a player.
struct BasePlayerUpdatedEvent : SingletonEvent<BasePlayerUpdatedEvent> {
    Ref<BasePlayer> Player;
    bool FromProfile = false;  // with his whole profile
};

struct LexaroFavoriteStateChangedEvent : SingletonEvent<LexaroFavoriteStateChangedEvent> {
    int UserID = 0;
    bool IsFavorite = false;
};

// Everybody, by id. Each has one model, which is filled in and kept fresh in place: views just bind it.
class ILexaroPlayerService : public virtual IBaseService {
public:
    using Player = Ref<LexaroPlayerModel>;
    using Players = std::vector<Player>;

    // Never null: until the server has answered, a nameless one. The callback waits for that; it gets null only at a teardown.
    virtual Player GetPlayer(int userId, Answer<Player> callback = nullptr) = 0;
    // those that could be had, in any order
    virtual void GetPlayers(const std::vector<int>& userIds, Answer<Players>) = 0;

    // These are models of their own, which nobody keeps fresh; none after a failure.
    virtual void SearchPlayers(const Text& query, int take, Answer<Players>) = 0;
    virtual void RandomPlayer(int count, PlayerSearchRule, Answer<Players>) = 0;
    virtual void GetBySecret(const Text& code, Answer<Player, Ref<Error>>) = 0;

    // His statistics beside the player's. Nothing for one who is still looked for.
    virtual void ShowPlayerProfile(int userId, Engine::Node* sourceButton = nullptr) = 0;

    virtual void FavoritePlayer(
        Player, bool isFavorite, Answer<HarbixResponse<>> = nullptr, bool fromProfile = false) = 0;
    virtual void GetFavoritesCount(Answer<HarbixResponse<int>>) = 0;
    virtual void ToggleUserBlocked(int userId, bool blocked) = 0;
};

}
