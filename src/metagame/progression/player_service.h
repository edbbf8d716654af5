// Looks up players, searches for them, and changes the player's favourites.
#pragma once
#include "framework/mvvm/of_player.h"
#include "metagame/progression/player_repository.h"

namespace Lexaro {

struct PlayersOfPlayer {
    // Exists from the start and is only swapped for another one, so the methods use it without a
    // null check.
    Ref<PlayerRepository> _repository = Make<PlayerRepository>();  // replaced to forget all players
};

// OfPlayer is inherited privately: the methods here can use _repository directly, but code that
// holds the service can't reach it.
class LexaroPlayerService : public BaseService,
                            OfPlayer<PlayersOfPlayer>,
                            public ILexaroPlayerService,
                            public Tracked {
public:
    Player GetPlayer(int userId, Answer<Player> callback) override {
        return _repository->GetPlayer(userId, std::move(callback));
    }
    void GetPlayers(const std::vector<int>& userIds, Answer<Players> callback) override {
        _repository->GetPlayers(userIds, std::move(callback));
    }

    void SearchPlayers(const Text& query, int take, Answer<Players> callback) override;
    void RandomPlayer(int count, PlayerSearchRule rule, Answer<Players> callback) override;
    void GetBySecret(const Text& code, Answer<Player, Ref<Error>> callback) override;

    // Returns before the profile opens if the player's data still has to be fetched.
    void ShowPlayerProfile(int userId, Engine::Node* sourceButton) override;

    void FavoritePlayer(
        Player player, bool isFavorite, Answer<HarbixResponse<>> callback, bool fromProfile) override;
    void GetFavoritesCount(Answer<HarbixResponse<int>> callback) override;
    // Changes only the known model and sends nothing to the server.
    void ToggleUserBlocked(int userId, bool blocked) override;

private:
    // Connects the event handlers. Until it has run, a cache clear or a loaded profile doesn't
    // reach _repository.
    void Init() override;
};

}
