/*
 * Turns touches and keystrokes on the wheel into words, and shows how each word was judged. Both
 * kinds of input change the same list of selected tile indexes. Each change that leaves letters
 * has the word checked by TheDailyPuzzle() and raises an updated event, and a finished word of two
 * or more letters raises a submitted event before the tiles are released. The view of the formed
 * word only listens to these two events. Tiles and line follow the state frame by frame: the tiles
 * read it from their models, and the wheel redraws the line from the tiles' current positions.
 */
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
    SCREEN_FIELDS(binder, _letter, _score);
    ViewModel::Fields(binder);
}

void DailyPuzzleTileVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _letter.Set(Model()->UpperCaseLetter);
    _score.Set(Model()->Score);
    // The countdown in OnTick runs only while the tile isn't selected, so a delay of 0.4 keeps it
    // lit for 0.4 seconds after the deselection. The added speed makes a newly selected tile jump
    // a little.
    _litSeconds = Model()->DeselectDelay;
    if (Model()->IsSelected()) _size.speed += 4;
}

void DailyPuzzleTileVM::SetPose(Vec2 position, float rotation) {
    Place()->position = Vec3(position);
    Place()->rotation = Vec3(0, 0, rotation);
}

// The tile takes its place at once, but its body has scale 0. OnTick returns early until the delay
// is over, and then the size spring lets the body grow.
void DailyPuzzleTileVM::Appear(Vec2 position, float rotation, float delay) {
    _homePosition = position;
    _rotation = rotation;
    SetPose(_homePosition, _rotation);
    _appearDelay = delay;
    SetScale(*_body, 0);
}

// All paths are curved to the same side, so that the tiles don't meet in the middle.
void DailyPuzzleTileVM::Shuffle(Vec2 position, float rotation, float seconds) {
    // The new home is stored before the animation begins. If the tile is disabled halfway,
    // OnDisabled puts it at its destination and not somewhere on the curve.
    const Vec2 oldPosition = std::exchange(_homePosition, position);
    const Vec2 path = position - oldPosition;
    // This is the path turned by a quarter, at 22% of its length. The factor 4t(1 - t) is 0 at
    // both ends and 1 in the middle, so a path of 100 units bulges by 22 units at half time.
    const Vec2 curve = Vec2{-path.y, path.x} * 0.22f;
    const float oldRotation = std::exchange(_rotation, rotation);
    Start(Animate(seconds, CubicEaseInOut, [=, this](float t) {
        SetPose(oldPosition + path * t + curve * (4 * t * (1 - t)), Lerp(oldRotation, rotation, t));
    }));
}

void DailyPuzzleTileVM::OnTick() {
    // There is nothing to show until a model has been bound.
    if (!Model()) return;
    _appearDelay -= Time::Delta();
    if (_appearDelay > 0) return;
    bool isLit = Model()->IsSelected();
    if (!isLit) {
        _litSeconds -= Time::Delta();
        isLit = _litSeconds > 0;
    }
    // The lean is 12% of the way to the pointer, so 50 units of distance give 6. It moves only the
    // body. Position() is read from the tile's own place, so leaning doesn't affect hit tests or
    // the line.
    const Vec2 lean = _pointerPosition ? (*_pointerPosition - Position()) * 0.12f : Vec2();
    float size = 1;
    if (isLit) {
        size = 1.12f;
    } else if (_pointerPosition) {
        size = 1.07f;
    }
    SetScale(*_body, _size.StepTowards(size));
    // For a unit mass, a damping of 80 is twice the root of 1600, the critical value at which a
    // spring settles without swinging past its target.
    SetOpacity(*_light, _glow.StepTowards(isLit, /*stiffness=*/1600, /*damping=*/80));
    _body->Rect()->anchoredPosition = Vec2{_leanX.StepTowards(lean.x), _leanY.StepTowards(lean.y)};
}

// ---- The line ----

void DailyPuzzleLineManager::Show(std::span<const Vec2> points) {
    // A fade of the previous line may still be running. It would go on lowering the opacity of the
    // new line, so it is stopped before the opacity is restored.
    StopAll();
    SetOpacity(*node, 1);
    while (node->ChildCount() + 1 < points.size()) _lineTemplate->Instantiate(node);
    for (size_t i = 0; i < node->ChildCount(); ++i) {
        Node& line = node->Child(i);
        // A line through n points needs n - 1 segments. Surplus children are kept for later and
        // only switched off: with 3 points and 5 children, the first two are active. With no
        // points, all are hidden.
        line.SetActive(i + 1 < points.size());
        if (!line.ActiveSelf()) continue;
        const Vec2 segment = points[i + 1] - points[i];
        const float thickness = line.Rect()->Size().y;
        // The round ends of the line reach beyond the points.
        line.Rect()->SetSize({segment.Length() + thickness, thickness});
        // Each segment is placed by its middle and turned into the direction of the next point. A
        // segment straight along the y axis gets 90 degrees.
        line.Place().position = Vec3(points[i] + segment / 2);
        line.Place().rotation = Vec3(0, 0, std::atan2(segment.y, segment.x) * 180 / Pi);
        // The children are reused, so the colour left by the last FadeOut has to be replaced.
        line.Get<Image>()->color = ThemeColor("sun");
    }
}

// Recolours the segments as they are and fades their common node. The next Show undoes both, so a
// new word can begin during the fade.
void DailyPuzzleLineManager::FadeOut(Color color) {
    for (Image* line : node->GetInChildren<Image>()) line->color = color;
    Start(Animate(0.3f, QuadEaseIn, [this](float t) { SetOpacity(*node, 1 - t); }));
}

// ---- The wheel ----

void DailyPuzzleWheelVM::Describe(PartFields& f) {
    PART_FIELDS(f, DailyPuzzleWheelVM, _radius, _hitClickRadius, _hitDragRadius, _tileRotationDegrees,
        _tileDeselectDelay, _tileAppearDelay, _tileTemplate, _layout, _lineManager, _flyingTiles);
}

// Returns each number from 0 to count - 1 exactly once, in random order. Going down from the last
// place, each entry is swapped with a random one at or before it. Callers read the result as the
// position for each tile index.
static std::vector<int> GetShuffledIndexes(size_t count) {
    std::vector<int> indexes(count);
    std::iota(indexes.begin(), indexes.end(), 0);
    for (int i = int(count) - 1; i > 0; --i) {
        std::swap(indexes[size_t(i)], indexes[size_t(Random::Range(0, i + 1))]);
    }
    return indexes;
}

Vec2 DailyPuzzleWheelVM::GetTilePosition(int positionIndex) const {
    // Position 0 is at the top, and the angle grows from there to the right: with 4 tiles,
    // position 1 is at (radius, 0). The angle depends on the size of _tileVMs, so that must be set
    // before.
    const float angle = 2 * Pi * float(positionIndex) / float(_tileVMs.size());
    return Vec2{std::sin(angle), std::cos(angle)} * _radius;
}

// Neighbouring tiles are tilted to different sides. Those at the top and at the bottom aren't tilted.
float DailyPuzzleWheelVM::GetTileRotation(int positionIndex) const {
    const int count = int(_tileVMs.size());
    if (positionIndex == 0 || 2 * positionIndex == count) return 0;
    // The two halves of the wheel mirror each other.
    const bool isOnRight = 2 * positionIndex < count;
    // With 7 tiles and a tilt of 7, positions 1, 2, 3 get the orders 2, 3, 4 and so -7, 7, -7.
    // Positions 6, 5, 4 opposite them get 1, 2, 3 and so 7, -7, 7.
    const int order = isOnRight ? positionIndex + 1 : count - positionIndex;
    return order % 2 ? _tileRotationDegrees : -_tileRotationDegrees;
}

void DailyPuzzleWheelVM::Fill(const std::vector<Ref<DailyPuzzleTileModel>>& tiles) {
    const auto positionIndexes = GetShuffledIndexes(tiles.size());
    // Resized before the loop, because GetTilePosition and GetTileRotation divide the wheel by
    // this size. The tiles' indexes must run from 0 to size - 1 without duplicates, since they
    // address both vectors.
    _tileVMs.resize(tiles.size());
    for (auto& tile : tiles) {
        const int positionIndex = positionIndexes[size_t(tile->Index)];
        tile->PositionIndex = positionIndex;
        auto* view = _tileTemplate->Instantiate(_layout.Get()).Get<DailyPuzzleTileVM>();
        _tileVMs[size_t(tile->Index)] = view;
        view->node->name = Concat("Tile", tile->Index);
        view->Bind(tile);
        // Counts the shorter way round, so the tiles appear from the top down both sides at once.
        // With 7 tiles, positions 1 and 6 are both one step away and wait for two delays.
        const int stepsFromTop = std::min(positionIndex, int(tiles.size()) - positionIndex);
        view->Appear(GetTilePosition(positionIndex), GetTileRotation(positionIndex),
            _tileAppearDelay * float(1 + stepsFromTop));
    }
}

void DailyPuzzleWheelVM::StartShuffle() {
    static constexpr float Seconds = 0.4f;
    // With a single tile there is only one order, and the search for a new one below would not
    // end. A typed word doesn't prevent a shuffle: its tiles stay selected, and the line follows
    // them.
    if (IsBusy() || _tileVMs.size() < 2) return;
    auto positionIndexOf = [](auto* tile) { return tile->Model()->PositionIndex; };
    std::vector<int> positionIndexes;
    // Repeated until the order is a new one.
    do {
        positionIndexes = GetShuffledIndexes(_tileVMs.size());
    } while (std::ranges::equal(positionIndexes, _tileVMs, {}, {}, positionIndexOf));
    for (auto* tile : _tileVMs) {
        const int positionIndex = positionIndexes[size_t(tile->Model()->Index)];
        tile->Model()->PositionIndex = positionIndex;
        tile->Shuffle(GetTilePosition(positionIndex), GetTileRotation(positionIndex), Seconds);
    }
    PlaySound(LexaroAudioType::ShuffleTiles);
    // Until the time is over, IsBusy() turns down new drawings and shuffles, and the condition
    // given to _waitingKeys isn't met.
    _isShuffling = true;
    After(Seconds, [this] { _isShuffling = false; });
}

void DailyPuzzleWheelVM::SetLocked(bool isLocked) {
    _isLocked = isLocked;
    // Keys that still wait are dropped on locking and on unlocking, so none of them takes effect
    // later. A word in progress is given up without being submitted, and the event without a
    // result hides its plate.
    _waitingKeys.Clear();
    if (!isLocked || !IsWordBeingFormed()) return;
    Release();
    DailyPuzzleWordUpdatedEvent::Raise();
}

void DailyPuzzleWheelVM::OnEnabled() {
    _typingConnection = SubscribeToKeystrokes(*node, [this](auto& key) { OnKeyTyped(key); });
}

void DailyPuzzleWheelVM::OnDisabled() {
    _typingConnection = {};
    _waitingKeys.Clear();
    _isTyped = false;
    // The selection is dropped without a judgement or an event. The list is emptied first, and a
    // tile without a model is passed over.
    for (int index : std::exchange(_selectedIndexes, {})) {
        if (auto& tile = _tileVMs[size_t(index)]->Model()) tile->Unselect(0);
    }
    if (_lineManager) _lineManager->Show({});
    _isHovered = false;
    // Reset here so that the wheel can't stay busy if the timer of the shuffle doesn't get to its
    // end. The lock is left as it was.
    _isShuffling = false;
}

// ---- Drawing a word ----

Vec2 DailyPuzzleWheelVM::ToWheelPosition(Vec2 screenPosition) const {
    return Camera::Of(*node).ScreenToLocal(screenPosition, _layout->Place());
}

DailyPuzzleTileVM* DailyPuzzleWheelVM::GetNearestCollidingTile(Vec2 touch, float tileRadius) const {
    auto distance = [&](auto* tile) { return (tile->Position() - touch).Length(); };
    auto nearest = std::ranges::min_element(_tileVMs, {}, distance);
    // An empty wheel gives end(), which must not be dereferenced, so it is tested before the
    // distance. A touch exactly on the radius counts as a hit.
    return nearest != _tileVMs.end() && distance(*nearest) <= tileRadius ? *nearest : nullptr;
}

void DailyPuzzleWheelVM::OnPointerDown(PointerEvent& event) {
    // Busy includes a word that is being drawn, so a second finger can't disturb the first.
    if (IsBusy()) return;
    if (IsWordBeingFormed()) {
        // The word was typed. Drawing begins a new one.
        Release();
        DailyPuzzleWordUpdatedEvent::Raise();
    }
    _typing = {};
    _drawingPointer = event.pointer;
    _touchPosition = ToWheelPosition(event.position);
    // If no tile is hit, the selection stays empty and OnDrag ignores the pointer. A drawing
    // therefore has to begin on a tile.
    if (auto* tile = GetNearestCollidingTile(_touchPosition, _hitClickRadius)) ExtendOrShortenWord(*tile);
}

// Looks for tiles along the whole path since the last event, so that a quick movement doesn't skip any.
void DailyPuzzleWheelVM::OnDrag(PointerEvent& event) {
    static constexpr float Step = 12;
    if (!IsWordBeingTraced() || event.pointer != _drawingPointer) return;
    const Vec2 previousTouch = std::exchange(_touchPosition, ToWheelPosition(event.position));
    // There is at least one step, so the division below is valid, and the last point is the touch
    // itself. A movement of 30 units gives 3 steps of 10, and the gaps stay below 12.
    const int steps = 1 + int((_touchPosition - previousTouch).Length() / Step);
    for (int i = 1; i <= steps; ++i) {
        const Vec2 point = Lerp(previousTouch, _touchPosition, float(i) / float(steps));
        if (auto* tile = GetNearestCollidingTile(point, _hitDragRadius)) ExtendOrShortenWord(*tile);
    }
}

// The note rises with each selected letter, and falls with each letter that is taken back.
static void PlayNote(size_t letters) {
    static constexpr size_t Notes = 7;
    // Words longer than 7 letters repeat the highest note.
    PlayNamedSound(Concat("wheel_", std::min(letters, Notes)));
}

// Selects the tile under the pointer. If the pointer goes back to the previous tile, takes back a letter.
void DailyPuzzleWheelVM::ExtendOrShortenWord(DailyPuzzleTileVM& tile) {
    auto& selected = _selectedIndexes;
    const int index = tile.Model()->Index;
    // With tiles 2, 5, 1 selected, reaching 5 takes back 1. Reaching 2 or staying on 1 changes
    // nothing, which matters because OnDrag reports the same tile for many points in a row. The
    // first letter can't be taken back this way.
    const bool isPrevious = selected.size() > 1 && selected[selected.size() - 2] == index;
    if (!tile.Model()->IsSelected()) {
        selected.push_back(index);
        tile.Model()->Select();
    } else if (isPrevious) {
        _tileVMs[size_t(selected.back())]->Model()->Unselect(0);
        selected.pop_back();
    } else {
        return;
    }
    PlayNote(selected.size());
    UpdateFormedWord();
}

void DailyPuzzleWheelVM::UpdateFormedWord() {
    std::string word;
    for (int index : _selectedIndexes) word += _tileVMs[size_t(index)]->Model()->Letter.View();
    // The result is kept, because SubmitWord passes it on and Release chooses the colour by it
    // without another check.
    _wordResult = TheDailyPuzzle()->CheckWord(_selectedIndexes, word);
    DailyPuzzleWordUpdatedEvent::Raise(_wordResult);
}

void DailyPuzzleWheelVM::OnPointerUp(PointerEvent& event) {
    if (!IsWordBeingTraced() || event.pointer != _drawingPointer) return;
    // Covers the stretch since the last drag event, so a tile reached just before lifting the
    // finger still counts. At least one letter remains selected after this.
    OnDrag(event);
    SubmitWord();
}

// ---- Typing a word ----

void DailyPuzzleWheelVM::OnKeyTyped(const Keystroke& key) {
    if (!_isLocked) _waitingKeys.Add(key);
}

void DailyPuzzleWheelVM::ProcessKey(const Keystroke& key) {
    if (key.key == Key::Enter) {
        if (!_typing.RejectIncompleteWord(_selectedIndexes)) {
            // Without a word, nothing happens, and the remark about the last word stays.
            if (IsWordBeingFormed()) SubmitWord();
            return;
        }
        // The player has typed more letters than the tiles could spell.
        RemoveTypedWord();
        return ShowInvalidInput();
    }
    std::vector<Text> letters;
    for (auto* tile : _tileVMs) letters.push_back(tile->Model()->UpperCaseLetter);
    // On the wheel any tile may follow any other, and none is preferred, so both callbacks return
    // constants.
    const auto word = _typing.ApplyKey(
        key, _selectedIndexes, letters, TheDailyPuzzle()->CurrentLanguage,
        /*areNeighbours=*/[](int, int) { return true; }, /*worth=*/[](auto&) { return 0; });
    // No value means that the key was refused, while an unchanged selection needs no reaction at
    // all.
    if (!word) return ShowInvalidInput();
    if (*word == _selectedIndexes) return;
    const auto previousIndexes = std::exchange(_selectedIndexes, *word);
    // Only tiles that are missing from the new word are deselected. Going from 2, 5 to 2, 4 turns
    // off 5, keeps 2 and selects 4.
    for (int index : previousIndexes) {
        if (!std::ranges::count(*word, index)) _tileVMs[size_t(index)]->Model()->Unselect(0);
    }
    for (int index : *word) _tileVMs[size_t(index)]->Model()->Select();
    _isTyped = !word->empty();
    if (word->size() > previousIndexes.size()) PlayNote(word->size());
    if (!word->empty()) return UpdateFormedWord();
    // The last letter was erased, so there is no word to check. The old result must go too, or it
    // would colour a later line.
    _wordResult = {};
    DailyPuzzleWordUpdatedEvent::Raise();
}

void DailyPuzzleWheelVM::ShowInvalidInput() {
    PlaySound(LexaroAudioType::InvalidWord);
    Start(Shake(_layout));
}

bool DailyPuzzleWheelVM::RemoveTypedWord() {
    if (!_isTyped) return false;
    // Cleared before Release, which would otherwise choose the colour and the delays by the result
    // of the abandoned word. A drawn word isn't touched by this method.
    _wordResult = {};
    Release();
    DailyPuzzleWordUpdatedEvent::Raise();
    return true;
}

// ---- The end of a word ----

// A single letter isn't judged. It only disappears.
void DailyPuzzleWheelVM::SubmitWord() {
    if (_selectedIndexes.size() > 1) {
        // Handlers need the selection, for example in MoveTilesToRow, so the event comes before
        // Release empties it. Release raises no event itself, and so the outcome that the handlers
        // have begun to show isn't cut short.
        DailyPuzzleWordSubmittedEvent::Raise(_wordResult, _selectedIndexes);
    } else {
        DailyPuzzleWordUpdatedEvent::Raise();
    }
    Release();
}

// Deselects the tiles. The line through them fades in a colour that tells how the word was judged.
void DailyPuzzleWheelVM::Release() {
    const bool isRepeated = _wordResult.Result == SubmissionResult::DuplicatedWord;
    const auto selected = std::exchange(_selectedIndexes, {});
    _isTyped = false;
    std::vector<Vec2> points;
    for (int index : selected) {
        auto* tile = _tileVMs[size_t(index)];
        // After a required word the tiles go dark one by one: with a delay of 0.2, the third tile
        // waits 0.4 seconds. MoveTilesToRow starts the copies with the same delays, so each tile
        // stays lit until its copy leaves.
        tile->Model()->Unselect(_wordResult.IsRequired() ? _tileDeselectDelay * float(points.size()) : 0);
        if (isRepeated) tile->Highlight();
        points.push_back(tile->Position());
    }
    // Drawn again without the loose end that OnTick leads to the pointer. A single point has no
    // segment, so then nothing is left to fade.
    _lineManager->Show(points);
    const char* color = isRepeated ? "stone" : "coral";
    if (_wordResult.IsRequired()) {
        color = "leaf";
    } else if (_wordResult.IsCorrect()) {
        color = "sky";
    }
    _lineManager->FadeOut(ThemeColor(color));
    _wordResult = {};
}

void DailyPuzzleWheelVM::OnTick() {
    const bool isTraced = IsWordBeingTraced();
    const Vec2 pointer = isTraced ? _touchPosition : ToWheelPosition(Input::MousePosition());
    // While no word is drawn, tiles react only to a hovering mouse, since OnPointerEnter ignores
    // other pointers.
    const bool isTouching = isTraced || (_isHovered && !IsBusy());
    auto* touchedTile = isTouching ? GetNearestCollidingTile(pointer, _hitClickRadius) : nullptr;
    for (auto* tile : _tileVMs) tile->SetPointer(tile == touchedTile ? std::optional(pointer) : std::nullopt);
    if (!IsWordBeingFormed()) return;

    std::vector<Vec2> points;
    for (int index : _selectedIndexes) points.push_back(_tileVMs[size_t(index)]->Position());
    // The loose end to the pointer is left out for typed words, and when all tiles are selected
    // and none is left to draw to.
    if (isTraced && points.size() < _tileVMs.size()) points.push_back(_touchPosition);
    _lineManager->Show(points);
}

void DailyPuzzleWheelVM::MoveTilesToRow(const std::vector<Node*>& cells, Function<void()> onLastTileReached) {
    static constexpr float StaySeconds = 0.55f;
    // The delay before the flight grows with i while the stay shrinks by the same amount. For 5
    // tiles and a delay of 0.2, both add up to 1.55 seconds for each copy, so flights of equal
    // length end together. If the count is 0, the callback isn't called.
    const size_t count = std::min(cells.size(), _selectedIndexes.size());
    for (size_t i = 0; i < count; ++i) {
        auto& tile = *_tileVMs[size_t(_selectedIndexes[i])];
        // The final scale fits the copy to its cell, slightly enlarged: a tile 100 wide and a cell
        // 50 wide give 0.54.
        _flyingTiles->Launch({.Letter = tile.Model()->UpperCaseLetter,
                                 .Score = tile.Model()->Score,
                                 .Start = tile.Place()->WorldPosition(),
                                 .Target = cells[i],
                                 .FinalScale = 1.08f * cells[i]->Rect()->Size().x / tile.Rect()->Size().x,
                                 .InitialDelay = _tileDeselectDelay * float(i),
                                 .OnPositionedDelay = StaySeconds + _tileDeselectDelay * float(count - i)},
            i + 1 == count ? std::move(onLastTileReached) : nullptr);
    }
}

// ---- The formed word ----

void DailyPuzzleFormingWordVM::Describe(PartFields& f) {
    PART_FIELDS(f, DailyPuzzleFormingWordVM, _plate, _bonusMeter, _flyingWords);
}

void DailyPuzzleFormingWordVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _word, _remark, _wordScore, _wordStatus, _wordType);
}

void DailyPuzzleFormingWordVM::OnEnabled() {
    _connections += DomainEvents::RegisterDomainEventHandler<DailyPuzzleWordUpdatedEvent>(
        [this](auto& e) { OnWordUpdated(e.WordResult); });
    _connections += DomainEvents::RegisterDomainEventHandler<DailyPuzzleWordSubmittedEvent>(
        [this](auto& e) { OnWordSubmitted(e.WordResult, int(e.SelectedIndexes.size())); });
    // Has to come before the opening remark is set, because it empties the remark and hides the
    // plate.
    OnWordUpdated({});
    auto puzzle = TheDailyPuzzle();
    const bool hasBegun = puzzle->DayData() && puzzle->Progress().TotalScore > 0;
    if (!hasBegun) _remark.Set(LocalizableString{"PUZZLE_START"}.Localize());
}

void DailyPuzzleFormingWordVM::OnWordUpdated(const WordResult& result) {
    // Stops the outcome of the last word, which would otherwise clear the remark and fade the
    // plate under the new word.
    StopAll();
    _remark.Set("");
    SetOpacity(*_plate, !result.Word.Empty());
    if (result.Word.Empty()) return;
    _word.Set(ToDisplayedLetters(TheDailyPuzzle()->CurrentLanguage, result.Word));
    _wordScore.Set(result.IsCorrect() ? result.Score : 0);
    // A word that isn't finished may still become valid, so it isn't shown as an invalid one yet.
    _wordStatus.Set(
        result.Result == SubmissionResult::InvalidWord ? SubmissionResult::InvalidSize : result.Result);
    const bool isPremium = result.Result == SubmissionResult::RequiredPremiumWord;
    _wordType.Set(
        isPremium ? TheDailyPuzzle()->Progress().CurrentPremiumTileData.Type : PremiumTileType::NONE);
    Start(Bump(_plate, result.IsCorrect() ? 0.12f : 0.04f));
}

void DailyPuzzleFormingWordVM::OnWordSubmitted(const WordResult& result, int tileCount) {
    using enum SubmissionResult;
    auto puzzle = TheDailyPuzzle();
    // The remarks below read the day's progress, which needs loaded data.
    if (!puzzle->DayData()) return;
    auto localize = [](const char* key) { return LocalizableString{key}.Localize(); };
    if (result.Result == InvalidSize) {
        auto& sizes = puzzle->Progress().AcceptedSizes;
        // Finds the next accepted size above the number of tiles. With sizes 4 and 6, a word of 3
        // is told 4 and a word of 5 is told 6. Above 6 there is none, and the remark says that it
        // is no word.
        auto nextSize = sizes.upper_bound(tileCount);
        _remark.Set(nextSize == sizes.end()
                ? localize("PUZZLE_NO_WORD")
                : Replace(localize("PUZZLE_TOO_SHORT"), "{0}", Concat(*nextSize)));
    } else if (!result.IsRequired()) {
        // The rows only show required words, so the remark tells if the word was a bonus word.
        const char* repeatedKey =
            puzzle->Progress().IsRequiredWord(result.Word) ? "PUZZLE_FOUND_ALREADY" : "PUZZLE_BONUS_ALREADY";
        const char* refusalKey = result.Result == DuplicatedWord ? repeatedKey : "PUZZLE_NO_WORD";
        _remark.Set(localize(result.Result == BonusWord ? "PUZZLE_BONUS_WORD" : refusalKey));
    }
    // Now the true status is shown. OnWordUpdated had still displayed an invalid word as one of
    // the wrong size.
    _wordStatus.Set(result.Result);
    StopAll();
    Start(ShowOutcome(result));
}

// Takes the result by value, because the routine goes on over several frames, after the event that
// carried it is gone.
Routine DailyPuzzleFormingWordVM::ShowOutcome(WordResult result) {
    if (result.IsRequired()) {
        PlaySound(LexaroAudioType::ValidWord);
    } else if (result.IsCorrect()) {
        PlaySound(LexaroAudioType::ScatterPickup);
        // The plate disappears at once, and a copy of the word flies from its place to the bonus
        // meter.
        SetOpacity(*_plate, 0);
        _flyingWords->Launch({.Letter = _word.Value(),
            .Start = _plate->Place().WorldPosition(),
            .Target = _bonusMeter,
            .FinalScale = 0.25f});
        co_return;  // the remark stays until the player forms another word
    } else {
        PlaySound(result.Result == SubmissionResult::DuplicatedWord ? LexaroAudioType::RecallTiles
                                                                    : LexaroAudioType::InvalidWord);
        co_await Shake(_plate);
        // Leaves time to read the remark before it is cleared. A required word skips this wait,
        // and its plate fades immediately.
        co_await Seconds(0.6);
    }
    _remark.Set("");
    co_await Animate(0.15f, Linear, [this](float t) { SetOpacity(*_plate, 1 - t); });
}

}
