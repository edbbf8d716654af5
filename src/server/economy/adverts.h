#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

// "NoAds.Day" and the like move the end of the time without adverts. Any other key does nothing.
void GrantNoAds(Database& database, int userId, const Text& key, int count);
void GrantNoAds(Database& database, int userId, TimeSpan time);
// of those who were here since then, when the date has moved by that much
void MoveNoAds(Database& database, DateTime since, TimeSpan by);

}
