#pragma once

namespace Lexaro {

void RegisterFriends();
void RegisterFriendsServices();  // and which views lead to them

// Of RegisterFriends.
void RegisterFriendsPage();
void RegisterPlayerLists();

}
