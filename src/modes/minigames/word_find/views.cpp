// The grid on the screen, and the finger on it.
#include "engine/camera.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/random.h"
#include "engine/template.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "modes/minigames/register.h"
#include "modes/minigames/tile_view.h"
#include "modes/minigames/word_find/game_service.h"

namespace Lexaro {

namespace {

using enum VadiRiveTileVisualState;
using enum EquationEnum;
using LexaroAudioConfig::PlaySound;

constexpr float VortexSeconds = 0.7f;

// It stands in its cell; its body moves.
class VadiRiveTileVM final : public ViewModel<VadiRiveTileModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, VadiRiveTileVM, _body); }

    struct Mood {
        bool IsInWord = false, IsHinted = false, IsNext = false, IsHovered = false;
    };
    void Feel(Mood mood) {
        const VadiRiveTileVisualState state = Model()->VisualState;
        const float pulse = mood.IsNext ? std::sin(float(Frame::Now()) * 9) : 0;
        _body->Light(state == WRONG_SELECTION ? Themed("coral")
                : state == SCALING_DOWN       ? Themed("valid")
                : state == SELECTED           ? Themed(mood.IsInWord ? "valid" : "gold")
                : mood.IsHinted ? std::optional(Themed("white").WithAlpha(mood.IsNext ? 1 : 0.8f))
                                : std::nullopt);
        if (Model()->CanBeSelected()) {
            Scale(*_body->node,
                _size.Follow(state == SELECTED ? 1.06f
                        : mood.IsHovered       ? 1.04f
                                               : 1 + 0.06f * pulse));
        }
    }

private:
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& tile = *Model();
        _movement.Stop();
        // it may be taken while it bounces
        const bool staysInFlight = tile.VisualState == READY || tile.VisualState == SELECTED;
        if (!staysInFlight) _bounce.Stop();
        if (!_bounce.Running()) Pose({}, 0);
        if (tile.VisualState != SCALING_DOWN && tile.VisualState != ON_VORTEX &&
            tile.VisualState != UPGRADING && tile.VisualState != FALLING_OFF) {
            _body->Show(*tile.Tile, TheWordFind()->AsShown(tile.Tile->Letter));
        }
        if (tile.VisualState == DISABLED) {
            Scale(*_body->node, 0);
        } else if (tile.VisualState == SELECTED) {
            _size.speed += 5;
        } else if (tile.VisualState != READY) {
            _movement = Start(Move(tile.VisualState, float(tile.DelayMultiplier)));
        }
    }

    void Pose(Vec2 offset, float degrees) {
        _body->Rect()->anchoredPosition = offset;
        _body->Place()->rotation = Vec3(0, 0, degrees);
    }

    Routine Move(VadiRiveTileVisualState state, float order) {
        switch (state) {
            case FALLING: co_await Fall(order); break;
            case UPGRADING: co_await _body->Upgrade(Model()->Tile, int(order)); break;
            case WRONG_SELECTION:
                co_await Animate(
                    0.35f, Linear, [this](float t) { Pose({9 * (1 - t) * std::sin(t * 6 * Pi), 0}, 0); });
                break;
            case SCALING_DOWN: co_await Burst(order); break;
            case ON_VORTEX: co_await Whirl(); break;
            default: co_await FallOff(order);
        }
        Model()->SetVisualState(
            state == SCALING_DOWN || state == ON_VORTEX || state == FALLING_OFF ? DISABLED : READY);
    }

    Routine Fall(float order) {
        static constexpr float Gravity = 70;  // rows
        const float rows = float(Model()->FallingFrom);
        _size = {1, 0};
        Scale(*_body->node, 1);
        Pose({0, rows * Cell}, 0);
        co_await Seconds(0.022f * order + 0.008f * float(Model()->Column));
        co_await Animate(std::sqrt(2 * rows / Gravity), QuadEaseIn,
            [=, this](float t) { Pose({0, rows * Cell * (1 - t)}, 0); });
        if (order == 0) Sound("tile_land");
        const float height = std::min(5 + 3 * rows, 14.f);
        _bounce =
            Start(Animate(0.14f, Linear, [=, this](float t) { Pose({0, height * 4 * t * (1 - t)}, 0); }));
    }

    Routine Burst(float order) {
        if (order > 0) co_await Seconds(0.018f * order);
        _body->Sparkle(Themed("tilePlayed"));
        co_await Animate(0.16f, BackEaseIn, [this](float t) { Scale(*_body->node, 1.08f * (1 - t)); });
    }

    // In a spiral to the middle of the grid.
    Routine Whirl() {
        const Vec2 home = Place()->position->Flat();
        co_await Seconds(Random::Range(0.f, 0.15f));
        co_await Animate(VortexSeconds - 0.15f, QuadEaseIn, [=, this](float t) {
            const float angle = -1.5f * Pi * t, cos = std::cos(angle), sin = std::sin(angle);
            Pose(Vec2{home.x * cos - home.y * sin, home.x * sin + home.y * cos} * (1 - t) - home, -540 * t);
            Scale(*_body->node, 1 - t * t);
        });
    }

    Routine FallOff(float order) {
        const float tilt = Random::Range(-50.f, 50.f);
        co_await Seconds(0.1f + 0.04f * order);
        co_await Animate(0.5f, QuadEaseIn, [=, this](float t) { Pose({0, -8 * Cell * t}, tilt * t); });
    }

    Weak<MinigameTileView> _body;
    Spring _size{1};
    RoutineHandle _movement, _bounce;
};

// Short links from tile to tile, which leave the letters free.
class VadiRiveRays final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, VadiRiveRays, _template); }

    void Show(std::span<const Vec2> points, Color color) {
        static constexpr float Clearance = 0.34f * Cell;
        while (node->ChildCount() + 1 < points.size()) _template->Instantiate(node);
        for (size_t i = 0; i < node->ChildCount(); ++i) {
            Node& ray = node->Child(i);
            const Vec2 way = i + 1 < points.size() ? points[i + 1] - points[i] : Vec2();
            const float length = way.Length() - 2 * Clearance, thickness = ray.Rect()->Size().y;
            ray.SetActive(length > thickness);
            if (!ray.ActiveSelf()) continue;
            ray.Rect()->SetSize({length, thickness});
            ray.Get<Image>()->color = color;
            ray.Place().position = Vec3(points[i] + way / 2);
            ray.Place().rotation = Vec3(0, 0, std::atan2(way.y, way.x) * 180 / Pi);
        }
    }

private:
    Ref<Template> _template;
};

// Everything in `_grid` is measured in cells of a tile's size; it is scaled to the room there is.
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
    static constexpr float LargestScale = 1.3f, HintStepSeconds = 0.12f;
    // a way across a corner passes between the two beside it
    static constexpr float DragRadius = 0.43f * Cell;

    void OnModelBind() override {
        ViewModel::OnModelBind();
        _game = TheWordFind();
        _connections += OnTyped(*node, [this](auto& key) { _game->Type(key); });
        _connections += _game->LetterRefused.Connect(
            [this] { PlaySound(LexaroAudioType::InvalidWord), Start(Shake(_grid)); });
        const Vec2 size = Vec2{float(Model()->Columns), float(Model()->Rows)} * Cell, room = Rect()->Size();
        _grid->Rect()->SetSize(size);
        Scale(*_grid, std::min({room.x / size.x, room.y / size.y, LargestScale}));
        Scale(*_galaxy, 0);
        for (auto& tile : Model()->Tiles) {
            _socketTemplate->Instantiate(_sockets.Get()).Place().position = Vec3(PlaceOf(*tile));
            Node& view = _tileTemplate->Instantiate(_tiles.Get());
            view.name = Concat("Cell", tile->Index);
            view.Place().position = Vec3(PlaceOf(*tile));
            _tileVMs.emplace_back(view.Get<VadiRiveTileVM>())->Bind(tile);
        }
    }

    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        StopAll();
        _connections.Clear();
        _pointer.reset();
        _tileVMs.clear();
        for (auto& parent : {_sockets, _tiles}) {
            if (!parent || parent->Destroying()) continue;
            for (Node* child : parent->Children()) child->SetActive(false), child->Destroy();
        }
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        if (!Model()->IsAny(ON_VORTEX)) return;
        Sound("vortex");
        Start(Animate(VortexSeconds + 0.2f, Linear, [this](float t) {
            Scale(*_galaxy, t < 1 ? std::sqrt(std::max(std::sin(t * Pi), 0.f)) : 0);
            _galaxy->Place().rotation = Vec3(0, 0, -720 * t);
        }));
    }

    Vec2 PlaceOf(const VadiRiveTileModel& tile) const {
        return Vec2{float(tile.Column) - float(Model()->Columns - 1) / 2,
                   float(Model()->Rows - 1) / 2 - float(tile.Row)} *
            Cell;
    }

    Ref<VadiRiveTileModel> TileUnder(Vec2 point, float radius = Cell) const {
        const float column = point.x / Cell + float(Model()->Columns) / 2,
                    row = float(Model()->Rows) / 2 - point.y / Cell;
        auto tile = Model()->TileAt(int(std::floor(column)), int(std::floor(row)));
        return tile && (PlaceOf(*tile) - point).Length() <= radius ? tile : nullptr;
    }

    void OnTick() override {
        if (!Model()) return;
        auto& selection = *_game->SelectedModel;
        _hintAge = selection.HintedModels.empty() ? 0 : _hintAge + Frame::Delta();
        const auto hinted =
            std::span(selection.HintedModels)
                .first(std::min(selection.HintedModels.size(), size_t(1 + _hintAge / HintStepSeconds)));
        if (std::exchange(_hintedCount, hinted.size()) < hinted.size()) PlayScaleNote(hinted.size());

        const auto next = selection.NextHintTile();
        const auto hovered = _isHovered && !_pointer && _game->IsPlaying()
            ? TileUnder(ToGrid(Input::MousePosition()))
            : nullptr;
        for (auto* view : _tileVMs) {
            auto& tile = view->Model();
            view->Feel({_game->WordModel->IsCorrect, std::ranges::count(hinted, tile) > 0, tile == next,
                tile == hovered});
        }

        auto way = Places(selection.SelectedModels);
        if (_pointer && !way.empty()) {  // the last ray reaches for the finger
            const Vec2 reach = _touch - way.back();
            way.push_back(way.back() + reach * std::min(1.5f, 1.3f * Cell / std::max(reach.Length(), 1.f)));
        }
        const int multiplier = _game->WordModel->Multiplier;  // of the word premiums that the way crosses
        _rays->Show(way, Themed(multiplier > 2 ? "word3" : multiplier > 1 ? "word2" : "white"));
        _hintRays->Show(Places(hinted), Themed("plum"));
    }

    std::vector<Vec2> Places(std::span<const Ref<VadiRiveTileModel>> tiles) const {
        std::vector<Vec2> places;
        for (auto& tile : tiles) places.push_back(PlaceOf(*tile));
        return places;
    }

    // ---- The finger ----

    Vec2 ToGrid(Vec2 screen) const { return Camera::Of(*node).ScreenToLocal(screen, _grid->Place()); }

    void Cross(const Ref<VadiRiveTileModel>& tile) {
        if (tile && _game->Touch(tile)) PlayScaleNote(_game->SelectedModel->SelectedModels.size());
    }

    void OnPointerEnter(PointerEvent& event) override { _isHovered = event.pointer == Input::Mouse; }
    void OnPointerExit(PointerEvent&) override { _isHovered = false; }

    void OnPointerDown(PointerEvent& event) override {
        if (_pointer || !Model()) return;
        _game->DropTyped();
        _pointer = event.pointer;
        _touch = ToGrid(event.position);
        Cross(TileUnder(_touch));
    }

    // Along the whole way since the last frame: a quick hand skips no tile.
    void OnDrag(PointerEvent& event) override {
        if (event.pointer != _pointer) return;
        const Vec2 from = std::exchange(_touch, ToGrid(event.position));
        const int steps = 1 + int((_touch - from).Length() / (Cell / 8));
        for (int i = 1; i <= steps; ++i) {
            Cross(TileUnder(Lerp(from, _touch, float(i) / float(steps)), DragRadius));
        }
    }

    void OnPointerUp(PointerEvent& event) override {
        if (event.pointer != _pointer) return;
        OnDrag(event);
        _pointer.reset();
        _game->Release();
    }

    Weak<Node> _grid, _sockets, _tiles, _galaxy;
    Weak<VadiRiveRays> _rays, _hintRays;
    Ref<Template> _socketTemplate, _tileTemplate;

    Ref<VadiRiveGameService> _game;
    Connections _connections;
    std::vector<VadiRiveTileVM*> _tileVMs;
    std::optional<int> _pointer;  // that traces the word
    Vec2 _touch;
    bool _isHovered = false;
    float _hintAge = 0;  // it is drawn tile by tile
    size_t _hintedCount = 0;
};

}

void RegisterWordFindViews() {
    REGISTER_PARTS(VadiRiveTileVM, VadiRiveRays, VadiRiveBoardVM);
}

}
