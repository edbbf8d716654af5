// The views of the slot machine, on which the player taps and drags tiles.
#include "engine/camera.h"
#include "engine/pointer.h"
#include "engine/template.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/mvvm/view_model.h"
#include "modes/minigames/register.h"
#include "modes/minigames/tile_view.h"
#include "modes/minigames/tumbler/game_service.h"
#include "rules/modes/api/records/puzzle_tiles.h"

namespace Lexaro {

namespace {

using enum RaradidTileAnimationType;
using enum EquationEnum;
using LexaroAudioConfig::PlaySound;

constexpr float RowHeight = 1.08f * CellSize;

// A reel: a band of tiles that moves behind a window, and the front tile, which the player can take.
class RaradidReelVM final : public ViewModel<RaradidReelModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, RaradidReelVM, _band); }

    Weak<MinigameTileView> FrontTile;  // in a container above all reels
    Vec2 HomePosition;                     // where the front tile lies on its reel, in that container

    // Where the front tile should be, and how it should look there.
    struct TileTarget {
        Vec2 Position;
        bool IsInHand = false, IsInWord = false, IsHovered = false;
    };
    // Called in each frame. Moves the front tile towards its target.
    void MoveTowards(TileTarget target) {
        // The tiles of a hint wait on their reels for their turn, even if they were in the row before.
        const bool isWaiting = Model()->AnimateState == TO_BOARD;
        // This also clears the flags, so a waiting tile has no light and isn't enlarged.
        if (isWaiting) target = {.Position = HomePosition};
        // Comes before the return below, because the light must go on fading while a movement sets
        // the pose.
        FrontTile->UpdateLight(LightColor(Model()->AnimateState, target.IsInWord));
        // In the other states AnimateMovement sets the pose. The springs keep their values
        // meanwhile, so after WRONG_WORD the tile glides home from where it lay in the row.
        if (!isWaiting && !Model()->CanBeTaken()) return;
        const float stiffness = target.IsInHand ? 5000 : 900;
        const float damping = target.IsInHand ? 140 : 48;
        const float x = _x.StepTowards(target.Position.x, stiffness, damping);
        const float y = _y.StepTowards(target.Position.y, stiffness, damping);
        float targetSize = target.IsHovered ? 1.05f : 1;
        if (target.IsInHand) targetSize = HAND_SCALE;
        const float size = _size.StepTowards(targetSize, /*stiffness=*/900, /*damping=*/40);
        // The tile leans against its horizontal movement: a speed of 800 gives -5 degrees, and the
        // limit of 12 is reached at 1920.
        const float tilt = std::clamp(-_x.speed / 160, -12.f, 12.f);  // degrees
        SetPose({x, y}, size, tilt);
    }

private:
    static constexpr float HAND_SCALE = 1.2f;

    static std::optional<Color> LightColor(RaradidTileAnimationType state, bool isInWord) {
        if (state == WRONG_WORD) return ThemeColor("coral");
        // EmptyBoard clears the row as soon as a word is submitted, so isInWord is false by then.
        // ON_SUBMISSION keeps the light on while the tile disappears.
        if (isInWord || state == ON_SUBMISSION) return ThemeColor("valid");
        return std::nullopt;
    }

    // Runs after a change of the reel's model and begins anew: the old movement is stopped and the
    // band hidden before the new state decides what is shown.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const RaradidTileAnimationType state = Model()->AnimateState;
        _movement.Stop();
        for (auto& tile : _band) tile->node->SetActive(false);
        if (state == UNASSIGNED) return SetPose(HomePosition, 0);
        // After a submission, the reel already has its next tile in front. With one row to go,
        // that tile is drawn in row 1, above the submitted one. In the other states, row 1 shows
        // the tile at place 1. A spin draws its band itself in MoveBand.
        if (state != SHUFFLE_TO_RACK) ShowBand(/*rows=*/state == ON_SUBMISSION ? 1 : 0, /*lowest=*/1);
        // The front tile gets its new content here and not earlier, because a submitted tile must
        // keep its old letter until it has vanished, and an upgraded one its old look until its
        // turn comes.
        if (state == IDLE) return ShowTile(*FrontTile, 0);
        _movement = Start(AnimateMovement(state, Model()->DelayMultiplier));
    }

    void ShowTile(MinigameTileView& view, int place) {
        auto& tile = *Model()->TileAt(place);
        view.Show(tile, TheTumbler()->ToDisplayedLetters(tile.Letter));
    }

    void SetPose(Vec2 place, float size, float degrees = 0) {
        FrontTile->Place()->position = Vec3(place);
        FrontTile->Place()->rotation = Vec3(0, 0, degrees);
        SetScale(*FrontTile->node, size);
    }

    // Shows the band while its front tile still has `rows` rows to go. Tiles below the row `lowest` stay
    // hidden.
    void ShowBand(float rows, float lowest) {
        // With rows = 1.4, wholeRows is 2: view 2 shows the front tile at row 1.4, and view 0
        // shows place -2 at row -0.6. When rows drops to 1, the tiles pass on to the next lower
        // views, so a few views are enough for a long way. TileAt wraps the negative places.
        const int wholeRows = int(std::ceil(rows));
        for (int i = 0; i < std::ssize(_band); ++i) {
            auto& view = *_band[size_t(i)];
            const float row = float(i - wholeRows) + rows;
            view.node->SetActive(row >= lowest);
            ShowTile(view, i - wholeRows);
            view.Rect()->anchoredPosition = Vec2{0, row * RowHeight};
        }
    }

    Routine AnimateMovement(RaradidTileAnimationType state, int order) {
        const Vec2 place{_x.value, _y.value};
        switch (state) {
            case UPGRADE: co_await FrontTile->ShowUpgrade(Model()->TileAt(0), order); break;
            case TO_BOARD:
                // The third tile starts after 0.16 seconds. This state merely holds the tile back:
                // once it is IDLE, MoveTowards brings it to the row.
                co_await Seconds(0.08f * float(order));
                PlayScaleNote(size_t(order + 1));
                break;
            case WRONG_WORD:
                // Three swings to each side, from a width of 10 down to 0, so the tile ends where
                // it began.
                co_await Animate(0.3f, Linear,
                    [=, this](float t) { SetPose(place + Vec2{10 * (1 - t) * std::sin(t * 6 * Pi), 0}, 1); });
                break;
            case ON_SUBMISSION:
                co_await Seconds(0.03f * float(order));
                FrontTile->EmitSparks(ThemeColor("tilePlayed"));
                co_await Animate(0.14f, BackEaseIn, [=, this](float t) { SetPose(place, 1 - t); });
                co_await MoveBand(/*rows=*/1, /*seconds=*/0.24f);
                break;
            default:
                if (order == 0) PlayNamedSound("reels_spin");
                // One full turn and one more row. Reel 0 stops after 0.55 seconds and reel 4 after
                // 0.83, from left to right.
                co_await MoveBand(int(Model()->Reel->Tiles.size()) + 1, 0.55f + 0.07f * float(order));
        }
        // Must stay the last step: this change leads to OnModelUpdate, which stops the running
        // movement and shows the new front tile.
        Model()->SetAnimateState(IDLE);
    }

    // Moves the band down by `rows` rows. It runs a little too far, and snaps back.
    Routine MoveBand(int rows, float seconds) {
        static constexpr float Overshoot = 0.16f, SnapSeconds = 0.09f;
        // If the band moves by a single row, only the next tile comes into view.
        const float lowest = rows == 1 ? -Overshoot - 0.01f : -1;
        // The front tile is hidden while the band passes, and comes back when the band has
        // stopped.
        SetPose(HomePosition, 0);
        // The snap is part of `seconds`: for a submission, 0.24 is split into 0.15 and 0.09.
        co_await Animate(seconds - SnapSeconds, rows == 1 ? QuadEaseIn : SineEaseInOut, [=, this](float t) {
            const float rowsLeft = Lerp(float(rows), -Overshoot, t);
            // With a single row, the limit follows just below the arriving tile, which hides the
            // one beneath it. The margin of 0.01 keeps rounding from hiding the arriving tile
            // itself.
            ShowBand(rowsLeft, rows == 1 ? std::max(rowsLeft - 0.01f, lowest) : lowest);
        });
        PlayNamedSound("tile_land");
        co_await Animate(
            SnapSeconds, QuadEaseOut, [=, this](float t) { ShowBand(Overshoot * (t - 1), lowest); });
        // The springs restart at home. Otherwise MoveTowards would draw the tile from its former
        // place in the row.
        _x = {HomePosition.x};
        _y = {HomePosition.y};
        _size = {1};
        FrontTile->SwitchOffLight();
        SetPose(HomePosition, 1);
    }

    std::vector<Weak<MinigameTileView>> _band;  // from the bottom up
    Spring _x, _y, _size;
    RoutineHandle _movement;
};

// The slot machine. Positions within `_machine` are based on the size of a tile. If there isn't enough room,
// `_machine` is scaled down as a whole.
class RaradidSlotMachineVM final : public ViewModel<RaradidSlotMachineModel>,
                                   public IPointerDown,
                                   public IPointerUp,
                                   public IDrag,
                                   public IPointerEnter,
                                   public IPointerExit {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, RaradidSlotMachineVM, _machine, _slots, _reels, _onTopTilesContainer, _pips,
            _slotTemplate, _reelTemplate, _tileTemplate);
    }

private:
    // A drag within both limits counts as a tap.
    static constexpr float DRAG_THRESHOLD = 200;
    static constexpr float DRAG_TIME_THRESHOLD = 0.2f;  // seconds
    static constexpr float FingerOffset = 0.25f * CellSize;  // how far above the finger a dragged tile lies

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _recallButtonClicked, _submitButtonClicked, _recallButtonEnabled,
            _submitButtonEnabled, _isCurrentWordCorrect, _possibleSolutions);
        ViewModel::Fields(binder);
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        _game = TheTumbler();
        _connections += SubscribeToKeystrokes(*node, [this](auto& key) { _game->OnKeyTyped(key); });
        _connections += _game->LetterRefused.Connect([this] {
            PlaySound(LexaroAudioType::InvalidWord);
            Start(Shake(_machine));
        });
        const int count = int(Model()->ReelModels.size());
        _machine->Rect()->SetSizeKeepingAnchors(0, float(count) * CellSize);
        // If 7 reels need 700 units and 560 are there, the scale is 0.8. It doesn't go above 1.
        SetScale(*_machine, std::min(Rect()->Size().x / (float(count) * CellSize), 1.f));
        for (int i = 0; i < count; ++i) {
            Node& slot = _slotTemplate->Instantiate(_slots.Get());
            slot.name = Concat("Slot", i);
            slot.Place().position = Vec3(SlotX(i), 0, 0);
            auto* reel = _reelVMs.emplace_back(_reelTemplate->Instantiate(_reels.Get()).Get<RaradidReelVM>());
            reel->Place()->position = Vec3(SlotX(i), 0, 0);
            reel->FrontTile = _tileTemplate->Instantiate(_onTopTilesContainer.Get()).Get<MinigameTileView>();
            reel->FrontTile->node->name = Concat("Front", i);
            reel->HomePosition = {SlotX(i), RowY(*_reels)};
            // Comes last, because showing a bound model uses FrontTile and HomePosition.
            reel->Bind(Model()->ReelModels[size_t(i)]);
        }
    }

    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        _connections.Clear();
        _dragPointer.reset();
        // These are plain pointers to parts of the nodes destroyed below, so they must go first.
        _reelVMs.clear();
        for (auto& parent : {_slots, _reels, _onTopTilesContainer}) {
            if (!parent || parent->IsDestroying()) continue;
            for (Node* child : parent->Children()) {
                child->SetActive(false);
                child->Destroy();
            }
        }
    }

    // Centres the slots around 0: with 5 reels they lie from -200 to 200.
    float SlotX(int index) const {
        return (float(index) - float(Model()->ReelModels.size() - 1) / 2) * CellSize;
    }
    // The reverse of SlotX. With 5 reels, x = -200 gives 0 and x = 240 gives 4. Beyond the edges
    // the result is negative or too large, so callers must check or clamp it.
    int SlotAt(float x) const {
        return int(std::floor(x / CellSize + float(Model()->ReelModels.size()) / 2));
    }
    float RowY(Node& row) const {
        return _onTopTilesContainer->Place().ToLocal(row.Place().WorldPosition()).y;
    }
    bool IsOverBoard(Vec2 point) const { return point.y > (RowY(*_slots) + RowY(*_reels)) / 2; }

    void OnTick() override {
        if (!Model()) return;
        auto& machine = *Model();
        const bool isCorrect = _game->WordModel->IsCorrect;
        const bool canHover = _isHovered && !machine.DraggedReel && _game->IsUIInteractable();
        const auto hovered = canHover ? FindReelAt(ScreenToMachine(Input::MousePosition())) : std::nullopt;
        for (int i = 0; i < std::ssize(_reelVMs); ++i) {
            auto& reel = *_reelVMs[size_t(i)];
            // A dragged tile has no slot, because the insertion point has taken its place in
            // BoardTiles.
            const auto slot = machine.BoardIndexOf(i);
            const bool isDragged = machine.DraggedReel == i;
            Vec2 place = reel.HomePosition;
            if (isDragged) {
                place = _touchPosition + Vec2{0, FingerOffset};
            } else if (slot) {
                place = {SlotX(*slot), RowY(*_slots)};
            }
            reel.MoveTowards({.Position = place,
                .IsInHand = isDragged,
                .IsInWord = slot && isCorrect,
                .IsHovered = hovered == i});
        }
        if (!machine.BoardTiles.empty()) {
            // The pips with the word's points stand at its last tile.
            const float lastTile = SlotX(int(machine.BoardTiles.size()) - 1);
            // With 7 reels the pips stay between -200 and 250. std::clamp needs the lower limit
            // first, which holds from 3 reels on.
            const float targetX =
                std::clamp(lastTile, SlotX(1), SlotX(int(_reelVMs.size()) - 1) - CellSize / 2);
            const float x = _pipsX.StepTowards(targetX, /*stiffness=*/900, /*damping=*/50);
            _pips->Rect()->anchoredPosition = Vec2{x, _pips->Rect()->anchoredPosition->y};
        }
        // The points of a hint's word appear when its last tile leaves the reels.
        _pips->SetActive(std::ranges::none_of(
            machine.ReelModels, [](auto& reel) { return reel->AnimateState == TO_BOARD; }));
        _recallButtonEnabled.Set(_game->IsUIInteractable() && !machine.BoardTiles.empty());
        _submitButtonEnabled.Set(_game->CanSubmit());
        _isCurrentWordCorrect.Set(isCorrect);
        // A new count waits until the reels have stopped, so that it doesn't appear before the
        // tiles it belongs to.
        if (machine.IsAtRest()) _possibleSolutions.Set(machine.PossibleSolutions);
    }

    void OnRecallButtonClicked() {
        if (!_recallButtonEnabled) return;
        PlaySound(LexaroAudioType::RecallTiles);
        Model()->Recall();
    }
    void OnSubmitButtonClicked() { _game->Submit(); }

    // ---- Touch ----

    Vec2 ScreenToMachine(Vec2 screen) const {
        return Camera::Of(*node).ScreenToLocal(screen, _onTopTilesContainer->Place());
    }

    // Compares the point with the places where the tiles belong, so that the player doesn't catch a tile that
    // is still moving there.
    std::optional<int> FindReelAt(Vec2 point) const {
        static constexpr float Reach = 0.7f * CellSize;
        auto& row = Model()->BoardTiles;
        const int index = SlotAt(point.x);
        if (index < 0 || index >= std::ssize(_reelVMs)) return std::nullopt;
        // The row is filled from the left, so its places share their columns with the reels, and
        // one index serves both. A tile that lies in the row can't be caught at its empty place on
        // the reel.
        if (std::abs(point.y - RowY(*_reels)) < Reach && !Model()->BoardIndexOf(index)) return index;
        if (std::abs(point.y - RowY(*_slots)) < Reach && index < std::ssize(row)) return row[size_t(index)];
        return std::nullopt;
    }

    void OnPointerEnter(PointerEvent& event) override { _isHovered = event.pointer == Input::Mouse; }
    void OnPointerExit(PointerEvent&) override { _isHovered = false; }

    void OnPointerDown(PointerEvent& event) override {
        if (_dragPointer || !Model() || !_game->IsUIInteractable()) return;
        _touchPosition = ScreenToMachine(event.position);
        const auto reel = FindReelAt(_touchPosition);
        if (!reel || !Model()->DragStart(*reel)) return;
        _dragPointer = event.pointer;
        _dragDistance = 0;
        _dragStartTime = Frame::Now();
        // Puts the tile last among the front tiles, so that it is drawn above them.
        _reelVMs[size_t(*reel)]->FrontTile->node->SetSiblingIndex(int(_reelVMs.size()));
        PlaySound(LexaroAudioType::TilePickup);
    }

    void OnDrag(PointerEvent& event) override {
        if (event.pointer != _dragPointer) return;
        const Vec2 from = std::exchange(_touchPosition, ScreenToMachine(event.position));
        // Adds up the path and not the distance from the start: 120 units out and 120 back make
        // 240, which is too much for a tap.
        _dragDistance += (_touchPosition - from).Length();
        Model()->MoveDraggedTile(
            IsOverBoard(_touchPosition) ? std::optional(SlotAt(_touchPosition.x)) : std::nullopt);
    }

    void OnPointerUp(PointerEvent& event) override {
        if (event.pointer != _dragPointer) return;
        // Reset even if the model has dropped the drag in the meantime, as Recall does. Otherwise
        // the next touch would be refused.
        _dragPointer.reset();
        const auto reel = Model()->DraggedReel;
        if (!reel) return;
        // A mouse click is a tap, however long it has taken.
        const bool isClick = event.pointer == Input::Mouse && !event.dragging;
        const bool isQuick =
            _dragDistance <= DRAG_THRESHOLD && Frame::Now() - _dragStartTime <= DRAG_TIME_THRESHOLD;
        if (isClick || isQuick) {
            Model()->TapTile();
        } else {
            Model()->DropTile();
        }
        if (auto slot = Model()->BoardIndexOf(*reel)) {
            PlayScaleNote(size_t(*slot + 1));
        } else {
            PlaySound(LexaroAudioType::TileDrop);
        }
    }

    Weak<Node> _machine, _slots, _reels, _onTopTilesContainer, _pips;
    Ref<Template> _slotTemplate, _reelTemplate, _tileTemplate;
    Observable<Action<>> _recallButtonClicked{{this, &RaradidSlotMachineVM::OnRecallButtonClicked}};
    Observable<Action<>> _submitButtonClicked{{this, &RaradidSlotMachineVM::OnSubmitButtonClicked}};
    Observable<bool> _recallButtonEnabled, _submitButtonEnabled, _isCurrentWordCorrect;
    Observable<int> _possibleSolutions;

    Ref<RaradidGameService> _game;
    Connections _connections;
    std::vector<RaradidReelVM*> _reelVMs;
    std::optional<int> _dragPointer;  // the mouse or finger that is dragging a tile
    // In the coordinates of _onTopTilesContainer, like HomePosition.
    Vec2 _touchPosition;
    float _dragDistance = 0;
    double _dragStartTime = 0;
    bool _isHovered = false;
    Spring _pipsX;
};

}

// The views are in an unnamed namespace, so other files can't name them and need this function.
void RegisterTumblerViews() {
    REGISTER_PARTS(RaradidReelVM, RaradidSlotMachineVM);
}

}
