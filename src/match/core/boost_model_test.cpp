/*
 * Checks how a booster model turns the state of a match into a state and an error message, and
 * what it puts into the action for one use. Each check makes a booster, hydrates it with a
 * hand-written situation, and then reads the model's fields or the action from CreateAction(). No
 * match, server or store takes part.
 */
#include "match/core/boost_model.h"

#include <gtest/gtest.h>

#include "rules/play/api/records/boost_actions.h"

using namespace Lexaro;
using enum BoostType;
using State = BoostStates;
using Why = BoostErrorMessageStates;

// Sets the store item directly. Without one the model reports OFFLINE even with a freebie left, as
// the unlisted booster below shows.
static Ref<LexaroBoostModel> ListedBoost(BoostType type, LexaroRulesType rules = LexaroRulesType::REGULAR) {
    auto boost = Make<LexaroBoostModel>(rules, type);
    boost->PurchaseItemModel = Make<PurchaseItemModel>();
    boost->PurchaseItemModel->Name = "Listing";
    boost->PurchaseItemModel->StorefrontContext = "Front";
    return boost;
}

TEST(BoostModel, SaysWhetherItCanBeUsedAndWhyNot) {
    struct Case {
        BoostType type;
        BoostSituation now;
        State state;
        Why why;
    };
    // Fields that a case leaves out keep their defaults, so PossibleMoves is -1 and blocks
    // nothing. Several cases fix which reason wins: a booster in use stays IN_USE though the
    // player can't afford another, and a swap without enough tiles says so rather than complain
    // about currency.
    const Case cases[] = {
        {WordRadarBoost, {.FreebiesLeft = 1}, State::FREE, Why::UNKNOWN},
        {WordRadarBoost, {.MaxUsesPerTurn = 1}, State::IAC, Why::UNKNOWN},
        {WordRadarBoost, {.Toggleable = true, .BoostsThisTurn = 1, .FreebiesLeft = 1}, State::IN_USE,
            Why::WORD_RADAR_OFF},
        {VadiRiveerBoost, {.Toggleable = true, .BoostsThisTurn = 1}, State::IN_USE, Why::WORD_RADAR_ON},
        {WordRadarBoost, {.Toggleable = true, .BoostsThisTurn = 1, .CantAfford = true}, State::IN_USE,
            Why::WORD_RADAR_OFF},
        {WordRadarBoost, {.MaxUsesPerTurn = 1, .CantAfford = true}, State::OOC, Why::NO_CURRENCY},
        {WordRadarBoost, {.FreebiesLeft = 1, .PossibleMoves = 0}, State::DISABLED, Why::NO_VALID_MOVES},
        {SwapTileBoost, {.FreebiesLeft = 1, .PossibleMoves = 0}, State::FREE, Why::UNKNOWN},
        {SwapTileBoost, {.MaxUsesPerTurn = 1, .BoostsThisTurn = 1}, State::DISABLED, Why::ALREADY_USED},
        {SwapTileBoost, {.MaxUsesPerTurn = 1, .CanSwap = false, .CantAfford = true}, State::DISABLED,
            Why::NOT_ENOUGH_TILES},
        {QuickWordBoost, {.Toggleable = true, .BoostsThisTurn = 1}, State::IN_USE, Why::ALREADY_USED},
        {QuickWordBoost, {.Toggleable = true, .BoostsThisTurn = 1, .QuickWordOnBoard = true}, State::DISABLED,
            Why::WORD_ON_BOARD},
        {BlankTileBoost, {.FreebiesLeft = 1, .HasMaxBlanks = true}, State::DISABLED, Why::MAX_ON_RACK},
        {BlankTileBoost, {.FreebiesLeft = 1, .IsBagEmpty = true}, State::DISABLED, Why::NOT_ENOUGH_TILES},
        {WordSpyBoost, {.FreebiesLeft = 1, .IsOnboardingFtue = true}, State::DISABLED, Why::LOCKED},
    };
    // By reference, because &c - cases gives the index of the case only for the array's own
    // element.
    for (auto& c : cases) {
        auto boost = ListedBoost(c.type);
        boost->Hydrate(c.now);
        EXPECT_EQ(std::pair(boost->BoostState, boost->BoostErrorMessageStates), std::pair(c.state, c.why))
            << "case " << &c - cases;
    }

    LexaroBoostModel unlisted(LexaroRulesType::REGULAR, WordSpyBoost);
    unlisted.Hydrate({.FreebiesLeft = 1});
    EXPECT_EQ(unlisted.BoostErrorMessageStates, Why::OFFLINE);

    // The radar gets OOC in the same situation under REGULAR rules. In this timed mode the state
    // is the one without an offer of more currency.
    auto timed = ListedBoost(WordSpyBoost, LexaroRulesType::TWO_PLAYER_TIMED);
    timed->Hydrate({.MaxUsesPerTurn = 1, .CantAfford = true});
    EXPECT_EQ(timed->BoostState, State::OOC_DISABLED);
}

TEST(BoostModel, OnlyAPaidUseIncludesTheStoreListing) {
    auto boost = ListedBoost(SwapAllTilesBoost);
    boost->Hydrate({.FreebiesLeft = 1});
    EXPECT_TRUE(boost->CreateAction()->BoostListing.Empty());
    // The same model is hydrated again: nothing of the free use may linger, or the listing would
    // be absent from the paid action.
    boost->Hydrate({.MaxUsesPerTurn = 1});
    auto paid = boost->CreateAction();
    EXPECT_EQ(paid->BoostType(), SwapAllTilesBoost);
    EXPECT_EQ(paid->BoostListing, "Listing");
    EXPECT_EQ(paid->BoostStorefrontContext, "Front");
}
