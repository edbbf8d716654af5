// The booster that turns a tile into a blank. Its panel has a single slot for that tile.
#pragma once
#include "match/core/boost_model.h"
#include "match/hud/tile_swap.h"
#include "match/board/manager/panel.h"

namespace Lexaro {

class BlankTileConverterModel : public ModelBase {
public:
    Ref<TileModel> Tile;  // in the panel's slot; null if it is empty
    Ref<LexaroBoostModel> BoostModel;

    void Refresh(Ref<TileModel> tile);
    void ReturnSelectedTile();
};

class BlankTileConverterVM final : public ViewModel<BlankTileConverterModel> {
public:
    enum class MessageType : int32_t { SELECT_TILE = 0, SPECIAL_SELECTED = 1, BLANK_SELECTED = 2 };

    struct Callbacks {
        Action<> beforeClose, onSwap;
    };

    static AssetConfig Asset() { return {"Lexaro_BlankTileSwap", "gamemodes/adventures/prefabs.ab"}; }
    static void Describe(PartFields& f);

    void RegisterCallbacks(Callbacks callbacks) { _callbacks = std::move(callbacks); }
    void ChangeState(TileSwapStates state);  // INTRO leads on to IDLE, and OUTRO to HIDDEN
    TileSwapStates State() const { return _state; }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUpdate() override;
    void NextState();
    void OnCloseClick();
    void OnConvertClick();

    Observable<TileSwapStates> _state;
    Observable<TileSwapVM::CostType> _costType;
    Observable<Text> _iacCost;
    Observable<MessageType> _messageType;
    Observable<bool> _convertActive;
    Observable<Action<>> _close, _convert, _nextState;

    Weak<GridLayout3D> _rackGrid;
    Callbacks _callbacks;
};

// Runs the panel in a match.
class BlankTileConversion : public Tracked {
public:
    BlankTileConversion(IBoardManager& manager, Node& panels) : _manager(manager), _panelParent(&panels) {}

    void Open(const Ref<LexaroBoostModel>& boost);
    bool Close();  // returns whether it was open
    void Unload();

private:
    void OpenPanel(BlankTileConverterVM& panel);
    void OnBeforeClose();
    void ConvertTile();

    IBoardManager& _manager;
    Weak<Node> _panelParent;
    const Ref<BlankTileConverterModel> _model = Make<BlankTileConverterModel>();
    Panel<BlankTileConverterVM> _panel;
    Connections _panelConnections;
};

}
