/*
 * Sets up a coached game with a referee object and checks that two boosters draw on the moves that
 * the coach suggests. The order matters: modules and allowances come first, then the start, then
 * the suggestions, and at last the client gets a copy. Only then does the test press the boosters
 * and compare the board with the referee's suggestions.
 */
#include "match/board/match_testing.h"
#include "match/core/game_boosts.h"
#include "platform/games/game_queries.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/modes/coach.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/boost_parcels.h"

using namespace Lexaro;
using enum BoostType;

using CoachedBoosts = Match;

TEST_F(CoachedBoosts, TheSpyAndTheQuickWordUseTheCoachsSuggestions) {
    auto referee = StartWithReferee();
    auto coachedGame = NewClassicGame(
        "coached", {OwnUserId(), Referee::Opponent}, ClassicBoard(), GameLocale::English_US, 42);
    coachedGame->Data.clear();
    coachedGame->Config->Modules.clear();
    const CoachTexts texts{};
    AddCoach(*coachedGame, texts, 8);
    AddBoosts(*coachedGame, 1);

    auto boosts = GetParcel<BoostsDataParcel>(coachedGame->Data);
    boosts->FreebiesLeft[OwnUserId()] = {{EducationWordSpyBoost, 1}, {EducationQuickWordBoost, 1}};
    // The single free use is also the limit for a turn. The general lists and those of this player
    // get the same content.
    boosts->MaxUsesPerTurn = boosts->FreebiesLeft[OwnUserId()];
    boosts->MaxUsesPerTurnPerUser.Set(OwnUserId(), boosts->MaxUsesPerTurn);
    boosts->BoostsAvailable = boosts->MaxUsesPerTurn.Keys();
    boosts->BoostsAvailablePerUser.Set(OwnUserId(), boosts->BoostsAvailable);

    referee->Start({OwnUserId(), Referee::Opponent}, coachedGame->Config->Modules, coachedGame->Data);
    referee->game->GameMode = Lexaro::GameMode::EDUCATION;
    SuggestMoves(*referee->game, texts);
    auto& suggestions = GetParcel<EducationDataParcel>(referee->game->Data)->MoveAssessor->SuggestedMoves;

    // The client gets a deep copy, so nothing that it does to its game can change the suggestions
    // that the last check reads.
    ShowGame(DeepCopy(referee->game));
    AwaitTurn();
    auto& boosters = Service<ILexaroGameService>()->Boosts();
    // No store sells these boosters, so the test sets a price.
    for (auto boost : boosters.Models) {
        boost->SetPurchaseItemModel(PurchaseItemModel::FromDebits({{"Gems", 1}}));
    }
    boosters.Refresh();

    Tap("Boost_EducationWordSpyBoost");
    Wait(2);
    EXPECT_EQ(boosters.GetBoostByType(EducationWordSpyBoost)->BoostState, BoostStates::IN_USE);

    Tap("Boost_EducationQuickWordBoost");
    Wait(2);
    EXPECT_EQ(TilesOnBoard(), std::ssize(suggestions.back()->Move->Tiles));
}
