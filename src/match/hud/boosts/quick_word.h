// The quick word lays a word for the player. A wheel of scores shows which; whoever has not got the best may pay for
// another spin, each dearer than the last. The server has chosen the words, and so where the wheel stops.
//
//   HIDE → SHOW → SPINNING → MAX_SCORE, or CAN_RESPIN → SHOW …
#pragma once
#include "base/routine.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/model_controller_pair.h"
#include "match/core/boost_model.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

class BoardModel;
struct BoosterPurchaseConfig;

// The prices of further uses in one turn.
class IncreasingPriceBoosterController : public Tracked {
public:
    explicit IncreasingPriceBoosterController(Ref<BoosterPurchaseConfig> config);

    void RefreshBoostPrice();  // asks the store, unless it has answered
    // The last one for all counts beyond; null while there are none.
    Ref<PurchaseItemModel> GetItem(int purchaseCount, bool preferAdvert) const;

private:
    struct Tier {
        Ref<PurchaseItemModel> Currency, Advert;
    };
    void BuildTiers(const ILexaroPurchaseService::Products& products);

    Ref<BoosterPurchaseConfig> _config;
    std::vector<Tier> _tiers;
};

enum class QuickWordV2State : int32_t { SHOW = 0, SPINNING = 1, CAN_RESPIN = 2, MAX_SCORE = 3, HIDE = 4 };
ENUM_NAMES(QuickWordV2State, SHOW, SPINNING, CAN_RESPIN, MAX_SCORE, HIDE)

class QuickWordV2Model : public ModelBase {
public:
    QuickWordV2State State = QuickWordV2State::HIDE;
    Ref<::Lexaro::Wheel> Wheel;  // of this spin
    Ref<WordMove> Word;  // on whose score it stops
    int SpinPrice = 0;  // of the next
    bool SpinCostsIAC = true, CanAfford = true;

    void UpdateState(QuickWordV2State state);
};

class QuickWordV2Controller : public IController, public Tracked {
public:
    explicit QuickWordV2Controller(BoardModel& board);

    const Ref<QuickWordV2Model> Model = Make<QuickWordV2Model>();
    Signal<> OnRepurchase;  // the player wants another spin, and can pay: Respin is to follow
    Signal<bool> OnCelebrating;

    // `done` once the word lies on the board, or the use was refused. Without a wheel to show, that is at once.
    // again: lays the same word, for nothing
    void Use(const Ref<LexaroBoostModel>& boost, bool hasWheel, Function<void()> done);
    void Respin(const Ref<LexaroBoostModel>& boost, bool hasWheel, Function<void()> done);
    void OnCameraZoomChanged(bool zoomedIn);

    // ---- What its views tell ----

    void OnWheelOpened();
    void OnSpinCompleted();
    void RepurchaseQuickWord();
    void DeclineRespin();  // in this match it is offered only to who asks for the word again
    void CloseRespin();

private:
    int Uses() const;  // for this rack
    Ref<PurchaseItemModel> RespinItem() const;
    bool Choose(int use);
    void Spin(bool hasWheel);
    bool Pay();
    bool MaySpinAgain() const;
    void LayWord();
    void Finish(QuickWordV2State state);
    float BestScore() const;  // on the first wheel, which has all
    bool IsBest() const;
    Routine Celebrate();

    Weak<BoardModel> _board;
    IncreasingPriceBoosterController _prices;
    Ref<LexaroBoostModel> _boost;
    Function<void()> _done;
    bool _isDeclined = false;
    Service<ILexaroPurchaseService> _store;
    Connection _reset, _laid, _credited;
    Routines _routines;
};

}
