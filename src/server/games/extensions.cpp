/*
 * Pays for extending a game with a commodity that the player owns. SpendExtension first checks the
 * game, then whether the listing named in the action credits the commodity, and then whether that
 * commodity describes a RoundExtension. TryTake comes last among the steps that can fail, so a
 * refusal changes neither the game nor the action.
 */
#include "server/games/extensions.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/errors.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "server/economy/commodities.h"
#include "server/economy/store.h"
#include "server/economy/trade.h"
#include "server/games/game_store.h"

namespace Lexaro::Server {

static Ref<RoundExtension> FindExtension(const Text& commodityKey) {
    const auto commodity = commodities->AllCommodities.Get(commodityKey);
    return commodity ? commodity->MetaData.As<RoundExtension>() : nullptr;
}

static bool CanBeExtended(Call& call, const GameDetailDto& game) {
    const bool hasRunOut = game.GameOverReason == GameOverReason::RAN_OUT_OF_TURNS ||
        game.GameOverReason == GameOverReason::RAN_OUT_OF_TIME;
    // A game that is still running passes, as does one that ran out of turns or time; one that
    // ended otherwise can't be reopened.
    if (game.IsGameOver() && !hasRunOut) return false;
    const auto gauntlet = GetParcel<GauntletDataParcel>(game.Data);
    if (gauntlet && gauntlet->ExtensionsRemaining <= 0) return false;
    return !GameStore(call.database).HasLeft(game.GameId, call.userId);
}

Ref<Error> SpendExtension(Call& call, GameDetailDto& game, ExtendGameAction& extension) {
    if (!CanBeExtended(call, game)) return Errors::Turns::GameNotPlayable;
    const auto credits =
        Listings().GetListingCredits(extension.PurchasedStorefrontContext, extension.PurchasedListing);
    const auto credit =
        std::ranges::find(credits, extension.CommodityKey, [](auto& line) { return line->CommodityKey; });
    const auto roundExtension = credit == credits.end() ? nullptr : FindExtension(extension.CommodityKey);
    if (!roundExtension) return Errors::Store::StoreListingNotFound;
    if (!Trade(call).TryTake(extension.CommodityKey, (*credit)->Quantity)) {
        return Errors::Economy::InsufficientFunds;
    }
    // A listing that credits 2 of an extension with 5 turns adds 10 turns.
    extension.TurnsAdded = (*credit)->Quantity * roundExtension->Turns;
    extension.TimeAdded = roundExtension->Time;  // only once; clients compute the same
    game.Status = GameStatus::Playing;
    return nullptr;
}

}
