// Stores the games that are played on a board, and who plays in them. Only this class writes their tables.
#pragma once
#include "rules/play/api/records/game.h"
#include "server/core/database.h"

namespace Lexaro::Server {

class GameStore {
public:
    explicit GameStore(Database& database) : _database(database) {}

    // Null if there is no such game or it can't be read, and if the given user doesn't play in it.
    Ref<GameDetailDto> Find(const Text& id) const;
    Ref<GameDetailDto> Find(const Text& id, int userId) const;
    void Save(const GameDetailDto& game) const;
    void AddPlayers(
        const GameDetailDto& game) const;  // the players of a new game, which must be saved already

    // `knownVersions` has the versions of games that the client knows. Returns the games in the player's
    // list that have another version. Removes all games in the list from `knownVersions`, so that those
    // remain which the client can forget.
    std::vector<Ref<GameDetailDto>> FindChanged(int userId, OrderedMap<Text, int>& knownVersions) const;

    // The same for the results of games with others, including those that the player has left.
    std::vector<Ref<GameSummaryDto>> FindChangedResults(
        int userId, OrderedMap<Text, int>& knownVersions) const;

    // The first game in the player's list for which `matches` returns true, or null.
    Ref<GameDetailDto> FindOpen(int userId, const std::function<bool(const GameDetailDto&)>& matches) const;

    // The player's latest game for which `matches` returns true, or null. Looks at no more than `maxGames`
    // games.
    Ref<GameDetailDto> FindLast(
        int userId, int maxGames, const std::function<bool(const GameDetailDto&)>& matches) const;

    // The player's games in which the time of the player on turn has run out by `date`. No timer ends such
    // games: the server looks for them when one of the players sends a request.
    std::vector<Ref<GameDetailDto>> FindOverdue(int userId, DateTime date) const;
    std::optional<DateTime> FindDeadline(const Text& id) const;  // when the player on turn runs out of time
    std::vector<Text> GamesWithDeadline() const;  // the ids of all games that have a deadline

    // ---- Players. A game disappears from the list of a player who leaves it. ----

    std::vector<int> PlayersOf(const Text& id) const;
    // The ids of games in which both play. Without `includeLeftGames`, only those that `userId` hasn't left.
    // `userId` should be a person: computer players have too many games.
    std::vector<Text> FindShared(int userId, int otherId, bool includeLeftGames = true) const;
    int CountOpen(int userId) const;  // the games in the player's list
    // The players of each game in the list of `userId`.
    std::vector<std::vector<int>> PlayersOfOpenGames(int userId) const;
    // Whether `otherId` plays in a game with `userId` and hasn't left it.
    bool IsPeer(int userId, int otherId) const;
    // Everybody who has played with `userId`, by default only in games that neither of them has left.
    std::vector<int> OpponentsOf(int userId, bool includeLeftGames = false) const;
    // Opponents in the player's list who have no account: computer players, also those that were removed.
    std::vector<int> OpponentsWithoutAccount(int userId) const;
    bool HasLeft(const Text& id, int userId) const;
    void Leave(const Text& id, int userId) const;
    void Close(const Text& id) const;  // all players leave the game

private:
    Database& _database;
};

}
