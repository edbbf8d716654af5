// The wheel with the day's letters. The player draws from tile to tile to form a word, and back to the
// previous tile to take back a letter. Words can also be typed.
#pragma once
#include "engine/image.h"
#include "engine/pointer.h"
#include "framework/mvvm/view_model.h"
#include "modes/daily_puzzle/models.h"
#include "modes/shared/motion.h"
#include "modes/shared/typing.h"

namespace Lexaro {

// A letter on the wheel. It swells under the pointer, leans towards it, and lights up while it is selected.
class DailyPuzzleTileVM final : public ViewModel<DailyPuzzleTileModel> {
public:
    static void Describe(PartFields& f);

    Vec2 Position() const { return Place()->position->Flat(); }
    void Appear(Vec2 position, float rotation, float delay);
    void Shuffle(Vec2 position, float rotation, float seconds);
    void SetPointer(std::optional<Vec2> pointer) {
        _pointerPosition = pointer;
    }  // empty: it isn't over this tile
    void Highlight() { _size.speed += 7; }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnTick() override;
    void OnDisabled() override { SetPose(_homePosition, _rotation); }
    void SetPose(Vec2 position, float rotation);

    Weak<Node> _body, _light;
    Observable<Text> _letter;
    Observable<int> _score;
    Vec2 _homePosition;
    float _rotation = 0;
    float _appearDelay = 0;  // seconds
    float _litSeconds = 0;  // seconds for which the tile stays lit after it was deselected
    std::optional<Vec2> _pointerPosition;
    Spring _size, _glow, _leanX, _leanY;
};

// Draws the line through the selected tiles.
class DailyPuzzleLineManager final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, DailyPuzzleLineManager, _lineTemplate); }

    void Show(std::span<const Vec2> points);
    void FadeOut(Color color);

private:
    Ref<Template> _lineTemplate;
};

class DailyPuzzleWheelVM final : public ObservableBehaviour,
                                 public IPointerDown,
                                 public IPointerUp,
                                 public IDrag,
                                 public IPointerEnter,
                                 public IPointerExit {
public:
    static void Describe(PartFields& f);

    void Fill(const std::vector<Ref<DailyPuzzleTileModel>>& tiles);  // called once
    bool IsWordBeingFormed() const { return !_selectedIndexes.empty(); }
    bool IsBusy() const { return _isShuffling || _isLocked || IsWordBeingTraced(); }
    void StartShuffle();
    void SetLocked(bool isLocked);  // while locked, the wheel ignores touches and keys
    bool RemoveTypedWord();  // returns false if there is no typed word

    // Lets copies of the selected tiles fly to the cells, one after the other. All copies fade together.
    // For handlers of DailyPuzzleWordSubmittedEvent: after the event, no tile is selected any more.
    void MoveTilesToRow(const std::vector<Node*>& cells, Function<void()> onLastTileReached);

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _shuffle); }
    void OnEnabled() override;
    void OnTick() override;
    void OnDisabled() override;
    void OnPointerEnter(PointerEvent& event) override { _isHovered = event.pointer == Input::Mouse; }
    void OnPointerExit(PointerEvent&) override { _isHovered = false; }
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

    Vec2 GetTilePosition(int positionIndex) const;
    float GetTileRotation(int positionIndex) const;
    Vec2 ToWheelPosition(Vec2 screenPosition) const;
    DailyPuzzleTileVM* GetNearestCollidingTile(Vec2 touch, float tileRadius) const;
    void ExtendOrShortenWord(DailyPuzzleTileVM& tile);
    bool IsWordBeingTraced() const { return IsWordBeingFormed() && !_isTyped; }
    void OnKeyTyped(const Keystroke& key);
    void ProcessKey(const Keystroke& key);
    void ShowInvalidInput();
    void UpdateFormedWord();
    void SubmitWord();
    void Release();

    float _radius = 160;
    // The player can draw across the wheel between two tiles, because the radius for dragging is smaller.
    float _hitClickRadius = 72, _hitDragRadius = 56;
    float _tileRotationDegrees = 7, _tileDeselectDelay = 0.2f, _tileAppearDelay = 0.1f;
    Ref<Template> _tileTemplate;
    Weak<Node> _layout;
    Weak<DailyPuzzleLineManager> _lineManager;
    Weak<DailyPuzzleFlights> _flyingTiles;
    Observable<Action<>> _shuffle{{this, &DailyPuzzleWheelVM::StartShuffle}};

    std::vector<DailyPuzzleTileVM*> _tileVMs;  // indexed by DailyPuzzleTileModel::Index
    std::vector<int> _selectedIndexes;
    bool _isTyped = false;  // the current word was typed, not drawn
    WordTyping _typing;
    AwaitingKeys _waitingKeys{[this] { return !_isShuffling; }, [this](auto& key) { ProcessKey(key); }};
    Connection _typingConnection;
    WordResult _wordResult;
    int _drawingPointer = 0;  // the pointer that draws the word
    Vec2 _touchPosition;  // its position on the wheel
    bool _isShuffling = false, _isLocked = false, _isHovered = false;
};

// Shows the word that the player is forming, and how the submitted word was judged.
class DailyPuzzleFormingWordVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDisabled() override { _connections.Clear(); }
    void OnWordUpdated(const WordResult& result);
    void OnWordSubmitted(const WordResult& result, int tileCount);
    Routine ShowOutcome(WordResult result);

    Weak<Node> _plate, _bonusMeter;
    Weak<DailyPuzzleFlights> _flyingWords;
    Observable<Text> _word, _remark;
    Observable<int> _wordScore;  // 0 for an invalid word
    Observable<SubmissionResult> _wordStatus;
    Observable<PremiumTileType> _wordType;  // of the coloured square that the word fills
    Connections _connections;
};

}
