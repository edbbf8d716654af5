// The view of a round: tiles, slots, the meter, the clock and the boosts.
#include "base/culture.h"
#include "engine/app.h"
#include "engine/camera.h"
#include "engine/particles.h"
#include "engine/pointer.h"
#include "engine/template.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "metagame/api/commodity_service.h"
#include "modes/shared/motion.h"
#include "modes/shared/typing.h"
#include "modes/showdown/gameplay.h"
#include "modes/showdown/popups.h"
#include "modes/showdown/register.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

namespace {

using enum EquationEnum;
using LexaroAudioConfig::PlaySound;
using Game = ShowdownGameplayController;

// A row of places for tiles, centred in its node.
struct TileRow {
    // Up to six places fit at the full pitch, because 6 * 112 = 672. From seven on, the pitch
    // shrinks so that the row keeps to the width: 688 / 7 is about 98.3.
    static constexpr float Width = 688, MaxPitch = 112;
    size_t count = 0;
    float y = 0;

    float Pitch() const { return std::min(MaxPitch, Width / float(count)); }
    // Places are counted from the left and centred on 0. With seven places, index 0 lies at -3 *
    // 98.3 = -294.9 and index 3 at 0. The row needs at least one place, because count - 1 is
    // unsigned and wraps at zero.
    Vec2 PositionOf(size_t index) const { return {(float(index) - float(count - 1) / 2) * Pitch(), y}; }
    // The inverse of PositionOf, rounded to the nearest place. With seven places, x = 150 gives
    // 150 / 98.3 + 3 = 4.53, so index 5. A finger beyond either end gets the end place.
    size_t IndexAt(float x) const {
        return size_t(std::clamp(std::round(x / Pitch() + float(count - 1) / 2), 0.f, float(count - 1)));
    }
    // The scale of a tile. Its screen file is made for a pitch of 100.
    float TileScale() const { return Pitch() / 100; }
};

class ShowdownGameplayVM;

// A tile. Springs move it to its place, or to the finger while the player drags it.
class ShowdownTileVM final : public ViewModel<ShowdownTileModel>,
                             public IPointerDown,
                             public IPointerUp,
                             public IDrag {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ShowdownTileVM, _sparks); }

    void DropIn(ShowdownGameplayVM& area, const Text& letter, Vec2 position, float delay);
    void MoveTowards(Vec2 place, float size);
    // The flag is set before the routine starts, so that MoveTowards stops pulling the tile back
    // at once. It is never cleared: a view flies once and stays hidden until ShowTiles destroys
    // it.
    void FlyTo(Vec2 meter, float delay) {
        _isFlying = true;
        Start(AnimateFlight(meter, delay));
    }
    void ShowGilding();

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    // A disabled tile may miss its pointer-up event, and a finger that was left over would block
    // every later press.
    void OnDisabled() override { _finger.reset(); }
    // Gives coordinates in the parent node, the same ones in which the rows place their tiles.
    Vec2 ScreenToArea(Vec2 screen) const {
        return Camera::Of(*node).ScreenToLocal(screen, node->Parent()->Place());
    }
    Routine SparkleOnLanding(float delay);
    Routine AnimateFlight(Vec2 meter, float delay);

    // `pressedAt` is where the finger went down and is used to measure how far it moved.
    // `position` is where the tile should go. `wasOnBoard` tells on release whether the drag has
    // already changed the tile's row.
    struct Finger {
        int pointer;
        Vec2 pressedAt, position;
        double pressTime;
        bool wasOnBoard;
    };

    ShowdownGameplayVM* _area = nullptr;
    Weak<Particles> _sparks;
    Observable<Text> _letter;
    Observable<int> _score;
    Observable<ShowdownPremiumTileStatus> _premiumStatus;
    std::optional<Finger> _finger;
    // The springs hold the displayed position and size. Adding to a spring's speed gives the tile
    // a jolt that settles by itself.
    Spring _x, _y, _size;
    float _secondsUntilVisible = 0;  // seconds until the new tile appears
    bool _isFlying = false;
};

class ShowdownBoardSlotVM final : public ObservableBehaviour {
public:
    Observable<PremiumTileType> Premium;
    Observable<bool> IsCovered;

private:
    void Fields(ObservableBinder& binder) override {
        binder.Field("_premiumType", Premium);
        SCREEN_FIELDS(binder, _showPremiumPip);
    }
    // An uncovered premium slot shows no pip. Both inputs are set from outside at different times,
    // so the result is worked out on each tick.
    void OnTick() override { _showPremiumPip.Set(IsCovered && Premium != PremiumTileType::NONE); }

    Observable<bool> _showPremiumPip;
};

class ShowdownBoostVM final : public ViewModel<MinigameBoostModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _boostType, _cost, _currencyIcon, _isFree, _canAfford, _cooldown, _onClick);
        ViewModel::Fields(binder);
    }
    // Only what stays the same for the life of the boost is set here. Price relief, affordability
    // and cooldown can change during the round and are polled in OnTick.
    void OnModelBind() override {
        ViewModel::OnModelBind();
        node->name = EnumName(Model()->BoostType);
        _boostType.Set(Model()->BoostType);
        _cost.Set(Model()->Cost);
        _currencyIcon.Set(Service<ICommodityIconService>()->GetCostSprite(Model()->Currency));
    }
    void OnTick() override {
        if (!Model()) return;
        _isFree.Set(Model()->IsFree());
        // Must be set before the brightness below, which reads it back.
        _canAfford.Set(Model()->CanAffordBoost());
        _cooldown.Set(Model()->CooldownRemaining());
        // The button fades, because most boosts are only disabled for a moment.
        const bool isUseable = _canAfford && Model()->IsEnabled();
        SetOpacity(*node, _brightness.StepTowards(isUseable ? 1 : 0.55f, /*stiffness=*/60, /*damping=*/16));
    }
    void OnClick() {
        // A faded button still receives clicks, so the conditions are tested again here. A refused
        // click gets a sound and a brief shrink instead of the boost.
        if (Model()->IsEnabled() && Model()->CanAffordBoost()) return Model()->Clicked();
        PlaySound(LexaroAudioType::InvalidWord);
        Start(Bump(node, -0.12f));
    }

    Observable<BoostType> _boostType;
    Observable<int> _cost;
    Observable<Ref<AssetConfig>> _currencyIcon;
    Observable<bool> _isFree, _canAfford;
    Observable<float> _cooldown;
    Observable<Action<>> _onClick{{this, &ShowdownBoostVM::OnClick}};
    Spring _brightness{0.55f};
};

// Draws the controller's state by polling: on each tick the tiles, word, score and clock are
// compared with what is shown and brought into line. Signals serve only to set up a round and to
// start one-off effects. Moves go the other way, from tiles, buttons and keys to the controller's
// rack board, and become visible on the next tick.
class ShowdownGameplayVM final : public ViewModel<ShowdownGameplayModel, Game> {
public:
    static void Describe(PartFields& f);

    // ---- Called by the tiles ----
    void DragTile(const Ref<ShowdownTileModel>& tile, Vec2 to);
    bool TapTile(const Ref<ShowdownTileModel>& tile);  // false if there is no room for the tile
    bool IsOnBoard(const Ref<ShowdownTileModel>& tile) const {
        return Controller()->RackBoard()->IsTileOnBoard(tile);
    }
    // The gate for all moves. It is closed outside a round and also while the score of a submitted
    // word is still being counted.
    bool CanMoveTiles() const { return Controller()->IsBoardInteractable(); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnTick() override;

    void OnRoundStarted();
    void ShowTiles(const ShowdownRackBoardController& rows);
    void ShowWord(const ShowdownRackBoardController& rows);
    void ShowClock();
    void OnSubmitWordClicked();
    void OnRecallTilesClicked();
    void OnKeyTyped(const Keystroke& key);
    void ProcessKey(const Keystroke& key);
    void ShowInvalidInput();
    void OnWordSubmitted(int score);
    ShowdownTileVM* ViewOf(const Ref<ShowdownTileModel>& tile) const;
    Routine AnimateGilding(Weak<ShowdownTileVM> tile);

    Ref<Template> _tileTemplate, _slotTemplate, _socketTemplate;
    Weak<Node> _places, _tiles, _scorePip, _meter, _clock, _gain, _submit;
    Weak<Particles> _vortex, _gold;
    float _boardY = 0, _rackY = 0;
    int _secondsRemainingWarning = 5;

    Observable<int> _score, _roundScoreGoal, _secondsLeft, _wordScore, _gained;
    Observable<float> _meterFill, _timerPercentRemaining{1};
    Observable<bool> _hasValidWord, _isJackpotRound, _isRunningOut;
    ObservableList<Ref<MinigameBoostModel>> _boostModels{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<Action<>> _submitClicked{{this, &ShowdownGameplayVM::OnSubmitWordClicked}};
    Observable<Action<>> _recallClicked{{this, &ShowdownGameplayVM::OnRecallTilesClicked}};

    TileRow _board, _rack;
    std::vector<ShowdownBoardSlotVM*> _slotVMs;
    std::vector<ShowdownTileVM*> _tileVMs;
    // The word as of the last tick, kept so that ShowWord can notice a change.
    Text _shownWord;
    WordTyping _typing;
    AwaitingKeys _waitingKeys{[this] { return CanMoveTiles(); }, [this](auto& key) { ProcessKey(key); }};
    Spring _fill, _pipX, _pipSize;
    Connections _connections;
};

// ---- A tile ----

void ShowdownTileVM::Fields(ObservableBinder& binder) {
    binder.Field("letter", _letter);
    binder.Field("score", _score);
    SCREEN_FIELDS(binder, _premiumStatus);
    ViewModel::Fields(binder);
}

// The letter isn't refreshed here, because it depends on the language and is set once in DropIn.
void ShowdownTileVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _score.Set(Model()->Score);
    _premiumStatus.Set(Model()->PremiumStatus);
}

// Only prepares the fall. The springs start 72 above the place and the scale of 0 hides the tile,
// until MoveTowards has used up the delay and lets the springs run.
void ShowdownTileVM::DropIn(ShowdownGameplayVM& area, const Text& letter, Vec2 position, float delay) {
    _area = &area;
    _letter.Set(letter);
    _x.value = position.x;
    _y.value = position.y + 72;
    _secondsUntilVisible = delay;
    SetScale(*node, 0);
    if (Model()->PremiumStatus == ShowdownPremiumTileStatus::GOLD) Start(SparkleOnLanding(delay));
}

Routine ShowdownTileVM::SparkleOnLanding(float delay) {
    static constexpr float DropSeconds = 0.2f;
    co_await Seconds(delay + DropSeconds);
    _sparks->Emit(18);
}

// Called for each laid or racked tile on every tick, with its current place. A new place is
// therefore enough to make the tile glide there.
void ShowdownTileVM::MoveTowards(Vec2 place, float size) {
    if (_isFlying) return;
    _secondsUntilVisible -= Time::Delta();
    if (_secondsUntilVisible > 0) return;
    // If the moves are closed during a drag, for example because time runs out, the tile is let go
    // and returns to its place.
    if (_finger && !_area->CanMoveTiles()) _finger.reset();
    const Vec2 target = _finger ? _finger->position : place;
    // The spring is stiffer under the finger, so that the tile follows closely, and softer when it
    // travels to its place.
    const float stiffness = _finger ? 2400 : 900;
    const float damping = _finger ? 90 : 44;
    Rect()->anchoredPosition =
        Vec2{_x.StepTowards(target.x, stiffness, damping), _y.StepTowards(target.y, stiffness, damping)};
    const float targetSize = _finger ? 1.2f * size : size;
    SetScale(*node, _size.StepTowards(targetSize, /*stiffness=*/700, /*damping=*/32));
}

Routine ShowdownTileVM::AnimateFlight(Vec2 meter, float delay) {
    // Read before the delay. That is correct because a flying tile is no longer moved by
    // MoveTowards.
    const Vec2 from = Rect()->anchoredPosition;
    if (delay > 0) co_await Seconds(delay);
    // The duration comes from the controller's class, so that the tile reaches the meter when its
    // share of the score is added.
    co_await Animate(Game::SECONDS_TO_METER, BackEaseIn, [&](float t) {
        Rect()->anchoredPosition = Lerp(from, meter, t);
        // The tile shrinks to 30% of its size on the way and vanishes on arrival. A size of 1
        // becomes 0.3 just before the end and then 0.
        SetScale(*node, t < 1 ? _size.value * (1 - 0.7f * t) : 0);
    });
}

void ShowdownTileVM::ShowGilding() {
    // Reads the model again at this moment, so that the gold appears together with the sparks.
    OnModelUpdate();
    _size.speed += 12;
    _sparks->Emit(18);
    PlayNamedSound("puzzle_piece");
}

void ShowdownTileVM::OnPointerDown(PointerEvent& event) {
    // While one finger holds the tile, a second one can't take it over.
    if (_finger || _isFlying || !_area->CanMoveTiles()) return;
    // The target starts as the tile's own position, so the tile doesn't jump under the finger on a
    // mere press. It moves to the finger with the first drag event.
    _finger = Finger{.pointer = event.pointer,
        .pressedAt = ScreenToArea(event.position),
        .position = Rect()->anchoredPosition,
        .pressTime = Time::Now(),
        .wasOnBoard = _area->IsOnBoard(Model())};
    node->SetSiblingIndex(std::numeric_limits<int>::max());
    PlaySound(LexaroAudioType::TilePickup);
}

void ShowdownTileVM::OnDrag(PointerEvent& event) {
    if (!_finger || _finger->pointer != event.pointer) return;
    _finger->position = ScreenToArea(event.position);
    // The tile changes rows during the drag, not on release, so the player sees the other tiles
    // make room.
    _area->DragTile(Model(), _finger->position);
}

// A press counts as a tap if the finger has hardly moved, or if the press was short and the finger has stayed
// close. But if the tile has already been dragged to the other row, it stays there.
void ShowdownTileVM::OnPointerUp(PointerEvent& event) {
    // Distances are in the area's units. A move of 40 within 0.15 seconds is a tap, the same move
    // in 0.3 seconds is a drag, and a move of 10 is a tap however long the press lasts.
    static constexpr float STILL = 16, DRAG_THRESHOLD = 72, DRAG_TIME_THRESHOLD = 0.2f;
    if (!_finger || _finger->pointer != event.pointer) return;
    // The finger is cleared first, so that the tile springs to its place whatever the outcome.
    const Finger finger = *std::exchange(_finger, std::nullopt);
    const float distance = (ScreenToArea(event.position) - finger.pressedAt).Length();
    const bool isTap = distance <= STILL ||
        (distance <= DRAG_THRESHOLD && Time::Now() - finger.pressTime <= DRAG_TIME_THRESHOLD);
    bool isRefused = false;
    if (isTap && finger.wasOnBoard == _area->IsOnBoard(Model())) isRefused = !_area->TapTile(Model());
    // A sideways jolt. The spring brings the tile back, which looks like a shake of the head.
    if (isRefused) _x.speed += 600;
    PlaySound(isRefused ? LexaroAudioType::InvalidWord : LexaroAudioType::TileDrop);
}

// ---- The round ----

void ShowdownGameplayVM::Describe(PartFields& f) {
    using VM = ShowdownGameplayVM;
    PART_FIELDS(f, VM, _tileTemplate, _slotTemplate, _socketTemplate, _places, _tiles, _scorePip, _meter,
        _clock, _gain, _submit, _vortex, _gold, _boardY, _rackY, _secondsRemainingWarning);
}

void ShowdownGameplayVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _score, _roundScoreGoal, _secondsLeft, _wordScore, _gained, _meterFill,
        _timerPercentRemaining, _hasValidWord, _isJackpotRound, _isRunningOut, _boostModels, _submitClicked,
        _recallClicked);
    ViewModel::Fields(binder);
}

void ShowdownGameplayVM::OnModelBind() {
    ViewModel::OnModelBind();
    _connections += SubscribeToKeystrokes(*node, [this](auto& key) { OnKeyTyped(key); }, _submit.Get());
    _connections += Controller()->RoundStarted.Connect([this] { OnRoundStarted(); });
    _connections += Controller()->WordSubmitted.Connect([this](int score) { OnWordSubmitted(score); });
    _connections += Controller()->TileGilded.Connect([this](auto tile) {
        if (auto* view = ViewOf(tile)) Start(AnimateGilding(view));
    });
    _connections += Controller()->RackWhirled.Connect([this] {
        _vortex->Emit(40);
        PlaySound(LexaroAudioType::ShuffleTiles);
    });
}

// Rebuilds the places for the new round. Tile views aren't touched: the next ShowTiles destroys
// those whose tiles have left both rows and creates the new ones.
void ShowdownGameplayVM::OnRoundStarted() {
    // Keys left over from the last round must not lay tiles in this one.
    _waitingKeys.Clear();
    auto& rows = *Controller()->RackBoard();
    // The board's size comes from its slots and not from the word, which may be shorter. Both rows
    // must be set before PositionOf and TileScale are used below.
    _board = {rows.Slots().size(), _boardY};
    _rack = {rows.Rack().size(), _rackY};
    for (Node* old : _places->Children()) old->Destroy();
    auto addPlace = [this](const Template& place, const TileRow& row, size_t index) -> Node& {
        Node& laid = place.Instantiate(_places.Get());
        laid.Rect()->anchoredPosition = row.PositionOf(index);
        SetScale(laid, row.TileScale());
        return laid;
    };
    // These plain pointers refer to the slots that were just destroyed, and ShowWord follows them
    // on the next tick.
    _slotVMs.clear();
    for (size_t i = 0; i < _board.count; ++i) {
        auto* slot = _slotVMs.emplace_back(addPlace(*_slotTemplate, _board, i).Get<ShowdownBoardSlotVM>());
        slot->Premium.Set(rows.Slots()[i]);
    }
    for (size_t i = 0; i < _rack.count; ++i) addPlace(*_socketTemplate, _rack, i);
    _roundScoreGoal.Set(Model()->TargetScore);
    _isJackpotRound.Set(Model()->IsJackpotRound());
    // Resets the shown score here, so that the drop from the last round's score to 0 doesn't set
    // off the sound and bump in OnTick.
    _score.Set(0);
    // A fresh spring empties the meter at once, instead of letting it run down.
    _fill = {};
    SetOpacity(*_gain, 0);
    _boostModels.Clear();
    _boostModels.AddRange(Model()->Boosts);
}

void ShowdownGameplayVM::OnTick() {
    // The rack board is null before the first round, so there is nothing to draw yet.
    auto* rows = Model() ? Controller()->RackBoard() : nullptr;
    if (!rows) return;
    ShowTiles(*rows);
    ShowWord(*rows);
    ShowClock();
    // The score arrives in portions, one per tile, so each portion gets its own sound and bump.
    if (_score != Model()->Score) {
        _score.Set(Model()->Score);
        PlaySound(LexaroAudioType::TileTransfer);
        Start(Bump(_meter, 0.2f));
    }
    // The lower bound of 1 avoids a division by zero when there is no target.
    const float reached = float(Model()->Score) / float(std::max(1, Model()->TargetScore));
    const float fill = _fill.StepTowards(reached, /*stiffness=*/300, /*damping=*/30);
    // The score can pass the target and the spring can overshoot: 150 of 120 gives 1.25, which is
    // shown as a full meter.
    _meterFill.Set(std::clamp(fill, 0.f, 1.f));
}

ShowdownTileVM* ShowdownGameplayVM::ViewOf(const Ref<ShowdownTileModel>& tile) const {
    auto found = std::ranges::find(_tileVMs, tile, [](auto* view) { return view->Model(); });
    return found == _tileVMs.end() ? nullptr : *found;
}

// Sparks fly from the gilder's button to the tile. The tile turns golden when they arrive.
Routine ShowdownGameplayVM::AnimateGilding(Weak<ShowdownTileVM> tile) {
    Vec2 from;
    for (auto* boost : node->GetInChildren<ShowdownBoostVM>()) {
        if (boost->Model() && boost->Model()->BoostType == BoostType::ShowdownGilder) {
            // Converted to the coordinates of _tiles, in which the tile's own position is given.
            from = _tiles->Place().ToLocal(boost->Place()->WorldPosition()).Flat();
        }
    }
    // The tile may be destroyed during the flight, so the weak pointer is tested at each step. Its
    // position is also read anew each time, so the sparks still hit a tile that is moving.
    co_await Animate(0.35f, QuadEaseIn, [this, tile, from](float t) {
        if (!tile) return;
        _gold->Rect()->anchoredPosition = Lerp(from, *tile->Rect()->anchoredPosition, t);
        _gold->Emit(2);
    });
    if (tile) tile->ShowGilding();
}

// Works in three steps: views without a tile are removed, missing views are created, and all are
// moved towards their places. Views are matched by tile, so a tile that changes rows keeps its
// view and glides across.
void ShowdownGameplayVM::ShowTiles(const ShowdownRackBoardController& rows) {
    static constexpr float DropDelayStep = 0.04f;
    std::erase_if(_tileVMs, [&](auto* view) {
        const bool isGone =
            !rows.IsTileOnBoard(view->Model()) && !std::ranges::count(rows.Rack(), view->Model());
        if (isGone) view->node->Destroy();
        return isGone;
    });
    // Counts across both rows, so the tiles drop in one after another. Seven new tiles start after
    // 0, 0.04 and so on up to 0.24 seconds.
    float newTileCount = 0;
    auto show = [&](const ShowdownTiles& tiles, const TileRow& row) {
        for (size_t i = 0; i < tiles.size(); ++i) {
            // A row can have empty places; their index still counts, so the other tiles keep their
            // positions.
            if (!tiles[i]) continue;
            auto* view = ViewOf(tiles[i]);
            if (!view) {
                view = _tileVMs.emplace_back(_tileTemplate->Instantiate(_tiles.Get()).Get<ShowdownTileVM>());
                view->Bind(tiles[i]);
                // Capitals depend on the language, so the culture of the dictionary is used.
                auto& culture = Culture::Of(ToIsoString(Controller()->Locale()));
                const Text letter = culture.ToUpper(tiles[i]->Letter);
                view->DropIn(*this, letter, row.PositionOf(i), DropDelayStep * newTileCount);
                ++newTileCount;
            }
            // Named anew on every tick, because the tile may have changed its row or place.
            view->node->name = Concat(&row == &_rack ? "RackTile" : "WordTile", i);
            view->MoveTowards(row.PositionOf(i), row.TileScale());
        }
    };
    show(rows.Rack(), _rack);
    show(rows.Word(), _board);
    if (newTileCount > 0) PlaySound(LexaroAudioType::NewTile);
}

void ShowdownGameplayVM::ShowWord(const ShowdownRackBoardController& rows) {
    // While the moves are closed, the word counts as empty. This hides the pips and the score and
    // disables the word's validity, although its tiles may still be on the board.
    const size_t length = CanMoveTiles() ? rows.Word().size() : 0;
    const bool isValid = length > 0 && rows.IsGeneratedWordValid();
    for (size_t i = 0; i < _slotVMs.size(); ++i) _slotVMs[i]->IsCovered.Set(i < length);
    // The old word is replaced on every tick, but the bump needs a change that leads to a valid
    // word. A word that merely stays valid doesn't bump again.
    const Text previousWord = std::exchange(_shownWord, rows.GeneratedWord());
    if (previousWord != _shownWord && isValid) {
        Start(Bump(_submit, 0.08f));
        _pipSize.speed += 8;
    }
    _hasValidWord.Set(isValid);
    // For shorter words the old number is kept, so it doesn't change while its badge shrinks away.
    if (length > 1) _wordScore.Set(rows.GeneratedWordScore());
    // The score is shown above the last tile of the word.
    const float lastTileX = _board.PositionOf(std::max<size_t>(length, 1) - 1).x;
    const float pipX = _pipX.StepTowards(lastTileX, /*stiffness=*/900, /*damping=*/50);
    _scorePip->Rect()->anchoredPosition = Vec2{pipX, _boardY + 0.84f * _board.Pitch()};
    // The target is 1 for two or more tiles and 0 otherwise. The spring can swing below 0, which
    // would turn the badge inside out.
    SetScale(*_scorePip, std::max(0.f, _pipSize.StepTowards(length > 1, /*stiffness=*/700, /*damping=*/36)));
}

void ShowdownGameplayVM::ShowClock() {
    const int seconds = Model()->Timer ? SecondsUntil(*Model()->Timer) : 0;
    // Measured up to the current end of the round, which may have moved closer. With 15 seconds
    // left of 60, the clock shows 0.25.
    const double roundSeconds =
        Model()->Timer ? (*Model()->Timer - Model()->RoundStartTime).TotalSeconds() : 0;
    _timerPercentRemaining.Set(roundSeconds > 0 ? float(Model()->SecondsLeft() / roundSeconds) : 0);
    _isRunningOut.Set(seconds <= _secondsRemainingWarning);
    // Compares with the seconds of the last tick, so it must come before _secondsLeft is set. With
    // a warning of 5 it ticks once each at 5, 4, 3, 2 and 1. Zero is left out, because it is also
    // the value between rounds.
    if (seconds != _secondsLeft && _isRunningOut && seconds > 0) {
        PlayNamedSound("showdown_tick");
        Start(Bump(_clock));
    }
    _secondsLeft.Set(seconds);
}

// ---- Moves ----

void ShowdownGameplayVM::DragTile(const Ref<ShowdownTileModel>& tile, Vec2 to) {
    if (!CanMoveTiles()) return;
    // The row that is nearer in height gets the tile, and the board wins a tie. Only on the board
    // does the horizontal position choose the place.
    if (std::abs(to.y - _rackY) < std::abs(to.y - _boardY)) {
        Controller()->RackBoard()->MoveTileToRack(tile);
    } else {
        Controller()->RackBoard()->MoveTileToBoardPosition(_board.IndexAt(to.x), tile);
    }
}

bool ShowdownGameplayVM::TapTile(const Ref<ShowdownTileModel>& tile) {
    // Returns true although nothing moves, because false would make the tile shake as if the board
    // were full.
    if (!CanMoveTiles()) return true;
    if (!IsOnBoard(tile)) return Controller()->RackBoard()->AddTileToBoard(tile);
    Controller()->RackBoard()->MoveTileToRack(tile);
    return true;
}

void ShowdownGameplayVM::OnRecallTilesClicked() {
    if (!CanMoveTiles()) return;
    Controller()->RackBoard()->RecallTiles();
    PlaySound(LexaroAudioType::RecallTiles);
}

void ShowdownGameplayVM::OnSubmitWordClicked() {
    // While the moves are closed, the click is ignored silently. Only a word that the controller
    // refuses causes the shake.
    if (CanMoveTiles() && !Controller()->TrySubmitWord()) ShowInvalidInput();
}

void ShowdownGameplayVM::ShowInvalidInput() {
    PlaySound(LexaroAudioType::InvalidWord);
    Start(Shake(_tiles));
}

// The player can type the next word while the last one is still being counted. _waitingKeys keeps the
// keystrokes until the tiles can be moved again.
void ShowdownGameplayVM::OnKeyTyped(const Keystroke& key) {
    // Deliberately weaker than CanMoveTiles, which is also false during counting.
    if (Model()->GameStatus == GameStatus::Playing && Model()->Timer) _waitingKeys.Add(key);
}

void ShowdownGameplayVM::ProcessKey(const Keystroke& key) {
    auto& rows = *Controller()->RackBoard();
    // WordTyping handles tiles as indices into this list, and _typing lives on between keys. The
    // list therefore joins rack and word, so that moving a tile between them doesn't change its
    // index.
    auto tiles = rows.RackTiles();
    std::ranges::copy(rows.Word(), std::back_inserter(tiles));
    std::ranges::sort(tiles, {}, &Ref<ShowdownTileModel>::Get);  // any order, but the same for each key
    WordTyping::Word laid;
    // The word as laid now, in indices. The search always succeeds, because the word was copied
    // into the list above.
    for (auto& tile : rows.Word()) laid.push_back(int(std::ranges::find(tiles, tile) - tiles.begin()));
    if (key.key == Key::Enter) {
        if (_typing.RejectIncompleteWord(laid)) return ShowInvalidInput();
        return OnSubmitWordClicked();
    }
    std::vector<Text> letters;
    for (auto& tile : tiles) {
        letters.push_back(Culture::Of(ToIsoString(Controller()->Locale())).ToUpper(tile->Letter));
    }
    // Rates a word as if it lay from the first slot on, premium slots included, so the order of
    // the tiles can matter.
    auto rateWord = [&](const WordTyping::Word& word) {
        std::vector<int> scores;
        for (int tile : word) scores.push_back(tiles[size_t(tile)]->Score);
        return ShowdownScoreCalculator::CalculateScore(scores, rows.Slots());
    };
    const auto word = _typing.ApplyKey(
        key, laid, letters, Controller()->Locale(), [](int, int) { return true; }, rateWord,
        rows.Slots().size());
    // No result means that the key can't be applied. An unchanged word, on the next line, is no
    // error but needs no move or sound.
    if (!word) return ShowInvalidInput();
    if (*word == laid) return;
    // Tiles that leave the word go first, to free their places; the rest is then laid from left to
    // right. If {2, 5} becomes {5, 3}, tile 2 returns to the rack, 5 goes to place 0 and 3 to
    // place 1.
    for (int tile : laid) {
        if (!std::ranges::count(*word, tile)) rows.MoveTileToRack(tiles[size_t(tile)]);
    }
    for (size_t place = 0; place < word->size(); ++place) {
        rows.MoveTileToBoardPosition(place, tiles[size_t((*word)[place])]);
    }
    PlaySound(LexaroAudioType::TileDrop);
}

void ShowdownGameplayVM::OnWordSubmitted(int score) {
    // The typing state refers to indices of the tiles before this word was used up, so it is
    // dropped.
    _typing = {};
    const Vec2 meter = _tiles->Place().ToLocal(_meter->Place().WorldPosition()).Flat();
    // Needs the word's tiles to be still on the board when the signal arrives. For five tiles the
    // last one leaves after 0.2 seconds and arrives after 0.55.
    for (float delay = 0; auto& tile : Controller()->RackBoard()->Word()) {
        if (auto* view = ViewOf(tile)) {
            view->FlyTo(meter, delay);
            delay += Game::SECONDS_BETWEEN_TILES;
        }
    }
    PlaySound(LexaroAudioType::ValidWord);
    _gained.Set(score);
    // The gain grows from 0.6 to 1.4 of its size. The opacity formula stays at 1 or more until t =
    // 0.75, so the number fades only in the last quarter of the eased progress.
    Start(Animate(0.9f, QuadEaseOut, [this](float t) {
        SetScale(*_gain, 0.6f + 0.8f * t);
        SetOpacity(*_gain, 4 * (1 - t));
    }));
}

}

void RegisterShowdownPlayViews() {
    REGISTER_PARTS(ShowdownGameplayVM, ShowdownTileVM, ShowdownBoardSlotVM, ShowdownBoostVM);
}

}
