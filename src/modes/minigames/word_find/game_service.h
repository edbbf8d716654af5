// The minigame that players know as Word Trail. The code calls it "WordFind", "VadiRive" or "DaroRedi". The
// player traces words through a grid of letters.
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

    bool TrySelectTile(const Ref<VadiRiveTileModel>& tile);  // returns whether the word has changed
    void OnKeyTyped(const Keystroke& key);
    void ClearTypedWord();  // the player begins a new word with the finger
    void SubmitSelection();    // submits the selected word

    bool IsBoostEnabled(BoostType type) const override;
    bool UseBoost(BoostType type) override;

private:
    RoundSettings CreateTiles() override;
    void ShowTiles() override;
    void OnPlaying() override;
    void TimeoutRound() override;
    void OnRoundEnding() override;
    void OnGameClosing() override;

    VadiRiveGameModule& Rules() const;
    bool CanSelect() const { return IsPlaying() && !_replacing.IsRunning(); }
    bool AreTilesMoving() const {
        return _replacing.IsRunning() || BoardModel->IsAny(VadiRiveTileVisualState::FALLING);
    }
    void ProcessKey(const Keystroke& key);
    void ShowSelection();
    void ClearSelection(VadiRiveTileVisualState state = VadiRiveTileVisualState::READY);
    void StartVortex();
    Routine ReplaceTiles();
    Routine EndRoundAfterLastWord();

    WordTyping _typing;
    AwaitingKeys _waitingKeys{[this] { return !AreTilesMoving(); }, [this](auto& key) { ProcessKey(key); }};
    RoutineHandle _replacing;  // runs until new tiles have taken the place of those that vanish
    RoutineHandle _lastWordPeriod;  // runs while the player may finish the last word after the time is up
};

Ref<VadiRiveGameService> TheWordFind();

}
