// Where a link leads.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/navigation_model.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "platform/games/api/deep_link_route.h"

namespace Lexaro {

struct GameDetailDto;

// Null when it leads nowhere; the view NONE when there is nothing more to do. To `execute` it is to use up its arguments.
// Links to the daily puzzle, the offer wall and the multiplayer lobby open these, even if they are only looked at.
Ref<NavigationModel> GetDeepLinkNavigation(DeepLinkRoute& link, bool execute);
bool IsUnlocked(TopLevelRoute route);

// Whether the player is at something that can't be gone on with later, or where his clock runs. A click elsewhere leads nobody out
// of it, and who closes the window is told first what that costs him.
bool LosesByLeaving();
LocalizableString CostOfLeaving();

// NONE for one that its own feature enters
NavigationViews ViewOfGame(const GameDetailDto& game);
// of a game, or against a player
Ref<NavigationModel> MatchStart(Text id, StartContext context = StartContext::Unknown);

}
