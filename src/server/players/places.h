// How players rank among all others. The server counts everybody's figures every few hours, a few players at
// a time.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct ProfileDTO;
}

namespace Lexaro::Server {

// The values in which players are compared, by name.
using Figures = OrderedMap<Text, int>;
Figures RatedFigures(Database& database, const ProfileDTO& profile);  // rating.cpp
Figures CountedFigures(Database& database, const ProfileDTO& profile);  // statistics.cpp

class Places {
public:
    // Starts a new count if the last one is too old.
    explicit Places(Call& call);

    // Returns N if this player, who has this value now, is among the best N percent, so 1 for the very best.
    // nullopt if there is nobody to compare with.
    std::optional<int> PercentileOf(int userId, const Text& figure, int value) const;

private:
    Database& _database;
    Value _countId;
};

}
