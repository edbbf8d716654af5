// The panel for exchanging tiles: the player puts them on its rack. The board manager fills the model and
// carries out the exchange.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/view_model.h"
#include "match/core/api/rules_types.h"

namespace Lexaro {

class GridLayout3D;
class LexaroBoostModel;
class TileModel;
struct SwapTilesV2UserContext;

enum class TileSwapStates : int32_t {
    HIDDEN = 0,
    INTRO = 1,
    OUTRO = 2,
    IDLE = 3,
    ACTION = 4,
    MOVE_ASSESSMENT = 5
};
ENUM_NAMES(TileSwapStates, HIDDEN, INTRO, OUTRO, IDLE, ACTION, MOVE_ASSESSMENT)

class TileSwapModel : public ModelBase {
public:
    using TileList = std::vector<Ref<TileModel>>;

    explicit TileSwapModel(::Lexaro::LexaroRulesType rules) : LexaroRulesType(rules) {}

    const ::Lexaro::LexaroRulesType LexaroRulesType;
    TileList SelectedTiles;
    void Refresh(TileList selectedTiles, const TileList& rackTiles);
    void ReturnTiles();  // to the player's rack
    bool HasSpecialTile() const;

    Ref<LexaroBoostModel> BoostModel;  // pays for the exchange; null if the exchange costs the turn
    void SetBoost(Ref<LexaroBoostModel> boost) { BoostModel = std::move(boost); }
    bool IsBoost() const { return BoostModel != nullptr; }

    // ---- The tiles that the server recommends to exchange ----

    Text RackContextMessage;
    TileList RecommendedTileModels;
    std::vector<int> RecommendedTileModelsPositions;  // only of tiles that are still on the player's rack
    void SetUpDataParcelDependencies(
        const Ref<SwapTilesV2UserContext>& userContext, const TileList& rackTiles);
    void UpdateRecommendedRackPositions(const TileList& rackTiles);
};

// A slot of the panel's rack.
class TileSwapDropTarget final : public ObservableBehaviour {
public:
    void SetHighlighted(bool highlighted) { _isHighlighted.Set(highlighted); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isHighlighted); }
    Observable<bool> _isHighlighted;
};

class TileSwapVM final : public ViewModel<TileSwapModel> {
public:
    enum class CostType : int32_t { FREE = 0, GEMS = 1, VIDEO_AD = 2 };

    struct Cost {
        CostType Type;
        Text Amount;
    };
    static Cost CostOf(const Ref<LexaroBoostModel>& boost);  // of its next use; free if `boost` is null

    struct Callbacks {
        Action<> beforeClose;
        Action<bool> onClosed;  // true: the panel was hidden during an exchange
        Action<> onSwap, onEnteredIntroState, onEnteredIdleState;
    };

    static AssetConfig Asset() { return {"Lexaro_TileSwap", "gamemodes/lexaro/prefabs.ab"}; }
    static void Describe(PartFields& f);

    void RegisterCallbacks(Callbacks callbacks) { _callbacks = std::move(callbacks); }
    void ChangeState(TileSwapStates state);  // INTRO leads on to IDLE, and OUTRO to HIDDEN
    TileSwapStates State() const { return _state; }
    void ForceHide();

private:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnModelBind() override;
    void OnModelUpdate() override;

    void NextState();
    void OnCloseClick();
    void OnSwapClick();
    void RefreshSwapButton();
    void ShowHighlights();
    void ShowCost();

    Observable<TileSwapStates> _state;
    Observable<Action<>> _close, _swap, _nextState;
    Observable<bool> _swapActive, _showCloseButton{true}, _isBoost, _specialSelected;
    Observable<int> _selectedCount;
    Observable<CostType> _costType;
    Observable<Text> _iacCost, _message;
    Observable<::Lexaro::LexaroRulesType> _lexaroRulesType;

    Weak<GridLayout3D> _rackGrid;
    Callbacks _callbacks;
    bool _isSwapping = false;
    Connection _liveConnection, _rackOrderConnection;
};
ENUM_NAMES(TileSwapVM::CostType, FREE, GEMS, VIDEO_AD)

}
