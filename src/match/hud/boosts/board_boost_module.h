// Carries out the boosters of a match: every press of their buttons arrives here. The board stays busy
// until the booster has done its work or opened its panel. The code calls boosters "boosts". On the
// screen, the quick word is called "Word", the scholar "Best word", and the VadiRiveer "Finder".
#pragma once
#include "match/hud/boosts/blank_tile_converter.h"
#include "match/hud/boosts/quick_word_wheel.h"
#include "match/hud/boosts/word_spy.h"
#include "match/hud/hints/booster_hints.h"
#include "match/board/api/board_manager.h"
#include "match/board/manager/panel.h"

namespace Lexaro {

class BoardBoostModule : public Tracked {
public:
    BoardBoostModule(IBoardManager& manager, BoardModel& board, Node& panels);

    void OnBoostPressed(const Ref<LexaroBoostModel>& boost);
    // Calls `onSuccess` when the player has watched the advert, or at once if the booster needs none. Calls
    // neither function if the match has been closed meanwhile.
    void TryToWatchAd(const Ref<LexaroBoostModel>& boost, Action<> onSuccess, Action<> onFail = nullptr);

    CELEBRATION_STATES GetCelebrationState(const LexaroTurnData& played) {
        return _wordSpy.GetCelebrationState(played);
    }
    void DisableRadarBoost();  // hides its marks before a picture of the board is taken
    void OnCameraZoomChanged(bool zoomedIn) { _quickWord->OnCameraZoomChanged(zoomedIn); }
    bool ClosePanels() { return _converter.Close(); }  // returns whether a panel was open
    void DestroyBoostersVMs();

private:
    // What a booster does once the advert is over and the player's tiles are back on the rack.
    using Step = void (BoardBoostModule::*)(const Ref<LexaroBoostModel>&);
    // Whether the board waits for the player or, for a booster that looks back, for the opponent.
    bool IsWaiting(bool isAboutLastTurn) const;
    bool IsReady(bool isAboutLastTurn = false) const;
    void Execute(const Ref<LexaroBoostModel>& boost);
    void RecallThen(TileAnimationType anim, const Ref<LexaroBoostModel>& boost, Step step);
    void FinishUse();

    void OpenTileSwap(const Ref<LexaroBoostModel>& boost);
    void SwapAllTiles(const Ref<LexaroBoostModel>& boost);
    void OpenConverter(const Ref<LexaroBoostModel>& boost) {
        _inputBlock = {};
        _converter.Open(boost);
    }
    void ReplaceBoard(const Ref<LexaroBoostModel>& boost);
    void UndoAssessedMove(const Ref<LexaroBoostModel>& boost);
    void ToggleRadar(const Ref<LexaroBoostModel>& boost);
    void QuickWord(const Ref<LexaroBoostModel>& boost);
    void UseFinder(const Ref<LexaroBoostModel>& boost);
    void ToggleWordSpy(const Ref<LexaroBoostModel>& boost);
    void UseScholar(const Ref<LexaroBoostModel>& boost);
    void SpinWheel(const Ref<LexaroBoostModel>& boost);
    void RespinWheel(const Ref<LexaroBoostModel>& boost);
    // Returns false while the wheel is still being loaded. The booster then works without it.
    bool LoadWheel();

    IBoardManager& _manager;
    BoardModel& _board;
    Weak<Node> _panelParent;

    WordSpyController _wordSpy{_board};
    const Ref<QuickWordV2Controller> _quickWord = Make<QuickWordV2Controller>(_board);
    BlankTileConversion _converter{_manager, *_panelParent};
    BoosterHints _hints{_board};
    Panel<WordSpyVM> _wordSpyVm;
    Panel<QuickWordWheelVM> _quickWordWheelVM;
    // Keeps the board busy until the booster has done its work or opened its panel.
    Connection _inputBlock;
    Connections _connections;
};

}
