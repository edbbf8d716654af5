// The scholar booster shows the best move that the player could have made in the last turn, and
// what its words mean.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/view_model.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro {

struct LexaroTurnData;

class LexaroScholarModel : public ModelBase {
public:
    enum class VisualState : int32_t { HIDDEN = 0, VISIBLE = 1 };

    VisualState State{};
    bool HasBetterMove = false;  // there was a better move than the player's
    bool NoValidMoves = false;
    int Score = 0;
    std::vector<Text> Words;  // highest score first; empty while the best move is being searched for

    bool IsVisible() const { return State == VisualState::VISIBLE; }
    void Hydrate(const Ref<LexaroTurnData>& turn, bool noValidMoves, VisualState state);
    void ChangeState(VisualState state);
};
ENUM_NAMES(LexaroScholarModel::VisualState, HIDDEN, VISIBLE)

class LexaroScholarVM final : public ViewModel<LexaroScholarModel> {
public:
    static AssetConfig Asset() { return {"Lexaro_ScholarVM", "gamemodes/lexaro/prefabs.ab"}; }

    void RegisterCallbacks(Action<> onClose) { _close.Set(std::move(onClose)); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void ShowDefinitions(const Ref<WordDefinitionResponse>& response);

    Observable<LexaroScholarModel::VisualState> _visualState;
    Observable<int> _score;
    Observable<bool> _loading, _noMoves;
    Observable<bool> _hasWords;  // true for two words or more
    ObservableList<Ref<WordDefinition>> _words;
    Observable<Action<>> _close;
    int _requestCount = 0;  // number of the latest request; answers to earlier ones are ignored
};

}
