// The boosters that the player has in the open match, and what pays for them. Their states follow the game.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/observable_list.h"
#include "match/core/boost_model.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class BoardModel;
struct BoostsDataParcel;
class ILexaroGameService;

class GameBoosts : public Tracked {
public:
    GameBoosts();

    ObservableList<Ref<LexaroBoostModel>> Models;  // in the order of their buttons
    // that the player's rack has now; -1 until they are counted
    Observable<int> PossibleWords{-1};

    void Enter(BoardModel& board);  // anew for each match
    void Exit();
    void Refresh();
    void SetPossibleWordCount(int count);
    void SetEnabled(bool enabled);                    // all buttons
    void SetUIButtonsDisabled(bool disabled);         // all but those that look back at a turn
    void UseCustomBoosts(const Text& storefront);     // until further notice, also in other matches
    void UseStandardBoosts() { UseCustomBoosts(nullptr); }
    void TryRefreshBoosts(const LexaroBoostModel& paidByAdvert);

    Ref<LexaroBoostModel> GetBoostByType(BoostType type) const;  // or null
    bool IsAnyBoosterInUse() const;
    bool HasUsedBoost(BoostType type) const;  // in this turn

    Signal<> OnRefused;  // the rules didn't take one

    // A booster is in the middle of showing something: the board is not to be left.
    bool ShouldBlockGameInputs = false;

private:
    Ref<BoostsDataParcel> Parcel() const;
    Text Storefront() const;
    void FetchListings();
    void TakeListings(const ILexaroPurchaseService::Products& products);
    void Update();
    BoostSituation SituationOf(const LexaroBoostModel& boost) const;
    bool IsToggleable(BoostType type) const;
    bool IsWordOnBoard(BoostType type) const;

    Weak<BoardModel> _board;
    Text _customStoreFront;
    bool _isFetching = false;
    bool _wasInternetReachable = true;  // all through the match: else adverts are not offered

    Service<ILexaroGameService> _game;
    Service<ILexaroPurchaseService> _store;
    Connections _connections;
};

}
