#include "match/hud/meter/word_power_meter.h"

#include "base/strings.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/screen_follower.h"
#include "framework/shell/api/trigger_service.h"
#include "match/api/triggers.h"
#include "match/hud/letter_count.h"
#include "match/board/api/board_events.h"
#include "match/board/api/board_manager.h"
#include "match/board/board_tooltip.h"
#include "match/board/view/board_vm.h"
#include "match/board/view/drop_targets.h"
#include "match/core/api/game_modes.h"
#include "match/core/board_model.h"
#include "match/core/game_data.h"
#include "match/core/turn_data.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/clock.h"
#include "rules/play/power_meter.h"
#include "rules/words/bots/bot_move_helper.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

namespace {

Text JoinWords(const LexaroTurnData& turn, WordRequestType type, GameLocale locale) {
    std::vector<Text> words;
    for (auto& word : turn.CalculateWords(type)) words.push_back(ReadableWord(locale, word->Word));
    return Join(words, ", ");
}

Ref<BoardTooltipModel> MakeTooltip(const LocalizableString& description) {
    // Until then, clicks don't close the tooltip: the player can't have read it yet.
    constexpr int secondsToStay = 1;
    return Make<BoardTooltipModel>("HAMBURGERMENU_WORDPOWERMETER_HEADER"_text.Localize(),
        description.Localize(), Make<AssetConfig>("bolt", "ui/common.ab"), secondsToStay);
}

}

// ---- Rating ----

WordPowerMeterController::WordPowerMeterController(IBoardManager& manager, BoardModel& board)
    : _manager(manager), _board(board) {
    Service<ILexaroGameService> game;
    _service->ResetFlowOrders();  // matches without a meter report the zoom button, too
    if (!GameModeExtensions::ShowPowerMeter(board.GameMode())) return;
    _levels = game->Game()->WordPowerDataParcel;
    if (!_levels) {
        Log::Warn("WPM: No word power meter data parcel found");
        return;
    }
    _powerMeter =
        std::make_unique<PowerMeter>(board.Rules().Dictionary->Dawg(), board.Rules().Classic->BoardLayout);
    _connections += game->OnRefreshUI.Connect([this] { UpdateVisibility(); });
    _connections += game->OnPlayedTurn.Connect([this](const auto& turn) { ReloadFromTilePlacement(turn); });
    _connections += Service<ILivePVPService>()->OnSessionStatusChanged.Connect([this] { ShowPip(); });
    _connections += DomainEvents::RegisterDomainEventHandler<BoardUpdatedEvent>(
        [this](auto&) { PublishViews(/*usedForSubmission=*/true); });
    _connections += _service->OnMeterActiveStateChanged.Connect([this](bool) { OnMeterActivated(); });
}

WordPowerMeterController::~WordPowerMeterController() = default;

void WordPowerMeterController::UpdateVisibility() {
    if (!_powerMeter || !_manager.BoardModel()) return;
    const bool isOwnTurn = _board.IsMyTurn() && _board.HasShownAllTurns() && !_board.IsGameOver();
    const bool isVisible = isOwnTurn && _service->IsEnabled() && _service->IsSwitchedOn();
    if (isVisible) RefreshCache();
    if (MeterModel->Visible == isVisible) return;
    MeterModel->Visible = isVisible;
    ReloadFromTilePlacement(_manager.PlayedTurn());
}

// Searches the possible moves again if the board or the rack has changed.
void WordPowerMeterController::RefreshCache() {
    auto& rules = _board.Rules();
    auto rack = rules.RackOf(Service<ILexaroGameService>()->Game()->SelfUserId);
    size_t turnCount = size_t(std::ranges::count_if(rules.Classic->Actions,
        [](auto& action) { return action->ActionType() == ActionType::COMPLETE_TURN; }));
    if (rack == _scannedRack && turnCount == _scannedTurnCount) return;
    const bool isNewTurn = turnCount != _scannedTurnCount;
    _scannedTurnCount = turnCount;
    if (isNewTurn) PublishViews(/*usedForSubmission=*/false);
    _scannedRack = rack;
    _powerMeter->PrepareCache(
        *rules.Classic->BoardState, BotMoveHelper::CreateRack(rules.Dictionary->Locale(), rack));
}

void WordPowerMeterController::ReloadFromTilePlacement(const Ref<LexaroTurnData>& preview) {
    using enum PlayWordStatus;
    if (!_manager.BoardModel()) return;
    auto& meter = *MeterModel;
    // If a typed word can't be played, the line below the meter says why, and the meter stays empty.
    const bool isHidden = !meter.Visible || !preview || preview->TypingFault;
    auto status = isHidden ? ERROR_NO_TILES : preview->PlayWordStatus;
    const bool hasWords = status == VALID || status == ERROR_INVALID_WORD_FORMED;
    auto locale = _board.Rules().Dictionary->Locale();
    meter.ValidWords = hasWords ? JoinWords(*preview, WordRequestType::VALID, locale) : "";
    meter.InvalidWords = hasWords ? JoinWords(*preview, WordRequestType::ERROR, locale) : "";
    meter.Analyzing = status == VALID;
    if (!meter.Analyzing) meter.MeterLevel = 0;
    _wordStart =
        status == VALID ? std::ranges::min(preview->CalculateTileIndicies(WordRequestType::ALL)) : -1;
    meter.RaiseChange();
    ShowPip();
    if (meter.Analyzing) Analyze(preview->TurnScore);
}

void WordPowerMeterController::Analyze(int turnScore) {
    RefreshCache();
    _viewEvent.WordValue = turnScore;
    _powerMeter->AnalyzeWhenReady(turnScore, _levels, [self = Weak(this)](PowerMeter::Reading reading) {
        if (!self) return;
        // The tiles may have left the board during the search.
        if (!std::exchange(self->MeterModel->Analyzing, false)) return;
        const int level = std::clamp(reading.level, 0, WordPowerMeterModel::TopLevel);
        self->MeterModel->MeterLevel = level;
        self->_viewEvent.Rating = level;
        self->MeterModel->RaiseChange();
    });
}

// Called when the meter becomes available, and each time the player returns to the program. Each call is
// reported as switching the meter on.
void WordPowerMeterController::OnMeterActivated() {
    UpdateVisibility();
    Service<ITriggerService>()->CheckTrigger(
        Triggers::ClickBoardWordPowerMeterOn, /*callback=*/nullptr, /*allowDynamic=*/false);
    WordPowerMeterToggleEvent toggle;
    toggle.UserId = Service<ILexaroGameService>()->Game()->SelfUserId;
    toggle.Enabled = true;
    toggle.Timestamp = Clock::Instance()->ServerTime();
    AnalyticsModule().Publish(toggle);
}

// ---- The pip ----

void WordPowerMeterController::ShowPip() {
    if (_wordStart < 0 || Service<ILivePVPService>()->IsConnected()) {
        WordPowerPip.ClearValues();
    } else {
        WordPowerPip.SetValues(_wordStart, /*score=*/0, /*lastPlayed=*/false, BoardSubmitState::OK);
    }
}

// In a wide window, the word is large enough without zooming, so the pip only explains the meter.
void WordPowerMeterController::OnPipSelected() {
    auto& view = *_manager.LexaroBoardVm();
    auto* square = TileDropManager::GetDropTarget(TileLayer::BOARD, _wordStart);
    if (view.IsZoomedIn() || IsWide(*Service<IDisplayService>().Get())) {
        _manager.ShowTooltip(MakeTooltip("WORDPOWERMETER_TOOLTIP_INFO"_text));
    } else if (!view.CanZoom()) {
        _manager.ShowTooltip(MakeTooltip("WORDPOWERMETER_TOOLTIP_ZOOM_REQUIRED"_text));
    } else if (square) {
        view.ZoomIn(square->Rect()->anchoredPosition);
    }
}

void WordPowerMeterController::OnZoomChanged(bool isZoomedIn) {
    if (!MeterModel->Visible) return;
    MeterModel->IsZoomedIn = isZoomedIn;
    MeterModel->RaiseChange();
    if (!isZoomedIn) return;
    if (_viewEvent.ViewCount == 0) _viewEvent.InitialOpenForTurn = Clock::Instance()->ServerTime();
    ++_viewEvent.ViewCount;
    // The tutorial needs a word that the meter can rate.
    if (_wordStart >= 0) {
        Service<ITriggerService>()->CheckTrigger(
            FtueSequences::WORD_POWER_METER, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
}

void WordPowerMeterController::PublishViews(bool usedForSubmission) {
    auto views = std::exchange(_viewEvent, {});
    if (views.ViewCount == 0) return;
    views.UserId = Service<ILexaroGameService>()->Game()->SelfUserId;
    views.Timestamp = Clock::Instance()->ServerTime();
    views.UsedForSubmission = usedForSubmission;
    AnalyticsModule().Publish(views);
}

// ---- On the screen ----

void WordPowerMeterVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _visible, _zoomed, _isInvalid, _isRating, _meterFilled, _validWords, _invalidWords,
        _level, _fill, _meterLevelUpdated);
    ViewModel::Fields(binder);
}

void WordPowerMeterVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& meter = *Model();
    _visible.Set(meter.Visible);
    _zoomed.Set(meter.IsZoomedIn);
    _invalidWords.Set(meter.InvalidWords);
    _isInvalid.Set(!meter.InvalidWords.Empty());
    const bool wasRating = _isRating;
    _isRating.Set(meter.Visible && !meter.ValidWords.Empty() && !_isInvalid);
    if (!_isRating) return;  // the meter fades out with the word and the level that it had
    if (!wasRating) _fill.Set(0);
    _validWords.Set(meter.ValidWords);
    if (meter.MeterLevel == _level) return;
    _level.Set(meter.MeterLevel);
    _meterFilled.Set(meter.MeterLevel == WordPowerMeterModel::TopLevel);
    _meterLevelUpdated.Raise();
}

void WordPowerMeterVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    _isRating.Set(false);
}

void WordPowerMeterVM::OnTick() {
    constexpr float secondsToFill = 0.4f;
    const float step = Frame::Delta() / secondsToFill;
    _fill.Set(std::clamp(float(_level) / WordPowerMeterModel::TopLevel, _fill - step, _fill + step));
}

void WordPowerPipVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _select);
    ScorePipVM::Fields(binder);
}

}
