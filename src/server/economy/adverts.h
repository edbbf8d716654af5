// The time without adverts, which players buy or win.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

// Extends the time without adverts if the key is "NoAds.Day" or similar. Other keys do nothing.
void GrantNoAds(Database& database, int userId, const Text& key, int count);
void GrantNoAds(Database& database, int userId, TimeSpan time);
// Called when the server's date has moved by `by`. Moves the end of that time for players who
// have visited since `since`.
void MoveNoAds(Database& database, DateTime since, TimeSpan by);

}
