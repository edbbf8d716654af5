// Where a player's figures stand among everybody's. These are counted every few hours, some players at a time.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct ProfileDTO;
}

namespace Lexaro::Server {

using Figures = OrderedMap<Text, int>;
Figures RatedFigures(Database& database, const ProfileDTO& profile);  // rating.cpp
Figures CountedFigures(Database& database, const ProfileDTO& profile);  // statistics.cpp

class Places {
public:
    explicit Places(Call& call);  // the next count begins when the last one is old

    // So many of a hundred are as good: 1 for the best. None while he is the only one.
    std::optional<int> Of(const Text& figure, int value) const;

private:
    Database& _database;
    Value _count;
};

}
