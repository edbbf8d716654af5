// The boosters that the player has in the open match, and what they cost. Their states follow the match.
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
    // The number of words that the player's rack allows now, or -1 until they are counted.
    Observable<int> PossibleWords{-1};

    void EnterMatch(BoardModel& board);  // once for each match
    void ExitMatch();
    void Refresh();
    void SetPossibleWordCount(int count);
    void SetEnabled(bool enabled);  // all buttons
    // Doesn't touch the boosters that look back at a turn.
    void SetUIButtonsDisabled(bool disabled);
    // Sells the boosters of another storefront until UseStandardBoosts is called, even in later matches.
    void UseCustomBoosts(const Text& storefront);
    void UseStandardBoosts() { UseCustomBoosts(nullptr); }
    // Finds out what the next use costs, after one that was paid for with an advert.
    void TryRefreshBoosts(const LexaroBoostModel& paidByAdvert);

    Ref<LexaroBoostModel> GetBoostByType(BoostType type) const;  // or null
    bool IsAnyBoosterInUse() const;
    bool HasUsedBoost(BoostType type) const;  // in this turn

    Signal<BoostErrorMessageStates> OnUseRefused;  // a press of a booster had no effect, for this reason

    // A booster is still showing something, and the player can't leave the board.
    bool ShouldBlockGameInputs = false;

private:
    Ref<BoostsDataParcel> Parcel() const;
    Text Storefront() const;
    void FetchListings();
    void ApplyListings(const ILexaroPurchaseService::Products& products);
    void Update();
    BoostSituation SituationOf(const LexaroBoostModel& boost) const;
    bool IsToggleable(BoostType type) const;
    bool IsWordOnBoard(BoostType type) const;

    Weak<BoardModel> _board;
    Text _customStoreFront;
    bool _isFetching = false;
    // False once the connection was lost during the match. From then on, no adverts are offered.
    bool _wasInternetReachable = true;

    Service<ILexaroGameService> _game;
    Service<ILexaroPurchaseService> _store;
    Connections _connections;
};

}
