/*
 * Plays one round extension offer from start to end through the running game. The fixture builds a
 * gauntlet game, asks the service to offer an extension and keeps the answer in `bought`. The test
 * then gives the player an extension while the popup is open, and checks that the popup switches
 * to it and hands it over.
 */
#include <gmock/gmock.h>

#include "app/startup/testing.h"
#include "metagame/api/profile_service.h"
#include "modes/api/round_extension_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"

using namespace Lexaro;

namespace {

struct Overtime : testing::Test, RunningGame {
    Ref<BoughtExtension> bought;

    // Offers an extension in a gauntlet whose player has no free boost left.
    void OfferExtension() {
        const int userId = Service<ILexaroProfileService>()->Self()->UserId;
        auto game = NewGame(
            "g", {userId}, Lexaro::GameType::LEXARO, Lexaro::GameMode::GAUNTLET, GameLocale::English_US);
        auto target = Make<TargetScoreDataParcel>();
        target->TargetScore = 200;
        auto boosts = Make<BoostsDataParcel>();
        boosts->BoostsAvailablePerUser[userId] = {BoostType::WordRadarBoost};
        game->Data.insert(game->Data.end(), {target, boosts});
        game->CurrentPlayerId = userId;
        // `bought` stays null until the offer is answered, so the test can wait on it. A null
        // answer would look the same as none.
        Service<IRoundExtensionService>()->OfferExtension(game, 0, [this](auto answer) { bought = answer; });
    }
};

}

TEST_F(Overtime, AnOwnedExtensionIsUsedInsteadOfSoldAgain) {
    allowsOtherBalance = true;  // the server doesn't know this game
    settings["ads-enabled"] = "true";
    Start();
    OfferExtension();
    AwaitNode("Extend");
    AwaitNode("WatchVideo");
    // Without this check, the later one for a hidden boost could also pass if the boost had never
    // appeared.
    EXPECT_TRUE(IsShown("Gains/Boost"));

    // The player turns out to have paid for an extension before, but for one without a radar.
    Give("RoundExtension.Turn");
    WaitUntil([] { return IsShown("UseOwned") && !IsShown("Extend"); });
    WaitUntilStill();
    EXPECT_FALSE(IsShown("Gains/Boost"));
    Tap("UseOwned");
    WaitUntil([&] { return bought != nullptr; });
    EXPECT_EQ(bought->Metadata->Turns, 1);
    EXPECT_EQ(bought->Item->Credits.size(), 1u);
    Quit();
}
