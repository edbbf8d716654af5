// The games on a board, and who sits in them. No other file of the server reads or writes their tables.
#pragma once
#include "rules/play/api/records/game.h"
#include "server/core/database.h"

namespace Lexaro::Server {

class GameStore {
public:
    explicit GameStore(Database& database) : _database(database) {}

    Ref<GameDetailDto> Find(const Text& id) const;              // or null, also when it can't be read
    Ref<GameDetailDto> Find(const Text& id, int userId) const;  // null, too, when he does not sit in it
    void Save(const GameDetailDto& game) const;
    void Seat(const GameDetailDto& game) const;                 // a new one's players

    // His games, but those that he has left, that have another version than he knows. Takes all that there are out of `known`.
    std::vector<Ref<GameDetailDto>> News(int userId, OrderedMap<Text, int>& known) const;

    // Likewise all that have ended, as lists show them; but those that he has played alone.
    std::vector<Ref<GameSummaryDto>> PastNews(int userId, OrderedMap<Text, int>& known) const;

    // The first that is meant, among those that he has not left; or null.
    Ref<GameDetailDto> FindOpen(int userId, const std::function<bool(const GameDetailDto&)>& isMeant) const;

    // The latest that is meant, or null. It looks at so many at most.
    Ref<GameDetailDto> FindLast(
        int userId, int most, const std::function<bool(const GameDetailDto&)>& isMeant) const;

    // Nobody watches the clocks of games that have them: these have run out by then, on whoever is on turn.
    std::vector<Ref<GameDetailDto>> Overdue(int userId, DateTime then) const;
    std::optional<DateTime> Deadline(const Text& id) const;
    std::vector<Text> WithClocks() const;  // the ids of all such games

    // ---- Seats. A player who has left a game does not find it in his list any more. ----

    std::vector<int> Players(const Text& id) const;
    // the ids of games in which both sit; the first is a person
    std::vector<Text> Shared(int userId, int otherId, bool alsoThoseLeft = true) const;
    // games that he has not left
    int CountOpen(int userId) const;
    // who sits in each game that he has not left
    std::vector<std::vector<int>> OpenTables(int userId) const;
    // who sits with him, and has not left
    bool IsPeer(int userId, int otherId) const;
    // in the games that neither has left
    std::vector<int> Opponents(int userId, bool alsoOfThoseLeft = false) const;
    // computer players, and who is gone
    std::vector<int> OpponentsWithoutAccount(int userId) const;
    bool HasLeft(const Text& id, int userId) const;
    void Leave(const Text& id, int userId) const;
    void Close(const Text& id) const;  // all leave

private:
    Database& _database;
};

}
