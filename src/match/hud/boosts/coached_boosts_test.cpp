#include "match/board/match_testing.h"
#include "match/core/game_boosts.h"
#include "metagame/api/purchase_service.h"
#include "platform/games/game_queries.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/modes/coach.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/boost_parcels.h"

using namespace Lexaro;
using enum BoostType;

using CoachedBoosts = Match;

TEST_F(CoachedBoosts, TheSpyAndTheQuickWordUseTheCoachsSuggestions) {
    auto referee = CallReferee();
    auto coached =
        NewClassicGame("coached", {OwnUserId(), Referee::other}, ClassicBoard(), GameLocale::English_US, 42);
    coached->Data.clear();
    coached->Config->Modules.clear();
    const CoachTexts texts{};
    OfferCoaching(*coached, texts, 8);
    OfferBoosts(*coached, 1);

    auto boosts = GetParcel<BoostsDataParcel>(coached->Data);
    boosts->FreebiesLeft[OwnUserId()] = {{EducationWordSpyBoost, 1}, {EducationQuickWordBoost, 1}};
    boosts->MaxUsesPerTurn = boosts->FreebiesLeft[OwnUserId()];
    boosts->MaxUsesPerTurnPerUser.Set(OwnUserId(), boosts->MaxUsesPerTurn);
    boosts->BoostsAvailable = boosts->MaxUsesPerTurn.Keys();
    boosts->BoostsAvailablePerUser.Set(OwnUserId(), boosts->BoostsAvailable);

    referee->Start({OwnUserId(), Referee::other}, coached->Config->Modules, coached->Data);
    referee->game->GameMode = Lexaro::GameMode::EDUCATION;
    SuggestMoves(*referee->game, texts);
    auto& suggestions = GetParcel<EducationDataParcel>(referee->game->Data)->MoveAssessor->SuggestedMoves;

    Show(DeepCopy(referee->game));
    AwaitTurn();
    auto& offered = Service<ILexaroGameService>()->Boosts();
    // No store sells these boosters, so the test sets a price.
    for (auto boost : offered.Models) {
        boost->SetPurchaseItemModel(PurchaseItemModel::FromDebits({{"Gems", 1}}));
    }
    offered.Refresh();

    Tap("Boost_EducationWordSpyBoost");
    Wait(2);
    Shot("coached-spy");
    EXPECT_EQ(offered.GetBoostByType(EducationWordSpyBoost)->BoostState, BoostStates::IN_USE);

    Tap("Boost_EducationQuickWordBoost");
    Wait(2);
    Shot("coached-word");
    EXPECT_EQ(TilesOnBoard(), std::ssize(suggestions.back()->Move->Tiles));
}
