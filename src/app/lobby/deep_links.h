// Finds out where links lead.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/navigation_model.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "platform/games/api/deep_link_route.h"

namespace Lexaro {

struct GameDetailDto;

// Null if the link leads nowhere. The view NONE if there is nothing left to open. `execute` uses up the
// link's arguments. Even without it, links to the daily puzzle, the offer wall and the multiplayer lobby open
// these places.
Ref<NavigationModel> GetDeepLinkNavigation(DeepLinkRoute& link, bool execute);
bool IsUnlocked(TopLevelRoute route);
// Whether a link in content/ leads to a place, such as "GEM_STORE" or "POPUP/POPUP_FRIENDS_PAGE". The build asks
// this. The numbers of games and players aren't checked.
bool LeadsToPlace(const Text& link);

// Whether the player would lose something by leaving now: a round that can't be continued later, or time on a
// running clock. Then links from outside, toasts and adverts lead nowhere, and closing the window asks first.
bool IsLeavingCostly();
LocalizableString CostOfLeaving();  // what the player would lose, for that question

// The view that shows a game, or NONE if the game's feature opens it by itself.
NavigationViews ViewOfGame(const GameDetailDto& game);
// The way to the versus screen. `id` is that of a game or of an opponent.
Ref<NavigationModel> ToVersusScreen(Text id, StartContext context = StartContext::Unknown);

}
