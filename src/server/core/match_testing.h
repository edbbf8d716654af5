// For tests and benchmarks: plays matches through the server's routes, and fills a database with thousands of
// players and matches, or with what a player gathers in years. Only change the database while no server runs.
#pragma once
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/database.h"
#include "server/core/testing.h"

namespace Lexaro::Server::Testing {

// The best word that the player on turn can lay, or a pass. Needs an IWordDictionaryFactory.
ProcessEventsRequest BestTurn(const GameDetailDto& game);
Client::PreparedRequest BestTurn(const Player& player, const GameDetailDto& game);
// Begins a match, and plays this number of turns, or fewer if the match ends before.
void PlayMatch(const Player& one, const Player& other, int turns = 1000);

// Adds players who have what this user has, and ten friends each. Also adds matches between them, and against
// computer players. They are copies of the user's longest match. Returns the id of the first new player. The
// ids of the others follow it.
int AddNeighbours(Database& database, int userId, int players, int matches);
void AddFriends(Database& database, int userId, int firstNeighbour, int friends);

// Adds what the user might have after two years: 3,000 past matches against the neighbours, 1,000 friends
// among them, and 2,000 unread messages.
void AddTwoYears(Database& database, int userId, int firstNeighbour);

// For tests that somebody starts by hand: the number in this environment variable, or `fallback`.
int NumberFromEnvironment(const char* name, int fallback);
// Seeds such a test with the variable SEED, or else with another number each time. Prints the seed.
std::mt19937_64 RandomFromEnvironment();

}
