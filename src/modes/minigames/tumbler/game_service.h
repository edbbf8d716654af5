// The minigame that players know as Word Reels. The code calls it "Tumbler" or "Raradid". The player lays
// words from the front tiles of a row of reels.
#pragma once
#include "modes/minigames/game_service.h"
#include "modes/minigames/tumbler/models.h"
#include "modes/shared/typing.h"

namespace Lexaro {

class RaradidGameModule;

class RaradidGameService final : public MinigameGameService, public IRaradidNetworkingService {
public:
    RaradidGameService();

    Ref<RaradidSlotMachineModel> SlotMachineModel;
    Ref<Object> PlayModel() const override { return SlotMachineModel; }

    bool IsUIInteractable() const { return IsPlaying() && !_respinning.IsRunning(); }
    bool CanSubmit() const;
    void Submit();
    void OnKeyTyped(const Keystroke& key);

    bool IsBoostEnabled(BoostType type) const override;
    bool UseBoost(BoostType type) override;

private:
    RoundSettings CreateTiles() override;
    void ShowTiles() override { SlotMachineModel->SpinReels(); }
    void OnPlaying() override { UpdateSolutions(); }
    void TimeoutRound() override;
    void OnRoundEnding() override {
        _waitingKeys.Clear();
        SlotMachineModel->Recall();
    }

    RaradidGameModule& Rules() const;
    void UpdateSolutions();
    Routine RespinWhenNoSolutions();
    void ProcessKey(const Keystroke& key);

    WordTyping _typing;
    AwaitingKeys _waitingKeys{
        [this] { return !_respinning.IsRunning() && SlotMachineModel->IsReadyForTyping(); },
        [this](auto& key) { ProcessKey(key); }};
    RoutineHandle _respinning;
    Connection _rowChanges;  // shows the word after each change of the row
};

Ref<RaradidGameService> TheTumbler();

}
