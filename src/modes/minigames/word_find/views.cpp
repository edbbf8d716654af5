// The views of the grid, in which the player traces words.
#include "engine/camera.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/random.h"
#include "engine/template.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/mvvm/view_model.h"
#include "modes/minigames/register.h"
#include "modes/minigames/tile_view.h"
#include "modes/minigames/word_find/game_service.h"

namespace Lexaro {

namespace {

using enum VadiRiveTileVisualState;
using enum EquationEnum;
using LexaroAudioConfig::PlaySound;

constexpr float VortexSeconds = 0.7f;

// The view of a cell in the grid. Its node stays in place, and `_body` shows the tile, which moves.
class VadiRiveTileVM final : public ViewModel<VadiRiveTileModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, VadiRiveTileVM, _body); }

    // How the tile should look now, apart from its movement.
    struct Highlight {
        bool IsWordCorrect = false, IsHinted = false, IsNext = false, IsHovered = false;
    };
    // Called in each frame.
    void UpdateHighlight(Highlight highlight) {
        _body->UpdateLight(LightColor(highlight));
        if (!Model()->CanBeSelected()) return;
        // The next tile of the hint pulses.
        float size = highlight.IsNext ? 1 + 0.06f * std::sin(float(Frame::Now()) * 9) : 1;
        if (highlight.IsHovered) size = 1.04f;
        if (Model()->VisualState == SELECTED) size = 1.06f;
        SetScale(*_body->node, _size.StepTowards(size));
    }

private:
    std::optional<Color> LightColor(Highlight highlight) const {
        switch (Model()->VisualState) {
            case WRONG_SELECTION: return ThemeColor("coral");
            case SCALING_DOWN: return ThemeColor("valid");
            case SELECTED: return ThemeColor(highlight.IsWordCorrect ? "valid" : "gold");
            default: break;
        }
        if (!highlight.IsHinted) return std::nullopt;
        return ThemeColor("white").WithAlpha(highlight.IsNext ? 1 : 0.8f);
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& tile = *Model();
        _movement.Stop();
        // The player can select a tile while it still bounces after its fall.
        const bool canGoOnBouncing = tile.VisualState == READY || tile.VisualState == SELECTED;
        if (!canGoOnBouncing) _bounce.Stop();
        if (!_bounce.IsRunning()) SetPose({}, 0);
        // During these movements, the body still shows the old tile.
        const bool keepsOldTile = tile.VisualState == SCALING_DOWN || tile.VisualState == ON_VORTEX ||
            tile.VisualState == UPGRADING || tile.VisualState == FALLING_OFF;
        if (!keepsOldTile) _body->Show(*tile.Tile, TheWordFind()->ToDisplayedLetters(tile.Tile->Letter));
        if (tile.VisualState == DISABLED) {
            SetScale(*_body->node, 0);
        } else if (tile.VisualState == SELECTED) {
            _size.speed += 5;
        } else if (tile.VisualState != READY) {
            _movement = Start(AnimateMovement(tile.VisualState, float(tile.DelayMultiplier)));
        }
    }

    void SetPose(Vec2 offset, float degrees) {
        _body->Rect()->anchoredPosition = offset;
        _body->Place()->rotation = Vec3(0, 0, degrees);
    }

    Routine AnimateMovement(VadiRiveTileVisualState state, float order) {
        switch (state) {
            case FALLING: co_await AnimateFall(order); break;
            case UPGRADING: co_await _body->ShowUpgrade(Model()->Tile, int(order)); break;
            case WRONG_SELECTION:
                co_await Animate(
                    0.35f, Linear, [this](float t) { SetPose({9 * (1 - t) * std::sin(t * 6 * Pi), 0}, 0); });
                break;
            case SCALING_DOWN: co_await AnimateBurst(order); break;
            case ON_VORTEX: co_await AnimateVortex(); break;
            default: co_await FallOff(order);
        }
        const bool hasVanished = state == SCALING_DOWN || state == ON_VORTEX || state == FALLING_OFF;
        Model()->SetVisualState(hasVanished ? DISABLED : READY);
    }

    Routine AnimateFall(float order) {
        static constexpr float Gravity = 70;  // rows per second squared
        const float rows = float(Model()->FallingFrom);
        _body->SwitchOffLight();
        _size = {1, 0};
        SetScale(*_body->node, 1);
        SetPose({0, rows * CellSize}, 0);
        co_await Seconds(0.022f * order + 0.008f * float(Model()->Column));
        co_await Animate(std::sqrt(2 * rows / Gravity), QuadEaseIn,
            [=, this](float t) { SetPose({0, rows * CellSize * (1 - t)}, 0); });
        if (order == 0) PlayNamedSound("tile_land");
        const float height = std::min(5 + 3 * rows, 14.f);
        _bounce =
            Start(Animate(0.14f, Linear, [=, this](float t) { SetPose({0, height * 4 * t * (1 - t)}, 0); }));
    }

    Routine AnimateBurst(float order) {
        if (order > 0) co_await Seconds(0.018f * order);
        _body->EmitSparks(ThemeColor("tilePlayed"));
        co_await Animate(0.16f, BackEaseIn, [this](float t) { SetScale(*_body->node, 1.08f * (1 - t)); });
    }

    // Moves the tile to the middle of the grid in a spiral.
    Routine AnimateVortex() {
        const Vec2 home = Place()->position->Flat();
        co_await Seconds(Random::Range(0.f, 0.15f));
        co_await Animate(VortexSeconds - 0.15f, QuadEaseIn, [=, this](float t) {
            const float angle = -1.5f * Pi * t;
            const float cos = std::cos(angle);
            const float sin = std::sin(angle);
            const Vec2 turned{home.x * cos - home.y * sin, home.x * sin + home.y * cos};
            SetPose(turned * (1 - t) - home, -540 * t);
            SetScale(*_body->node, 1 - t * t);
        });
    }

    Routine FallOff(float order) {
        const float tilt = Random::Range(-50.f, 50.f);
        co_await Seconds(0.1f + 0.04f * order);
        co_await Animate(0.5f, QuadEaseIn, [=, this](float t) { SetPose({0, -8 * CellSize * t}, tilt * t); });
    }

    Weak<MinigameTileView> _body;
    Spring _size{1};
    RoutineHandle _movement, _bounce;
};

// Draws lines from tile to tile. They are short, so that they don't cover the letters.
class VadiRiveRays final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, VadiRiveRays, _template); }

    void DrawLines(std::span<const Vec2> points, Color color) {
        // The distance between the end of a line and the middle of the tile.
        static constexpr float Clearance = 0.34f * CellSize;
        while (node->ChildCount() + 1 < points.size()) _template->Instantiate(node);
        for (size_t i = 0; i < node->ChildCount(); ++i) {
            Node& ray = node->Child(i);
            const Vec2 offset = i + 1 < points.size() ? points[i + 1] - points[i] : Vec2();
            const float length = offset.Length() - 2 * Clearance;
            const float thickness = ray.Rect()->Size().y;
            ray.SetActive(length > thickness);
            if (!ray.ActiveSelf()) continue;
            ray.Rect()->SetSize({length, thickness});
            ray.Get<Image>()->color = color;
            ray.Place().position = Vec3(points[i] + offset / 2);
            ray.Place().rotation = Vec3(0, 0, std::atan2(offset.y, offset.x) * 180 / Pi);
        }
    }

private:
    Ref<Template> _template;
};

// The grid. Positions within `_grid` are based on the size of a tile. `_grid` is scaled as a whole to the
// room that it has.
class VadiRiveBoardVM final : public ViewModel<VadiRiveBoardModel>,
                              public IPointerDown,
                              public IPointerUp,
                              public IDrag,
                              public IPointerEnter,
                              public IPointerExit {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, VadiRiveBoardVM, _grid, _sockets, _tiles, _galaxy, _rays, _hintRays, _socketTemplate,
            _tileTemplate);
    }

private:
    static constexpr float MaxScale = 1.3f, HintStepSeconds = 0.12f;
    // While the player is dragging, only the middle of a tile reacts. So the player can move diagonally
    // between two other tiles.
    static constexpr float DragRadius = 0.43f * CellSize;

    void OnModelBind() override {
        ViewModel::OnModelBind();
        _game = TheWordFind();
        _connections += SubscribeToKeystrokes(*node, [this](auto& key) { _game->OnKeyTyped(key); });
        _connections += _game->LetterRefused.Connect([this] {
            PlaySound(LexaroAudioType::InvalidWord);
            Start(Shake(_grid));
        });
        const Vec2 size = Vec2{float(Model()->Columns), float(Model()->Rows)} * CellSize;
        const Vec2 availableSize = Rect()->Size();
        _grid->Rect()->SetSize(size);
        SetScale(*_grid, std::min({availableSize.x / size.x, availableSize.y / size.y, MaxScale}));
        SetScale(*_galaxy, 0);
        for (auto& tile : Model()->Tiles) {
            _socketTemplate->Instantiate(_sockets.Get()).Place().position = Vec3(PositionOf(*tile));
            Node& view = _tileTemplate->Instantiate(_tiles.Get());
            view.name = Concat("Cell", tile->Index);
            view.Place().position = Vec3(PositionOf(*tile));
            _tileVMs.emplace_back(view.Get<VadiRiveTileVM>())->Bind(tile);
        }
    }

    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        StopAll();
        _connections.Clear();
        _tracingPointer.reset();
        _tileVMs.clear();
        for (auto& parent : {_sockets, _tiles}) {
            if (!parent || parent->IsDestroying()) continue;
            for (Node* child : parent->Children()) {
                child->SetActive(false);
                child->Destroy();
            }
        }
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        if (!Model()->IsAny(ON_VORTEX)) return;
        PlayNamedSound("vortex");
        Start(Animate(VortexSeconds + 0.2f, Linear, [this](float t) {
            SetScale(*_galaxy, t < 1 ? std::sqrt(std::max(std::sin(t * Pi), 0.f)) : 0);
            _galaxy->Place().rotation = Vec3(0, 0, -720 * t);
        }));
    }

    // The middle of the tile's cell, measured from the middle of the grid.
    Vec2 PositionOf(const VadiRiveTileModel& tile) const {
        const float column = float(tile.Column) - float(Model()->Columns - 1) / 2;
        const float row = float(Model()->Rows - 1) / 2 - float(tile.Row);
        return Vec2{column, row} * CellSize;
    }

    // The tile of the cell in which the point lies, or null if the point is too far from the middle of the
    // cell.
    Ref<VadiRiveTileModel> FindTileAt(Vec2 point, float radius = CellSize) const {
        const float column = point.x / CellSize + float(Model()->Columns) / 2;
        const float row = float(Model()->Rows) / 2 - point.y / CellSize;
        auto tile = Model()->TileAt(int(std::floor(column)), int(std::floor(row)));
        return tile && (PositionOf(*tile) - point).Length() <= radius ? tile : nullptr;
    }

    void OnTick() override {
        if (!Model()) return;
        auto& selection = *_game->SelectedModel;
        // The hint appears tile by tile.
        _hintSeconds = selection.HintedModels.empty() ? 0 : _hintSeconds + Frame::Delta();
        const size_t hintedCount =
            std::min(selection.HintedModels.size(), size_t(1 + _hintSeconds / HintStepSeconds));
        const auto hinted = std::span(selection.HintedModels).first(hintedCount);
        const size_t countBefore = std::exchange(_shownHintCount, hinted.size());
        if (countBefore < hinted.size()) PlayScaleNote(hinted.size());

        const auto next = selection.NextHintTile();
        const bool canHover = _isHovered && !_tracingPointer && _game->IsPlaying();
        const auto hovered = canHover ? FindTileAt(ToGrid(Input::MousePosition())) : nullptr;
        for (auto* view : _tileVMs) {
            auto& tile = view->Model();
            view->UpdateHighlight({.IsWordCorrect = _game->WordModel->IsCorrect,
                .IsHinted = std::ranges::count(hinted, tile) > 0,
                .IsNext = tile == next,
                .IsHovered = tile == hovered});
        }

        auto path = PositionsOf(selection.SelectedModels);
        if (_tracingPointer && !path.empty()) {
            // The last line reaches towards the finger.
            const Vec2 reach = _touchPosition - path.back();
            const float stretch = std::min(1.5f, 1.3f * CellSize / std::max(reach.Length(), 1.f));
            path.push_back(path.back() + reach * stretch);
        }
        // The lines have the colour of the word's premiums.
        const int multiplier = _game->WordModel->Multiplier;
        const char* color = "white";
        if (multiplier > 1) color = "word2";
        if (multiplier > 2) color = "word3";
        _rays->DrawLines(path, ThemeColor(color));
        _hintRays->DrawLines(PositionsOf(hinted), ThemeColor("plum"));
    }

    std::vector<Vec2> PositionsOf(std::span<const Ref<VadiRiveTileModel>> tiles) const {
        std::vector<Vec2> positions;
        for (auto& tile : tiles) positions.push_back(PositionOf(*tile));
        return positions;
    }

    // ---- Touch ----

    Vec2 ToGrid(Vec2 screen) const { return Camera::Of(*node).ScreenToLocal(screen, _grid->Place()); }

    // The finger has reached this tile, if any.
    void SelectCrossedTile(const Ref<VadiRiveTileModel>& tile) {
        if (tile && _game->TrySelectTile(tile)) PlayScaleNote(_game->SelectedModel->SelectedModels.size());
    }

    void OnPointerEnter(PointerEvent& event) override { _isHovered = event.pointer == Input::Mouse; }
    void OnPointerExit(PointerEvent&) override { _isHovered = false; }

    void OnPointerDown(PointerEvent& event) override {
        if (_tracingPointer || !Model()) return;
        _game->ClearTypedWord();
        _tracingPointer = event.pointer;
        _touchPosition = ToGrid(event.position);
        SelectCrossedTile(FindTileAt(_touchPosition));
    }

    // Checks the whole way since the last event, so that a quick movement doesn't skip a tile.
    void OnDrag(PointerEvent& event) override {
        if (event.pointer != _tracingPointer) return;
        const Vec2 from = std::exchange(_touchPosition, ToGrid(event.position));
        const int steps = 1 + int((_touchPosition - from).Length() / (CellSize / 8));
        for (int i = 1; i <= steps; ++i) {
            SelectCrossedTile(FindTileAt(Lerp(from, _touchPosition, float(i) / float(steps)), DragRadius));
        }
    }

    void OnPointerUp(PointerEvent& event) override {
        if (event.pointer != _tracingPointer) return;
        OnDrag(event);
        _tracingPointer.reset();
        _game->SubmitSelection();
    }

    Weak<Node> _grid, _sockets, _tiles, _galaxy;
    Weak<VadiRiveRays> _rays, _hintRays;
    Ref<Template> _socketTemplate, _tileTemplate;

    Ref<VadiRiveGameService> _game;
    Connections _connections;
    std::vector<VadiRiveTileVM*> _tileVMs;
    std::optional<int> _tracingPointer;  // the mouse or finger that is tracing a word
    Vec2 _touchPosition;
    bool _isHovered = false;
    float _hintSeconds = 0;  // seconds since the hint has begun to appear
    size_t _shownHintCount = 0;  // how many tiles of the hint are shown
};

}

void RegisterWordFindViews() {
    REGISTER_PARTS(VadiRiveTileVM, VadiRiveRays, VadiRiveBoardVM);
}

}
