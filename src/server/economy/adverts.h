#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

// "NoAds.Day" and the like move the end of the time without adverts. Any other key does nothing.
void GrantNoAds(Database& database, int userId, const Text& key, int count);
void GrantNoAds(Database& database, int userId, TimeSpan time);

}
