// The panel in which the player chooses the letter that a blank tile stands for.
//
//   chooser.BlankTile = tile;
//   chooser.ChangeState(BLANK_TILE_STATES::OPEN);
#pragma once
#include "framework/assets/api/asset_config.h"
#include "match/hud/letter_count.h"

namespace Lexaro {

class TileModel;

enum class BLANK_TILE_STATES : int32_t { CLOSED = 0, CLOSE = 1, OPEN = 2, OPENED = 3, SELECTED_A_TILE = 4 };
ENUM_NAMES(BLANK_TILE_STATES, CLOSED, CLOSE, OPEN, OPENED, SELECTED_A_TILE)

class BlankTileVM final : public ObservableBehaviour {
public:
    static AssetConfig Asset() { return {"Lexaro_BlankTile", "gamemodes/lexaro/prefabs.ab"}; }

    Ref<TileModel> BlankTile;  // null once the panel has closed

    void Bind(const BoardModel& board);
    // `selected` is called with the chosen letter. `onClose` is called whenever the panel has closed.
    void RegisterCallbacks(Action<const CountModel&> selected, Action<> onClose);
    void ChangeState(BLANK_TILE_STATES state);
    BLANK_TILE_STATES State() const { return _state; }
    // Chooses a letter as if the player had tapped it. Returns whether the panel is open.
    bool ChooseLetter(const Text& letter);
    void PressedButtonClose();  // the tile goes back to where it was

private:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnBlankTilePressed(const CountModel& letter);
    bool IsOpen() const { return _state == BLANK_TILE_STATES::OPEN || _state == BLANK_TILE_STATES::OPENED; }

    Observable<BLANK_TILE_STATES> _state;
    Observable<Action<>> _buttonClose, _stateComplete;
    ObservableList<Ref<CountModel>> _blankTileMenuLetters;
    Action<const CountModel&> _selectedTile;
    Action<> _onClose;
};

}
