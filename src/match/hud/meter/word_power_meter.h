// While tiles lie on the board, the meter ranks their score among those of all moves that the rack could make: 0 to 10.
#pragma once
#include "framework/mvvm/view_model.h"
#include "match/hud/api/word_power_meter_service.h"
#include "match/hud/score_pip_vm.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class BoardModel;
class IBoardManager;
class PowerMeter;
struct LexaroTurnData;
struct WordPowerMeterDataParcel;

struct WordPowerMeterModel : ModelBase {
    static constexpr int TopLevel = 10;

    bool Visible = false;  // it is the player's turn, and he has not switched it off
    bool Analyzing = false;  // the level is still that of the tiles as they lay before
    bool IsZoomedIn = false;
    Text ValidWords, InvalidWords;  // of the tiles as they lie
    int MeterLevel = 0;
};

// That of one match. In a game without a table of levels it is never visible.
class WordPowerMeterController : public Tracked {
public:
    WordPowerMeterController(IBoardManager& manager, BoardModel& board);
    ~WordPowerMeterController();

    const Ref<WordPowerMeterModel> MeterModel = Make<WordPowerMeterModel>();
    ScorePipModel WordPowerPip{TileLayer::BOARD};  // where the word begins

    void UpdateVisibility();
    void OnZoomChanged(bool isZoomedIn);
    void OnPipSelected();  // brings the word close; or explains

private:
    void RefreshCache();
    void ReloadFromTilePlacement(const Ref<LexaroTurnData>& preview);  // null: no tiles lie there
    void Analyze(int turnScore);
    void ShowPip();
    void OnMeterActive();
    void PublishViews(bool usedForSubmission);

    IBoardManager& _manager;
    BoardModel& _board;
    Service<IWordPowerMeterService> _service;
    Ref<WordPowerMeterDataParcel> _levels;
    std::unique_ptr<PowerMeter> _powerMeter;
    std::vector<Text> _scannedRack;
    size_t _scannedTurns = 0;
    int _wordStart = -1;
    WordPowerMeterModalViewEvent _views;  // in this turn
    Connections _connections;
};

class WordPowerMeterVM final : public ViewModel<WordPowerMeterModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;
    void OnTick() override;

    Observable<bool> _visible, _zoomed, _isInvalid, _meterFilled;
    Observable<bool> _isRating;  // it is visible, and has a valid play to tell of
    Observable<Text> _validWords, _invalidWords;
    Observable<int> _level;
    Observable<float> _fill;  // follows the level, from 0 to 1
    ObservableEvent _meterLevelUpdated;
};

class WordPowerPipVM final : public ScorePipVM {
public:
    void RegisterCallback(Action<> onSelected) { _select.Set(std::move(onSelected)); }

private:
    void Fields(ObservableBinder& binder) override;

    Observable<Action<>> _select;
};

}
