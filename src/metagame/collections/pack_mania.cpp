/*
 * Keeps the pack events that are meant for the player and shows them on a button and in a popup.
 * SetEvents() turns the server's manifest into models, and arena updates supply the times that
 * fixed events lack; the two may arrive in either order, since both end in UpdateRoomTimes().
 * Queries for active events go by the models' timers at the moment of the call. The button and the
 * popup reach the controller through ICollectionsService.
 */
#include "metagame/collections/pack_mania.h"

#include "app/lobby/api/enums/lobby.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/records/collection_routes.h"
#include "metagame/collections/collections_service.h"
#include "metagame/collections/requests.h"
#include "modes/api/arena_models.h"
#include "rules/triggers/api/rules_hold.h"

namespace Lexaro {

// ---- An event ----

VureDuvidEventModel::VureDuvidEventModel(const Ref<VureDuvidTimedEventDto>& timed)
    : Dto(timed),
      TimerModel(Make<::Harbix::TimerModel>(timed->StartTime, timed->EndTime)),
      AmountModifier(VureduvidAmountModifier::PLUS_ONE) {
    for (auto& target : timed->Targets) GameModes.insert(target->Feature);
}

// Sets no timer, so IsActive() is false until UpdateRoomTimes() has found the event's room.
VureDuvidEventModel::VureDuvidEventModel(const Ref<VureDuvidFixedEventDto>& fixed)
    : Dto(fixed), AmountModifier(VureduvidAmountModifier::PER_TWO) {
    for (auto& target : fixed->Targets) GameModes.insert(target->Feature);
}

void VureDuvidEventModel::CallCTA() {
    DynamicLinkEvent link;
    link.Path = EnumName(TopLevelRoute(Dto->CtaDeepLink));
    link.DeeplinkParams = Dto->CtaDeepLinkParams;
    DomainEvents::Raise(link);
}

// ---- All events ----

Routine VureDuvidController::Load() {
    const auto answer = co_await SendRequest(Api::GetPackMania());
    if (!LogIfFailed(answer, "VureDuvid response error")) SetEvents(*answer->Data);
}

void VureDuvidController::SetEvents(const VureDuvidManifestResponse& manifest) {
    // The models are built anew. A view that still holds an old one gets no more room times,
    // because UpdateRoomTimes() goes through _events only.
    _events.clear();
    for (auto& dto : manifest.TimedEvents) _events.push_back(Make<VureDuvidEventModel>(dto));
    for (auto& dto : manifest.FixedEvents) _events.push_back(Make<VureDuvidEventModel>(dto));
    std::erase_if(_events, [](auto& event) {
        auto& rules = event->Dto->EligibilityRule;
        // An event without rules is for everyone. Rules are checked only here, so a player who
        // meets them later gets the event with the next SetEvents().
        return !rules.empty() && !RulesHold(rules);
    });
    UpdateRoomTimes();
}

Connection VureDuvidController::SubscribeToArenas() {
    // Runs in the initializer of _arenaUpdates, which is declared after _events and _rooms. The
    // handler uses both, so they must be constructed first.
    return DomainEvents::RegisterDomainEventHandler<LexaroArenaUpdateEvent>([this](auto& update) {
        _rooms = update.Cards;
        UpdateRoomTimes();
    });
}

void VureDuvidController::UpdateRoomTimes() {
    for (auto& event : _events) {
        auto room =
            std::ranges::find(_rooms, event->Dto->Id, [](auto& it) { return it->VureDuvidFixedEventId; });
        // Timed events keep their own times even if a room names their id. A fixed event whose
        // room has gone from the list keeps the timer it got last.
        if (room == _rooms.end() || !event->Dto.Is<VureDuvidFixedEventDto>()) continue;
        event->TimerModel = Make<TimerModel>((*room)->StartsOn, (*room)->ExpiresOn);
        event->RaiseChange();
    }
}

Ref<VureDuvidEventModel> VureDuvidController::CurrentModel() const {
    auto found = std::ranges::find_if(_events, [](auto& event) { return event->IsActive(); });
    return found == _events.end() ? nullptr : *found;
}

std::set<GameMode> VureDuvidController::GetGameModes() const {
    std::set<GameMode> modes;
    for (auto& event : _events) {
        // The modes are merged: active events with {SIT_N_GO, GAUNTLET} and {GAUNTLET} give two
        // modes, not three.
        if (event->IsActive()) modes.insert(event->GameModes.begin(), event->GameModes.end());
    }
    return modes;
}

Ref<VureDuvidEventModel> VureDuvidController::GetActiveTimedEvent(GameMode mode) const {
    for (auto& event : _events) {
        // If two timed events for the mode overlap, the one that comes first in the manifest wins.
        if (event->Dto.Is<VureDuvidTimedEventDto>() && event->IsActive() && event->GameModes.contains(mode)) {
            return event;
        }
    }
    return nullptr;
}

std::vector<Ref<HarbixRewardModel>> VureDuvidController::GenerateRewardModels(GameMode mode) const {
    std::vector<Ref<HarbixRewardModel>> rewards;
    const auto event = GetActiveTimedEvent(mode);
    if (!event) return rewards;
    for (auto& target : event->Dto.As<VureDuvidTimedEventDto>()->Targets) {
        const auto pack = Collections().Packs->GetCardPackById(target->CardPackId);
        // An event can have targets for several modes. With GAUNTLET x1 and ADVENTURE x2, the mode
        // ADVENTURE gets a single reward of quantity 2, provided that its pack is known.
        if (!pack || target->Feature != mode) continue;
        auto& reward =
            rewards.emplace_back(Make<HarbixRewardModel>(pack->Dto->CommodityKey, target->Quantity));
        reward->RewardSpecialRewardType = SpecialRewardType::VUREDUVID;
    }
    return rewards;
}

Ref<VureDuvidEventModel> VureDuvidController::GetEvent(const Text& id) const {
    auto found = std::ranges::find(_events, id, [](auto& event) { return event->Dto->Id; });
    return found == _events.end() ? nullptr : *found;
}

Ref<VureDuvidInfoConfig> VureDuvidController::MakeInfoPopup(Text eventId) {
    return Make<VureDuvidInfoConfig>(std::move(eventId));
}

// ---- Views ----

namespace {

class VureDuvidEventVM final : public ViewModel<VureDuvidEventModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _timerModel, _logo, _description, _ctaText, _amountModifier);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& dto = *Model()->Dto;
        // Null for a fixed event without a room. It is set on each update because
        // UpdateRoomTimes() replaces the timer object.
        _timerModel.Set(Model()->TimerModel);
        _logo.Set(dto.Logo);
        _description.Set(LocalizedName(dto.Description));
        _ctaText.Set(LocalizedName(dto.CtaText));
        _amountModifier.Set(Model()->AmountModifier);
    }

    Observable<Ref<Object>> _timerModel;
    Observable<Ref<CompressedImageDto>> _logo;
    Observable<Text> _description, _ctaText;
    Observable<VureduvidAmountModifier> _amountModifier;
};

// A button for the lobby of a game mode. It is visible while the player can win packs there.
class PackManiaButtonVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, PackManiaButtonVM, _gameMode); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isVureDuvid, _onVureduvidPressed);
    }
    void OnEnabled() override {
        _isVureDuvid.Set(
            Service<ICollectionsService>()->PackMania().GetActiveTimedEvent(_gameMode) != nullptr);
    }
    void OnPressed() {
        // The event may have ended since the button was enabled. Checking again then hides the
        // button, and no popup opens.
        OnEnabled();
        if (_isVureDuvid) Service<IPopupsService>()->OpenPopup(VureDuvidController::MakeInfoPopup());
    }

    GameMode _gameMode{};
    Observable<bool> _isVureDuvid;
    Observable<Action<>> _onVureduvidPressed{{this, &PackManiaButtonVM::OnPressed}};
};

class VureDuvidInfoPopupContent final : public DynamicGamePopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _vureDuvidEventModel, _hasArena, _hasGauntlet, _hasAdventures, _onButtonPressed);
        DynamicGamePopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        auto& packMania = Service<ICollectionsService>()->PackMania();
        if (!packMania.HasActiveEvent()) Log::Warn("CurrentModel is null in VureDuvidInfoPopupContent");
        const auto requestedEvent = packMania.GetEvent(ConfigAs<VureDuvidInfoConfig>().EventId);
        // An id that isn't found leads to the first active event, while a requested event is shown
        // even if it isn't active. If there is neither, the popup has no event.
        const auto event = requestedEvent ? requestedEvent : packMania.CurrentModel();
        if (event) titleString = LocalizedName(event->Dto->Name);
        _vureDuvidEventModel.Set(event);
        // A requested event shows its own modes only. Otherwise the modes of all active events
        // count, which can be more than those of the event in the title.
        const auto modes = requestedEvent ? requestedEvent->GameModes : packMania.GetGameModes();
        _hasArena.Set(modes.contains(GameMode::SIT_N_GO));
        _hasGauntlet.Set(modes.contains(GameMode::GAUNTLET));
        _hasAdventures.Set(modes.contains(GameMode::ADVENTURE));
    }
    void OnButtonPressed() {
        // Copied before Cancel(), so that the link can be followed without reading the popup's
        // fields after it has been cancelled.
        const auto event = _vureDuvidEventModel.Value();
        Cancel();
        if (event) event->CallCTA();
    }

    Observable<Ref<VureDuvidEventModel>> _vureDuvidEventModel;
    Observable<bool> _hasArena, _hasGauntlet, _hasAdventures;
    Observable<Action<>> _onButtonPressed{{this, &VureDuvidInfoPopupContent::OnButtonPressed}};
};

}

// The views are in an unnamed namespace, so code elsewhere can't name them and depends on this
// registration.
void RegisterPackManiaViews() {
    REGISTER_PARTS(PackManiaButtonVM, VureDuvidEventVM, VureDuvidInfoPopupContent);
}

}
