// Finds players by id, by name or at random, shows their profiles, and marks favourites.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "metagame/api/player_model.h"
#include "social/api/enums/players.h"

namespace Engine {
class Node;
}

namespace Lexaro {

// Raised when the server has sent new data about a player.
struct BasePlayerUpdatedEvent : SingletonEvent<BasePlayerUpdatedEvent> {
    Ref<BasePlayer> Player;
    bool FromProfile = false;  // the data is the player's whole profile
};

struct LexaroFavoriteStateChangedEvent : SingletonEvent<LexaroFavoriteStateChangedEvent> {
    int UserID = 0;
    bool IsFavorite = false;
};

// There is one model for each player id. The service returns it at once and updates it when the server
// answers, so views only need to bind the model.
class ILexaroPlayerService : public virtual IBaseService {
public:
    using Player = Ref<LexaroPlayerModel>;
    using Players = std::vector<Player>;

    // Never returns null. Until the server has sent the player's data, the model has a default name. The
    // callback waits for the data, and only gets null if the service is reset first.
    virtual Player GetPlayer(int userId, Answer<Player> callback = nullptr) = 0;
    // Answers with the players that could be loaded, in any order.
    virtual void GetPlayers(const std::vector<int>& userIds, Answer<Players>) = 0;

    // These answer with separate models, which aren't updated later, and with none after a failure.
    virtual void SearchPlayers(const Text& query, int maxCount, Answer<Players>) = 0;
    virtual void RandomPlayer(int count, PlayerSearchRule, Answer<Players>) = 0;
    virtual void GetBySecret(const Text& code, Answer<Player, Ref<Error>>) = 0;

    // Opens the profile of a player. Does nothing while the opponent is still being searched for.
    virtual void ShowPlayerProfile(int userId, Engine::Node* sourceButton = nullptr) = 0;

    virtual void FavoritePlayer(
        Player, bool isFavorite, Answer<HarbixResponse<>> = nullptr, bool fromProfile = false) = 0;
    virtual void GetFavoritesCount(Answer<HarbixResponse<int>>) = 0;
    virtual void ToggleUserBlocked(int userId, bool blocked) = 0;  // only updates the model
};

}
