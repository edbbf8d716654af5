// For tests: the files of players of earlier versions, see match/board/saved_player_test.cpp. Each archive is
// named after the number of upgrade steps that its database has seen.
#pragma once
#include "base/strings.h"
#include "server/core/database.h"

namespace Lexaro::Server::Testing {

inline std::filesystem::path SavedPlayer(int upgradeSteps) {
    return Concat("src/match/board/saved_player_", upgradeSteps, ".tar.gz");
}

// The numbers of steps for which there is an archive.
inline std::vector<int> SavedPlayers() {
    std::vector<int> players;
    for (int steps = 0; steps <= Database::LatestVersion(); ++steps) {
        if (std::filesystem::exists(SavedPlayer(steps))) players.push_back(steps);
    }
    return players;
}

}
