#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature FriendsFeature;

// Its families of views, each in a file of its own.
void RegisterFriendsPage();
void RegisterPlayerLists();

}
