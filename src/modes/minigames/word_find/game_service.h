// "WordFind", in records also "VadiRive" and in views "DaroRedi", is called Divu Daro on the screen: words traced through a grid.
#pragma once
#include "modes/minigames/game_service.h"
#include "modes/minigames/word_find/models.h"
#include "modes/shared/typing.h"

namespace Lexaro {

class VadiRiveGameModule;

class VadiRiveGameService final : public MinigameGameService, public IVadiRiveNetworkingService {
public:
    VadiRiveGameService();

    Ref<VadiRiveBoardModel> BoardModel;
    Ref<VadiRiveSelectedModel> SelectedModel;
    Ref<Object> PlayModel() const override { return BoardModel; }

    bool Touch(const Ref<VadiRiveTileModel>& tile);  // whether the word has changed
    void Type(const Keystroke& key);
    void DropTyped();  // a finger begins anew
    void Release();

    bool IsBoostEnabled(BoostType type) const override;
    bool UseBoost(BoostType type) override;

private:
    Settings CreateTiles() override;
    void EnterTiles() override;
    void OnPlaying() override;
    void TimeoutRound() override;
    void OnRoundEnding() override;
    void OnGameClosing() override;

    VadiRiveGameModule& Rules() const;
    bool CanSelect() const { return IsPlaying() && !_replacing.Running(); }
    bool AreTilesMoving() const {
        return _replacing.Running() || BoardModel->IsAny(VadiRiveTileVisualState::FALLING);
    }
    void TypeNow(const Keystroke& key);
    void ShowSelection();
    void ClearSelection(VadiRiveTileVisualState state = VadiRiveTileVisualState::READY);
    void StartVortex();
    Routine ReplaceTiles();
    Routine EndWhenGone();

    WordTyping _typing;
    AwaitingKeys _keys{[this] { return !AreTilesMoving(); }, [this](auto& key) { TypeNow(key); }};
    RoutineHandle _replacing;  // tiles are vanishing: the rules have the next ones already
    RoutineHandle _mercy;  // the time is up, but a word is under the finger
};

Ref<VadiRiveGameService> TheWordFind();

}
