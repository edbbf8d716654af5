// Where a link leads.
#pragma once
#include "framework/shell/api/navigation_model.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "platform/games/api/deep_link_route.h"

namespace Lexaro {

struct GameDetailDto;

// Null when it leads nowhere; the view NONE when there is nothing more to do. To `execute` it is to use up its arguments.
// Links to the daily puzzle, the offer wall and the multiplayer lobby open these, even if they are only looked at.
Ref<NavigationModel> GetDeepLinkNavigation(DeepLinkRoute& link, bool execute);
bool IsUnlocked(TopLevelRoute route);

// Whether the player is at something that can't be gone on with later. A click elsewhere leads nobody out of it, and who closes
// the window is asked first.
bool LosesByLeaving();

NavigationViews ViewOfGame(const GameDetailDto& game);                        // NONE for one that its own feature enters
Ref<NavigationModel> MatchStart(Text id, StartContext context = StartContext::Unknown);  // of a game, or against a player

}
