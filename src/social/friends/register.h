// The feature for lists of friends and other players.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature FriendsFeature;

// Each registers the views of one source file.
void RegisterFriendsPage();
void RegisterPlayerLists();

}
