/*
 * Keeps a local count of hearts in step with the profile's inventory. Load fills the model and
 * subscribes to events; from then on, inventory changes and the timer alter the count, and Publish
 * sets the timer again and tells listeners. OnLevelOpened must come before LoseHeart, which
 * compares the count with the one remembered there.
 */
#include "modes/adventures/hearts.h"

#include "metagame/api/charms_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/adventures_service.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// The server needs a moment to add a heart, so this class asks for it a little later.
static constexpr double GraceSeconds = 1;

void AdventuresHeartsController::Load(const Ref<LexaroTreeClimbAdventureEnergy>& energy) {
    if (!energy || !energy->HeartsRefreshInterval || !energy->HeartsRechargeDate) return;
    Service<ILexaroProfileService> profile;
    Model->CurrentAmount = profile->GetInventory(COMMODITY);
    Model->MaxAmount = energy->MaxHearts.value_or(0);
    Model->RefreshInterval = *energy->HeartsRefreshInterval;
    // The record's date starts the interval: 12:00 and 30 minutes make the next heart due at
    // 12:30.
    Model->NextGeneratedDateTime = *energy->HeartsRechargeDate + Model->RefreshInterval;
    // Drops the handlers of an earlier Load, which would otherwise run twice.
    _connections.Clear();
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { OnInventoryChanged(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<CharmsUpdatedEvent>([this](auto&) { Publish(); });
    profile->RefreshInventory();
    Publish();
}

void AdventuresHeartsController::Unload() {
    _connections.Clear();
    _nextHeart.Stop();
    Model->CurrentAmount = Model->MaxAmount = 0;
}

void AdventuresHeartsController::LoseHeart() {
    // Opened with 3 hearts and still at 3, the player pays one here. If the count has already
    // fallen to 2, nothing more is taken.
    if (!AreUnlimited() && Model->CurrentAmount == _heartsBeforeLoss) {
        Service<ILexaroProfileService>()->DebitInventory(COMMODITY, 1);
    }
}

Ref<TimerModel> AdventuresHeartsController::UnlimitedHeartsTimer() const {
    auto charm = Service<ICharmsService>()->FindActiveCharm(CharmGroups::UnlimitedAdventureHearts);
    if (!charm) return nullptr;
    // A charm without a timer yields an empty one, because null would mean that hearts are
    // limited.
    return charm->Model->TimerModel ? charm->Model->TimerModel : Make<TimerModel>();
}

void AdventuresHeartsController::OnInventoryChanged() {
    const int amount = Service<ILexaroProfileService>()->GetInventory(COMMODITY);
    if (amount == Model->CurrentAmount) return;
    // The first heart that is missing starts the timer for the next one.
    if (Model->IsFull()) {
        Model->NextGeneratedDateTime = Clock::Instance()->ServerTime() + Model->RefreshInterval;
    }
    Model->CurrentAmount = amount;
    Publish();
}

void AdventuresHeartsController::OnHeartDue() {
    const DateTime now = Clock::Instance()->ServerTime();
    // Catches up on several hearts at once. With 1 of 5, one due at 12:00, a 30-minute interval
    // and the time at 12:40, the count becomes 3 and the next is due at 13:00.
    for (; !Model->IsFull() && Model->NextGeneratedDateTime <= now; ++Model->CurrentAmount) {
        Model->NextGeneratedDateTime = Model->NextGeneratedDateTime + Model->RefreshInterval;
    }
    Publish();
    Service<ILexaroProfileService>()->RefreshInventory();
}

void AdventuresHeartsController::Publish() {
    // A heart gained during a level raises the mark too, so that LoseHeart still finds the two
    // equal.
    _heartsBeforeLoss = std::max(_heartsBeforeLoss, Model->CurrentAmount);
    if (Model->IsFull()) {
        _nextHeart.Stop();
    } else {
        _nextHeart.Start(Model->NextGeneratedDateTime.AddSeconds(GraceSeconds));
    }
    AdventuresCurrencyUpdated::Raise();
}

}
