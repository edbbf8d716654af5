// The word power meter. While the player has tiles on the board, it shows on a scale from 0 to 10 how their
// score compares with that of all moves that the rack could make.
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

    bool Visible = false;  // it is the player's turn, and the meter is switched on
    bool Analyzing = false;  // MeterLevel still belongs to the previous tiles
    bool IsZoomedIn = false;
    Text ValidWords, InvalidWords;  // formed by the tiles on the board, separated by commas
    int MeterLevel = 0;
};

// Runs the meter of one match. In games without a table of levels, the meter is never visible.
class WordPowerMeterController : public Tracked {
public:
    WordPowerMeterController(IBoardManager& manager, BoardModel& board);
    ~WordPowerMeterController();

    const Ref<WordPowerMeterModel> MeterModel = Make<WordPowerMeterModel>();
    ScorePipModel WordPowerPip{TileLayer::BOARD};  // on the first square of the word

    void UpdateVisibility();
    void OnZoomChanged(bool isZoomedIn);
    void OnPipSelected();  // zooms in on the word, or explains the meter

private:
    void RefreshCache();
    void ReloadFromTilePlacement(const Ref<LexaroTurnData>& preview);  // null: the player has laid no tiles
    void Analyze(int turnScore);
    void ShowPip();
    void OnMeterActivated();
    void PublishViews(bool usedForSubmission);

    IBoardManager& _manager;
    BoardModel& _board;
    Service<IWordPowerMeterService> _service;
    Ref<WordPowerMeterDataParcel> _levels;
    std::unique_ptr<PowerMeter> _powerMeter;
    std::vector<Text> _scannedRack;
    size_t _scannedTurnCount = 0;
    int _wordStart = -1;  // the word's first square; -1 if there is no valid word on the board
    WordPowerMeterModalViewEvent _viewEvent;  // counts how often the player has zoomed in during this turn
    Connections _connections;
};

class WordPowerMeterVM final : public ViewModel<WordPowerMeterModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;
    void OnTick() override;

    Observable<bool> _visible, _zoomed, _isInvalid, _meterFilled;
    Observable<bool> _isRating;  // the meter is visible, and the play is valid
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
