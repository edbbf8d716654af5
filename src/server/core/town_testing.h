// For benchmarks: matches that are played over the server's routes, and a database that holds thousands of players and matches like
// those, or a player of many years. The database is changed while no server runs.
#pragma once
#include "rules/play/api/records/game.h"
#include "server/core/database.h"
#include "server/core/testing.h"

namespace Lexaro::Server::Testing {

struct Player : Client {
    Player(std::string url, const Text& name) : Client(std::move(url)) { userId = Register(name)->Id; }
    Player(std::string url, int userId, Text session) : Client(std::move(url)), userId(userId) {
        token = session.Str();
    }
    int userId;
};

Client::Sent BestTurn(const Player& player, const GameDetailDto& game);
void PlayMatch(const Player& one, const Player& other, int turns = 1000);  // or until it is over before

// Each has what that player has, and ten friends; each match is a copy of his longest. Returns the first one's id: they are numbered
// on from there.
int AddNeighbours(Database& database, int userId, int players, int matches);
void AddFriends(Database& database, int userId, int firstNeighbour, int friends);

// Two years: 3,000 past matches against them, 1,000 friends among them, 2,000 messages that were never read.
void AddYears(Database& database, int userId, int firstNeighbour);

}
