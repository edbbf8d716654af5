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

constexpr float RowHeight = 1.08f * Cell;

// A reel: a band of tiles that moves behind a window, and the front tile, which the player can take.
class RaradidReelVM final : public ViewModel<RaradidReelModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, RaradidReelVM, _band); }

    Weak<MinigameTileView> Front;  // in a container above all reels
    Vec2 Home;                     // where the front tile lies on its reel, in that container

    // Where the front tile should be, and how it should look there.
    struct Aim {
        Vec2 Place;
        bool IsInHand = false, IsInWord = false, IsHovered = false;
    };
    // Called in each frame. Moves the front tile towards its target.
    void Follow(Aim aim) {
        Front->Light(LightFor(Model()->AnimateState, aim.IsInWord));
        if (!Model()->CanBeTaken()) return;
        const float stiffness = aim.IsInHand ? 5000 : 900;
        const float damping = aim.IsInHand ? 140 : 48;
        const float x = _x.Follow(aim.Place.x, stiffness, damping);
        const float y = _y.Follow(aim.Place.y, stiffness, damping);
        float sizeAim = aim.IsHovered ? 1.05f : 1;
        if (aim.IsInHand) sizeAim = HAND_SCALE;
        const float size = _size.Follow(sizeAim, /*stiffness=*/900, /*damping=*/40);
        const float tilt = std::clamp(-_x.speed / 160, -12.f, 12.f);  // degrees
        Pose({x, y}, size, tilt);
    }

private:
    static constexpr float HAND_SCALE = 1.2f;

    static std::optional<Color> LightFor(RaradidTileAnimationType state, bool isInWord) {
        if (state == WRONG_WORD) return Themed("coral");
        if (isInWord || state == ON_SUBMISSION) return Themed("valid");
        return std::nullopt;
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const RaradidTileAnimationType state = Model()->AnimateState;
        _movement.Stop();
        for (auto& tile : _band) tile->node->SetActive(false);
        if (state == UNASSIGNED) return Pose(Home, 0);
        if (state != SHUFFLE_TO_RACK) ShowBand(/*rows=*/state == ON_SUBMISSION ? 1 : 0, /*lowest=*/1);
        if (state == IDLE) return Show(*Front, 0);
        _movement = Start(Move(state, Model()->DelayMultiplier));
    }

    void Show(MinigameTileView& view, int place) {
        auto& tile = *Model()->TileAt(place);
        view.Show(tile, TheTumbler()->AsShown(tile.Letter));
    }

    void Pose(Vec2 place, float size, float degrees = 0) {
        Front->Place()->position = Vec3(place);
        Front->Place()->rotation = Vec3(0, 0, degrees);
        Scale(*Front->node, size);
    }

    // Shows the band while its front tile still has `rows` rows to go. Tiles below the row `lowest` stay
    // hidden.
    void ShowBand(float rows, float lowest) {
        const int whole = int(std::ceil(rows));
        for (int i = 0; i < std::ssize(_band); ++i) {
            auto& view = *_band[size_t(i)];
            const float row = float(i - whole) + rows;
            view.node->SetActive(row >= lowest);
            Show(view, i - whole);
            view.Rect()->anchoredPosition = Vec2{0, row * RowHeight};
        }
    }

    Routine Move(RaradidTileAnimationType state, int order) {
        const Vec2 place{_x.value, _y.value};
        switch (state) {
            case UPGRADE: co_await Front->Upgrade(Model()->TileAt(0), order); break;
            case TO_BOARD:
                co_await Seconds(0.08f * float(order));
                PlayScaleNote(size_t(order + 1));
                break;
            case WRONG_WORD:
                co_await Animate(0.3f, Linear,
                    [=, this](float t) { Pose(place + Vec2{10 * (1 - t) * std::sin(t * 6 * Pi), 0}, 1); });
                break;
            case ON_SUBMISSION:
                co_await Seconds(0.03f * float(order));
                Front->Sparkle(Themed("tilePlayed"));
                co_await Animate(0.14f, BackEaseIn, [=, this](float t) { Pose(place, 1 - t); });
                co_await Run(/*rows=*/1, /*seconds=*/0.24f);
                break;
            default:
                if (order == 0) Sound("reels_spin");
                co_await Run(int(Model()->Reel->Tiles.size()) + 1, 0.55f + 0.07f * float(order));
        }
        Model()->Animate(IDLE);
    }

    // Moves the band down by `rows` rows. It runs a little too far, and snaps back.
    Routine Run(int rows, float seconds) {
        static constexpr float Overshoot = 0.16f, SnapSeconds = 0.09f;
        // If the band moves by a single row, only the next tile comes into view.
        const float lowest = rows == 1 ? -Overshoot - 0.01f : -1;
        Pose(Home, 0);
        co_await Animate(seconds - SnapSeconds, rows == 1 ? QuadEaseIn : SineEaseInOut, [=, this](float t) {
            const float left = Lerp(float(rows), -Overshoot, t);
            ShowBand(left, rows == 1 ? std::max(left - 0.01f, lowest) : lowest);
        });
        Sound("tile_land");
        co_await Animate(
            SnapSeconds, QuadEaseOut, [=, this](float t) { ShowBand(Overshoot * (t - 1), lowest); });
        _x = {Home.x};
        _y = {Home.y};
        _size = {1};
        Pose(Home, 1);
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
    static constexpr float DRAG_TIME_THRESHOLD = 0.2f;   // seconds
    static constexpr float FingerOffset = 0.25f * Cell;  // how far above the finger a dragged tile lies

    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _recallButtonClicked, _submitButtonClicked, _recallButtonEnabled, _submitButtonEnabled,
            _isCurrentWordCorrect, _possibleSolutions);
        ViewModel::Fields(binder);
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        _game = TheTumbler();
        _connections += OnTyped(*node, [this](auto& key) { _game->Type(key); });
        _connections += _game->LetterRefused.Connect([this] {
            PlaySound(LexaroAudioType::InvalidWord);
            Start(Shake(_machine));
        });
        const int count = int(Model()->ReelModels.size());
        _machine->Rect()->SetSizeKeepingAnchors(0, float(count) * Cell);
        Scale(*_machine, std::min(Rect()->Size().x / (float(count) * Cell), 1.f));
        for (int i = 0; i < count; ++i) {
            Node& slot = _slotTemplate->Instantiate(_slots.Get());
            slot.name = Concat("Slot", i);
            slot.Place().position = Vec3(XOf(i), 0, 0);
            auto* reel = _reelVMs.emplace_back(_reelTemplate->Instantiate(_reels.Get()).Get<RaradidReelVM>());
            reel->Place()->position = Vec3(XOf(i), 0, 0);
            reel->Front = _tileTemplate->Instantiate(_onTopTilesContainer.Get()).Get<MinigameTileView>();
            reel->Front->node->name = Concat("Front", i);
            reel->Home = {XOf(i), YOf(*_reels)};
            reel->Bind(Model()->ReelModels[size_t(i)]);
        }
    }

    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        _connections.Clear();
        _pointer.reset();
        _reelVMs.clear();
        for (auto& parent : {_slots, _reels, _onTopTilesContainer}) {
            if (!parent || parent->Destroying()) continue;
            for (Node* child : parent->Children()) {
                child->SetActive(false);
                child->Destroy();
            }
        }
    }

    float XOf(int index) const { return (float(index) - float(Model()->ReelModels.size() - 1) / 2) * Cell; }
    int IndexAt(float x) const { return int(std::floor(x / Cell + float(Model()->ReelModels.size()) / 2)); }
    float YOf(Node& row) const {
        return _onTopTilesContainer->Place().ToLocal(row.Place().WorldPosition()).y;
    }
    bool IsOverBoard(Vec2 point) const { return point.y > (YOf(*_slots) + YOf(*_reels)) / 2; }

    void OnTick() override {
        if (!Model()) return;
        auto& machine = *Model();
        const bool isCorrect = _game->WordModel->IsCorrect;
        const bool canHover = _isHovered && !machine.Dragged && _game->IsUIInteractable();
        const auto hovered = canHover ? ReelUnder(ToMachine(Input::MousePosition())) : std::nullopt;
        for (int i = 0; i < std::ssize(_reelVMs); ++i) {
            auto& reel = *_reelVMs[size_t(i)];
            const auto slot = machine.BoardIndexOf(i);
            const bool isDragged = machine.Dragged == i;
            Vec2 place = reel.Home;
            if (isDragged) {
                place = _touch + Vec2{0, FingerOffset};
            } else if (slot) {
                place = {XOf(*slot), YOf(*_slots)};
            }
            reel.Follow({.Place = place,
                .IsInHand = isDragged,
                .IsInWord = slot && isCorrect,
                .IsHovered = hovered == i});
        }
        if (!machine.BoardTiles.empty()) {
            // The pips with the word's points stand at its last tile.
            const float lastTile = XOf(int(machine.BoardTiles.size()) - 1);
            const float aim = std::clamp(lastTile, XOf(1), XOf(int(_reelVMs.size()) - 1) - Cell / 2);
            const float x = _pipsX.Follow(aim, /*stiffness=*/900, /*damping=*/50);
            _pips->Rect()->anchoredPosition = Vec2{x, _pips->Rect()->anchoredPosition->y};
        }
        _recallButtonEnabled.Set(_game->IsUIInteractable() && !machine.BoardTiles.empty());
        _submitButtonEnabled.Set(_game->CanSubmit());
        _isCurrentWordCorrect.Set(isCorrect);
        if (machine.IsAtRest()) _possibleSolutions.Set(machine.PossibleSolutions);
    }

    void OnRecallButtonClicked() {
        if (!_recallButtonEnabled) return;
        PlaySound(LexaroAudioType::RecallTiles);
        Model()->Recall();
    }
    void OnSubmitButtonClicked() { _game->Submit(); }

    // ---- Touch ----

    Vec2 ToMachine(Vec2 screen) const {
        return Camera::Of(*node).ScreenToLocal(screen, _onTopTilesContainer->Place());
    }

    // Compares the point with the places where the tiles belong, so that the player doesn't catch a tile that
    // is still moving there.
    std::optional<int> ReelUnder(Vec2 point) const {
        static constexpr float Reach = 0.7f * Cell;
        auto& row = Model()->BoardTiles;
        const int index = IndexAt(point.x);
        if (index < 0 || index >= std::ssize(_reelVMs)) return std::nullopt;
        if (std::abs(point.y - YOf(*_reels)) < Reach && !Model()->BoardIndexOf(index)) return index;
        if (std::abs(point.y - YOf(*_slots)) < Reach && index < std::ssize(row)) return row[size_t(index)];
        return std::nullopt;
    }

    void OnPointerEnter(PointerEvent& event) override { _isHovered = event.pointer == Input::Mouse; }
    void OnPointerExit(PointerEvent&) override { _isHovered = false; }

    void OnPointerDown(PointerEvent& event) override {
        if (_pointer || !Model() || !_game->IsUIInteractable()) return;
        _touch = ToMachine(event.position);
        const auto reel = ReelUnder(_touch);
        if (!reel || !Model()->DragStart(*reel)) return;
        _pointer = event.pointer;
        _dragDistance = 0;
        _dragTime = Frame::Now();
        _reelVMs[size_t(*reel)]->Front->node->SetSiblingIndex(int(_reelVMs.size()));
        PlaySound(LexaroAudioType::TilePickup);
    }

    void OnDrag(PointerEvent& event) override {
        if (event.pointer != _pointer) return;
        const Vec2 from = std::exchange(_touch, ToMachine(event.position));
        _dragDistance += (_touch - from).Length();
        Model()->DragOver(IsOverBoard(_touch) ? std::optional(IndexAt(_touch.x)) : std::nullopt);
    }

    void OnPointerUp(PointerEvent& event) override {
        if (event.pointer != _pointer) return;
        _pointer.reset();
        const auto reel = Model()->Dragged;
        if (!reel) return;
        // A mouse click is a tap, however long it has taken.
        const bool isClick = event.pointer == Input::Mouse && !event.dragging;
        const bool isQuick =
            _dragDistance <= DRAG_THRESHOLD && Frame::Now() - _dragTime <= DRAG_TIME_THRESHOLD;
        if (isClick || isQuick) {
            Model()->Tap();
        } else {
            Model()->Drop();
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
    std::optional<int> _pointer;  // the mouse or finger that is dragging a tile
    Vec2 _touch;
    float _dragDistance = 0;
    double _dragTime = 0;
    bool _isHovered = false;
    Spring _pipsX;
};

}

void RegisterTumblerViews() {
    REGISTER_PARTS(RaradidReelVM, RaradidSlotMachineVM);
}

}
