#include "modes/daily_puzzle/wheel.h"

#include "base/strings.h"
#include "engine/app.h"
#include "engine/camera.h"
#include "engine/random.h"
#include "engine/template.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/assets/api/localizable_string.h"
#include "modes/daily_puzzle/daily_puzzle_service.h"

namespace Lexaro {

using enum EquationEnum;
using LexaroAudioConfig::PlaySound;

static constexpr float Pi = std::numbers::pi_v<float>;

// ---- A tile ----

void DailyPuzzleTileVM::Describe(PartFields& f) {
    PART_FIELDS(f, DailyPuzzleTileVM, _body, _light);
}

void DailyPuzzleTileVM::Fields(ObservableBinder& binder) {
    FIELDS(binder, _letter, _score);
    ViewModel::Fields(binder);
}

void DailyPuzzleTileVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _letter.Set(Model()->UpperCaseLetter);
    _score.Set(Model()->Score);
    _litFor = Model()->DeselectDelay;
    if (Model()->IsSelected()) _size.speed += 4;
}

void DailyPuzzleTileVM::Pose(Vec2 position, float rotation) {
    Place()->position = Vec3(position);
    Place()->rotation = Vec3(0, 0, rotation);
}

void DailyPuzzleTileVM::Appear(Vec2 position, float rotation, float delay) {
    Pose(_home = position, _rotation = rotation);
    _appearsIn = delay;
    Scale(*_body, 0);
}

// All bow to the same side, so that they swirl about the middle and do not meet there.
void DailyPuzzleTileVM::Shuffle(Vec2 position, float rotation, float seconds) {
    const Vec2 from = std::exchange(_home, position), way = position - from,
               bow = Vec2{-way.y, way.x} * 0.22f;
    const float tilt = std::exchange(_rotation, rotation);
    Start(Animate(seconds, CubicEaseInOut,
        [=, this](float t) { Pose(from + way * t + bow * (4 * t * (1 - t)), Lerp(tilt, rotation, t)); }));
}

void DailyPuzzleTileVM::OnTick() {
    if (!Model() || (_appearsIn -= Time::Delta()) > 0) return;
    const bool isLit = Model()->IsSelected() || (_litFor -= Time::Delta()) > 0;
    const Vec2 lean = _pointer ? (*_pointer - Position()) * 0.12f : Vec2();
    Scale(*_body, _size.Follow(isLit ? 1.12f : _pointer ? 1.07f : 1));
    Fade(*_light, _glow.Follow(isLit, 1600, 80));
    _body->Rect()->anchoredPosition = Vec2{_leanX.Follow(lean.x), _leanY.Follow(lean.y)};
}

// ---- The thread ----

void DailyPuzzleLineManager::Show(std::span<const Vec2> points) {
    StopAll();
    Fade(*node, 1);
    while (node->ChildCount() + 1 < points.size()) _lineTemplate->Instantiate(node);
    for (size_t i = 0; i < node->ChildCount(); ++i) {
        Node& line = node->Child(i);
        line.SetActive(i + 1 < points.size());
        if (!line.ActiveSelf()) continue;
        const Vec2 way = points[i + 1] - points[i];
        const float thickness = line.Rect()->Size().y;
        line.Rect()->SetSize({way.Length() + thickness, thickness});  // with its round ends
        line.Place().position = Vec3(points[i] + way / 2);
        line.Place().rotation = Vec3(0, 0, std::atan2(way.y, way.x) * 180 / Pi);
        line.Get<Image>()->color = Themed("sun");
    }
}

void DailyPuzzleLineManager::FadeOut(Color color) {
    for (Image* line : node->GetInChildren<Image>()) line->color = color;
    Start(Animate(0.3f, QuadEaseIn, [this](float t) { Fade(*node, 1 - t); }));
}

// ---- The wheel ----

void DailyPuzzleWheelVM::Describe(PartFields& f) {
    PART_FIELDS(f, DailyPuzzleWheelVM, _radius, _hitClickRadius, _hitDragRadius, _tileRotationDegrees,
        _tileDeselectDelay, _tileAppearDelay, _tileTemplate, _layout, _lineManager, _flyingTiles);
}

static std::vector<int> GetShuffledIndexes(size_t count) {
    std::vector<int> indexes(count);
    std::iota(indexes.begin(), indexes.end(), 0);
    for (int i = int(count) - 1; i > 0; --i) {
        std::swap(indexes[size_t(i)], indexes[size_t(Random::Range(0, i + 1))]);
    }
    return indexes;
}

Vec2 DailyPuzzleWheelVM::PlaceOf(int positionIndex) const {
    const float angle = 2 * Pi * float(positionIndex) / float(_tileVMs.size());
    return Vec2{std::sin(angle), std::cos(angle)} * _radius;
}

// Left and right by turns; the top one and the bottom one stand straight.
float DailyPuzzleWheelVM::GetTileRotation(int positionIndex) const {
    const int count = int(_tileVMs.size());
    if (positionIndex == 0 || 2 * positionIndex == count) return 0;
    return (2 * positionIndex < count ? positionIndex + 1 : count - positionIndex) % 2
        ? _tileRotationDegrees
        : -_tileRotationDegrees;
}

void DailyPuzzleWheelVM::Fill(const std::vector<Ref<DailyPuzzleTileModel>>& tiles) {
    const auto places = GetShuffledIndexes(tiles.size());
    _tileVMs.resize(tiles.size());
    for (auto& tile : tiles) {
        const int place = tile->PositionIndex = places[size_t(tile->Index)];
        auto* view = _tileVMs[size_t(tile->Index)] =
            _tileTemplate->Instantiate(_layout.Get()).Get<DailyPuzzleTileVM>();
        view->node->name = Concat("Tile", tile->Index);
        view->Bind(tile);
        view->Appear(PlaceOf(place), GetTileRotation(place),
            _tileAppearDelay * float(1 + std::min(place, int(tiles.size()) - place)));
    }
}

void DailyPuzzleWheelVM::StartShuffle() {
    static constexpr float Seconds = 0.4f;
    if (IsBusy() || _tileVMs.size() < 2) return;
    std::vector<int> places;
    do places = GetShuffledIndexes(_tileVMs.size());
    while (std::ranges::equal(
        places, _tileVMs, {}, {}, [](auto* tile) { return tile->Model()->PositionIndex; }));
    for (auto* tile : _tileVMs) {
        const int place = tile->Model()->PositionIndex = places[size_t(tile->Model()->Index)];
        tile->Shuffle(PlaceOf(place), GetTileRotation(place), Seconds);
    }
    PlaySound(LexaroAudioType::ShuffleTiles);
    _isShuffling = true;
    After(Seconds, [this] { _isShuffling = false; });
}

void DailyPuzzleWheelVM::Hold(bool holds) {
    _isHeld = holds;
    _keys.Drop();
    if (!holds || !IsWordBeingFormed()) return;
    Release();
    DailyPuzzleWordUpdatedEvent::Raise();
}

void DailyPuzzleWheelVM::OnEnabled() {
    _onTyped = OnTyped(*node, [this](auto& key) { Type(key); });
}

void DailyPuzzleWheelVM::OnDisabled() {
    _onTyped = {};
    _keys.Drop();
    _isTyped = false;
    for (int index : std::exchange(_selectedLogicIndexes, {})) {
        if (auto& tile = _tileVMs[size_t(index)]->Model()) tile->Unselect(0);
    }
    if (_lineManager) _lineManager->Show({});
    _isShuffling = _isHovered = false;
}

// ---- The finger ----

Vec2 DailyPuzzleWheelVM::ToWheel(Vec2 screen) const {
    return Camera::Of(*node).ScreenToLocal(screen, _layout->Place());
}

DailyPuzzleTileVM* DailyPuzzleWheelVM::GetNearestCollidingTile(Vec2 touch, float tileRadius) const {
    auto distance = [&](auto* tile) { return (tile->Position() - touch).Length(); };
    auto nearest = std::ranges::min_element(_tileVMs, {}, distance);
    return nearest != _tileVMs.end() && distance(*nearest) <= tileRadius ? *nearest : nullptr;
}

void DailyPuzzleWheelVM::OnPointerDown(PointerEvent& event) {
    if (IsBusy()) return;
    if (IsWordBeingFormed()) Release(), DailyPuzzleWordUpdatedEvent::Raise();  // it was typed
    _typing = {};
    _pointer = event.pointer;
    _touch = ToWheel(event.position);
    if (auto* tile = GetNearestCollidingTile(_touch, _hitClickRadius)) Cross(*tile);
}

// Along the whole way since the last frame: a quick hand skips no tile.
void DailyPuzzleWheelVM::OnDrag(PointerEvent& event) {
    static constexpr float Step = 12;
    if (!IsWordBeingTraced() || event.pointer != _pointer) return;
    const Vec2 from = std::exchange(_touch, ToWheel(event.position));
    const int steps = 1 + int((_touch - from).Length() / Step);
    for (int i = 1; i <= steps; ++i) {
        if (auto* tile =
                GetNearestCollidingTile(Lerp(from, _touch, float(i) / float(steps)), _hitDragRadius)) {
            Cross(*tile);
        }
    }
}

// Up the scale, and down again.
static void PlayNote(size_t letters) {
    static constexpr size_t Notes = 7;
    Sound(Concat("wheel_", std::min(letters, Notes)));
}

void DailyPuzzleWheelVM::Cross(DailyPuzzleTileVM& tile) {
    auto& chosen = _selectedLogicIndexes;
    if (!tile.Model()->IsSelected()) {
        chosen.push_back(tile.Model()->Index);
        tile.Model()->Select();
    } else if (chosen.size() > 1 && chosen.end()[-2] == tile.Model()->Index) {
        _tileVMs[size_t(chosen.back())]->Model()->Unselect(0);
        chosen.pop_back();
    } else {
        return;
    }
    PlayNote(chosen.size());
    UpdateFormedWord();
}

void DailyPuzzleWheelVM::UpdateFormedWord() {
    std::string word;
    for (int index : _selectedLogicIndexes) word += _tileVMs[size_t(index)]->Model()->Letter.View();
    _wordResult = TheDailyPuzzle()->CheckWord(_selectedLogicIndexes, word);
    DailyPuzzleWordUpdatedEvent::Raise(_wordResult);
}

void DailyPuzzleWheelVM::OnPointerUp(PointerEvent& event) {
    if (!IsWordBeingTraced() || event.pointer != _pointer) return;
    OnDrag(event);
    Submit();
}

void DailyPuzzleWheelVM::Type(const Keystroke& key) {
    if (!_isHeld) _keys.Press(key);
}

void DailyPuzzleWheelVM::TypeNow(const Keystroke& key) {
    if (key.key == Key::Enter) {
        // what was said of the last one stays
        if (!_typing.WasCutShort(_selectedLogicIndexes)) return IsWordBeingFormed() ? Submit() : void();
        TakeBackTyped();
        return Refuse();
    }
    std::vector<Text> letters;
    for (auto* tile : _tileVMs) letters.push_back(tile->Model()->UpperCaseLetter);
    const auto word = _typing.Press(
        key, _selectedLogicIndexes, letters, TheDailyPuzzle()->CurrentLanguage, [](int, int) { return true; },
        [](auto&) { return 0; });
    if (!word) return Refuse();
    if (*word == _selectedLogicIndexes) return;
    const auto before = std::exchange(_selectedLogicIndexes, *word);
    for (int index : before) {
        if (!std::ranges::count(*word, index)) _tileVMs[size_t(index)]->Model()->Unselect(0);
    }
    for (int index : *word) _tileVMs[size_t(index)]->Model()->Select();
    _isTyped = !word->empty();
    if (word->size() > before.size()) PlayNote(word->size());
    if (!word->empty()) return UpdateFormedWord();
    _wordResult = {};
    DailyPuzzleWordUpdatedEvent::Raise();
}

void DailyPuzzleWheelVM::Refuse() {
    PlaySound(LexaroAudioType::InvalidWord);
    Start(Shake(_layout));
}

bool DailyPuzzleWheelVM::TakeBackTyped() {
    if (!_isTyped) return false;
    _wordResult = {};
    Release();
    DailyPuzzleWordUpdatedEvent::Raise();
    return true;
}

void DailyPuzzleWheelVM::Submit() {
    if (_selectedLogicIndexes.size() > 1) {
        DailyPuzzleWordSubmittedEvent::Raise(_wordResult, _selectedLogicIndexes);
    } else {
        DailyPuzzleWordUpdatedEvent::Raise();
    }
    Release();
}

void DailyPuzzleWheelVM::Release() {
    const bool isRepeated = _wordResult.Result == SubmissionResult::DuplicatedWord;
    const auto chosen = std::exchange(_selectedLogicIndexes, {});
    _isTyped = false;
    std::vector<Vec2> points;
    for (int index : chosen) {
        auto* tile = _tileVMs[size_t(index)];
        tile->Model()->Unselect(_wordResult.IsRequired() ? _tileDeselectDelay * float(points.size()) : 0);
        if (isRepeated) tile->Highlight();
        points.push_back(tile->Position());
    }
    _lineManager->Show(points);
    _lineManager->FadeOut(Themed(_wordResult.IsRequired() ? "leaf"
            : _wordResult.IsCorrect()                     ? "sky"
            : isRepeated                                  ? "stone"
                                                          : "coral"));
    _wordResult = {};
}

void DailyPuzzleWheelVM::OnTick() {
    const bool isTraced = IsWordBeingTraced();
    const Vec2 pointer = isTraced ? _touch : ToWheel(Input::MousePosition());
    auto* felt =
        isTraced || (_isHovered && !IsBusy()) ? GetNearestCollidingTile(pointer, _hitClickRadius) : nullptr;
    for (auto* tile : _tileVMs) tile->Feel(tile == felt ? std::optional(pointer) : std::nullopt);
    if (!IsWordBeingFormed()) return;

    std::vector<Vec2> points;
    for (int index : _selectedLogicIndexes) points.push_back(_tileVMs[size_t(index)]->Position());
    if (isTraced && points.size() < _tileVMs.size()) points.push_back(_touch);
    _lineManager->Show(points);
}

void DailyPuzzleWheelVM::MoveTilesToRow(const std::vector<Node*>& cells, Function<void()> onLastTileReached) {
    static constexpr float Stay = 0.35f;
    const size_t count = std::min(cells.size(), _selectedLogicIndexes.size());
    for (size_t i = 0; i < count; ++i) {
        auto& tile = *_tileVMs[size_t(_selectedLogicIndexes[i])];
        _flyingTiles->Launch({.Letter = tile.Model()->UpperCaseLetter,
                                 .Score = tile.Model()->Score,
                                 .Start = tile.Place()->WorldPosition(),
                                 .Target = cells[i],
                                 .FinalScale = 1.08f * cells[i]->Rect()->Size().x / tile.Rect()->Size().x,
                                 .InitialDelay = _tileDeselectDelay * float(i),
                                 .OnPositionedDelay = Stay + _tileDeselectDelay * float(count - i)},
            i + 1 == count ? std::move(onLastTileReached) : nullptr);
    }
}

// ---- The word ----

void DailyPuzzleFormingWordVM::Describe(PartFields& f) {
    PART_FIELDS(f, DailyPuzzleFormingWordVM, _plate, _bonusMeter, _flyingWords);
}

void DailyPuzzleFormingWordVM::Fields(ObservableBinder& binder) {
    FIELDS(binder, _word, _remark, _wordScore, _wordStatus);
}

void DailyPuzzleFormingWordVM::OnEnabled() {
    _connections += DomainEvents::RegisterDomainEventHandler<DailyPuzzleWordUpdatedEvent>(
        [this](auto& e) { OnWordUpdated(e.WordResult); });
    _connections += DomainEvents::RegisterDomainEventHandler<DailyPuzzleWordSubmittedEvent>(
        [this](auto& e) { OnWordSubmitted(e.WordResult, int(e.SelectedIndexes.size())); });
    OnWordUpdated({});
    auto puzzle = TheDailyPuzzle();
    const bool hasBegun = puzzle->DayData() && puzzle->Progress().TotalScore > 0;
    if (!hasBegun) _remark.Set(LocalizableString{"PUZZLE_START"}.Localize());
}

void DailyPuzzleFormingWordVM::OnWordUpdated(const WordResult& result) {
    StopAll();
    _remark.Set("");
    Fade(*_plate, !result.Word.Empty());
    if (result.Word.Empty()) return;
    _word.Set(AsShown(TheDailyPuzzle()->CurrentLanguage, result.Word));
    _wordScore.Set(result.IsCorrect() ? result.Score : 0);
    // it may yet become one
    _wordStatus.Set(
        result.Result == SubmissionResult::InvalidWord ? SubmissionResult::InvalidSize : result.Result);
    Start(Bump(_plate, result.IsCorrect() ? 0.12f : 0.04f));
}

void DailyPuzzleFormingWordVM::OnWordSubmitted(const WordResult& result, int tiles) {
    using enum SubmissionResult;
    auto puzzle = TheDailyPuzzle();
    if (!puzzle->DayData()) return;
    auto say = [](const char* key) { return LocalizableString{key}.Localize(); };
    if (result.Result == InvalidSize) {
        auto& sizes = puzzle->Progress().AcceptedSizes;
        auto longer = sizes.upper_bound(tiles);
        _remark.Set(longer == sizes.end() ? say("PUZZLE_NO_WORD")
                                          : Replace(say("PUZZLE_TOO_SHORT"), "{0}", Concat(*longer)));
    } else if (!result.IsRequired()) {
        // which no row shows
        const char* already =
            puzzle->Progress().IsRequiredWord(result.Word) ? "PUZZLE_FOUND_ALREADY" : "PUZZLE_BONUS_ALREADY";
        const char* refusal = result.Result == DuplicatedWord ? already : "PUZZLE_NO_WORD";
        _remark.Set(say(result.Result == BonusWord ? "PUZZLE_BONUS_WORD" : refusal));
    }
    _wordStatus.Set(result.Result);
    StopAll();
    Start(ShowOutcome(result));
}

Routine DailyPuzzleFormingWordVM::ShowOutcome(WordResult result) {
    if (result.IsRequired()) {
        PlaySound(LexaroAudioType::ValidWord);
    } else if (result.IsCorrect()) {
        PlaySound(LexaroAudioType::ScatterPickup);
        Fade(*_plate, 0);
        _flyingWords->Launch({.Letter = _word.Value(),
            .Start = _plate->Place().WorldPosition(),
            .Target = _bonusMeter,
            .FinalScale = 0.25f});
        co_return;  // what the word was good for is read until the next
    } else {
        PlaySound(result.Result == SubmissionResult::DuplicatedWord ? LexaroAudioType::RecallTiles
                                                                    : LexaroAudioType::InvalidWord);
        co_await Shake(_plate);
        co_await Seconds(0.6);
    }
    _remark.Set("");
    co_await Animate(0.15f, Linear, [this](float t) { Fade(*_plate, 1 - t); });
}

}
