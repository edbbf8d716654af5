// The quick word booster lays a word for the player. A wheel of scores shows which word it is. If a better
// one was possible, the player may pay for another spin, and each spin costs more than the last. The server
// has drawn the words beforehand, and with them the slices where the wheel stops.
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
struct LexaroTurnData;

// The prices of the second and all further uses of a booster in one turn.
class IncreasingPriceBoosterController : public Tracked {
public:
    explicit IncreasingPriceBoosterController(Ref<BoosterPurchaseConfig> config);

    void RefreshBoostPrice();  // asks the store, unless the prices are known
    // What the next of these uses costs after `purchaseCount` of them have been bought. The last price also
    // applies to all later ones. Null while the prices aren't known.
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
    Ref<::Lexaro::Wheel> Wheel;  // for the current spin
    Ref<WordMove> Word;  // the wheel stops on its score
    int SpinPrice = 0;  // for the next spin
    bool SpinCostsIAC = true, CanAfford = true;

    void UpdateState(QuickWordV2State state);
};

class QuickWordV2Controller : public IController, public Tracked {
public:
    explicit QuickWordV2Controller(BoardModel& board);

    const Ref<QuickWordV2Model> Model = Make<QuickWordV2Model>();
    // The player wants another spin and can afford it. The listener calls Respin.
    Signal<> OnRepurchase;
    Signal<bool> OnCelebrating;  // true at the beginning, false at the end

    // Both call `done` when the word is on the board, or when the rules have refused the use. Without
    // a wheel, that happens before they return. A second Use on the same rack lays the same word
    // again, free of charge.
    void Use(const Ref<LexaroBoostModel>& boost, bool hasWheel, Function<void()> done);
    void Respin(const Ref<LexaroBoostModel>& boost, bool hasWheel, Function<void()> done);
    void OnCameraZoomChanged(bool zoomedIn);
    // Whether the first wheel may have a word that brings more than these tiles. Needs the server's words.
    bool CanBeat(const LexaroTurnData& laid) const;

    // ---- Called by the views ----

    void OnWheelOpened();
    void OnSpinCompleted();
    void RepurchaseQuickWord();
    // Closes the offer of another spin. From then on, the offer appears only when the player presses the
    // booster again to get the same word.
    void DeclineRespin();
    void CloseRespin();

private:
    int UseCount() const;  // on the current rack
    Ref<PurchaseItemModel> RespinListing() const;
    // Puts the word and the wheel for that use into the model. False if the server has prepared none.
    bool SelectWord(int useIndex);
    void Spin(bool hasWheel);
    bool PayForSpin();
    bool HasPaidSpinLeft() const;
    void LayWord();
    void FinishUse(QuickWordV2State state);
    float BestScore() const;  // on the first wheel, which has all scores
    bool IsBestWord() const;
    Routine Celebrate();

    Weak<BoardModel> _board;
    IncreasingPriceBoosterController _respinPrices;
    Ref<LexaroBoostModel> _boost;
    Function<void()> _done;
    bool _hasDeclinedRespin = false;
    Service<ILexaroPurchaseService> _store;
    Connection _resetConnection, _turnConnection, _inventoryConnection;
    Routines _routines;
};

}
