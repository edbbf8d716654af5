/*
 * Finds out which features are locked for the player, raises events when that changes and holds
 * the popup for a newly unlocked feature. The locks are objects in the player's inventory, and
 * their keys are derived from the names of the features. Until the profile is ready, or while
 * level locks don't hold, each feature counts as unlocked. When objects change, the locks are
 * checked first, and then a popup may be queued, which waits until PostFeature opens it.
 */
#include "metagame/progression/feature_module.h"

#include "base/culture.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/settings.h"
#include "metagame/api/score_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/data_event_service.h"
#include "rules/triggers/api/records/rules.h"
#include "sdk/analytics/api/event_data_service.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

namespace {

// Published when the player sees the popup about an unlocked feature. These events are counted, so that each
// popup appears only once.
struct FeatureUnlockedEvent : AnalyticsEvent {
    Text CommodityKey;

    explicit FeatureUnlockedEvent(Text key) : CommodityKey(std::move(key)) {}
    Text GetAnalyticsEventName() const override { return "feature_unlocked_popup"; }
    int GetPriority() const override { return PRIORITY_MEDIUM; }
    Value::Map ToEventSpec() const override { return {{"commodity_key", CommodityKey}}; }
    // TryQueueFeatureUnlock looks up the count by these same indices. If they change, popups that
    // players have already seen count as new.
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName(), CommodityKey}; }
};

}

// Returns the popup that celebrates the unlocked feature. Returns nothing if the player doesn't get the
// feature, or if it has no such popup.
static std::optional<FeatureModel> UnlockedPopupFor(FeatureLocks feature) {
    using enum NavigationViews;
    auto makeModel = [feature](const char* asset, const char* archive, NavigationViews leadsTo) {
        return FeatureModel{feature, {asset, archive}, leadsTo};
    };
    switch (feature) {
        case FeatureLocks::ARENAS:
            return makeModel("unlockedarenaspopup", "popups/lockedunlockedarenas.ab", LOBBY_ARENA);
        case FeatureLocks::DUELS:
            return makeModel("unlockedduelspopup", "popups/lockedunlockedduels.ab", POPUP_DUELS_MATCH_START);
        case FeatureLocks::EXERCISES:
            return makeModel("unlockedexercisespopup", "popups/lockedunlockedexercises.ab", POPUP_EXERCISES);
        case FeatureLocks::ADVENTURES:
            return makeModel("unlockedadventurespopup", "popups/lockedunlockedadventures.ab", LOBBY_EVENTS);
        case FeatureLocks::META:
            // With collections enabled, unlocking this feature isn't celebrated.
            if (Settings::CollectionsEnabled()) return {};
            return makeModel("unlockedmetapopup", "popups/lockedunlockedmeta.ab", POPUP_LOBBY_TILES);
        case FeatureLocks::GAME_ROOMS: {
            Service<IGameRoomsService> rooms;
            if (!rooms->IsConfigEnabled()) return {};
            return makeModel("UnlockedGameRoomsPopupContent", "popups/lockedunlockedgamerooms.ab",
                rooms->IsInFooter() ? LOBBY_GAME_ROOMS : POPUP_GAME_ROOM_MAIN);
        }
        case FeatureLocks::LEXARO_SCORE:
            if (!Service<IScoreService>()->IsFeatureEnabled()) return {};
            return makeModel("unlockedlexaroscore", "popups/lockedunlockedlexaroscore.ab", POPUP_PROFILE);
        default: return {};
    }
}

void FeatureModule::RegisterPopupsForRules() {
    // Rules can open the popups of just these features. ARENAS and META have a popup too, but it
    // is reached only through the queue.
    static constexpr std::pair<FeatureLocks, const char*> PopupNames[] = {
        {FeatureLocks::DUELS, "DuelsUnlockedPopup"},
        {FeatureLocks::LEXARO_SCORE, "LexaroScoreUnlockedPopup"},
        {FeatureLocks::EXERCISES, "ExercisesUnlockedPopup"},
        {FeatureLocks::ADVENTURES, "AdventuresUnlockedPopup"},
        {FeatureLocks::GAME_ROOMS, "GameRoomsUnlockedPopup"},
    };
    for (auto [feature, name] : PopupNames) {
        // The model is made when the popup is asked for and not at registration, so the settings
        // of that moment decide whether there is one.
        Service<IDynamicContentRuleService>()->KeepGamePopup(
            name, [feature]() -> Ref<DynamicGamePopupConfig> {
                auto model = UnlockedPopupFor(feature);
                return model ? Make<FeaturePopupContent::Config>(*model, nullptr) : nullptr;
            });
    }
}

FeatureModule::FeatureModule() {
    // The three events that use this handler only check the locks again. Unlike an update of
    // objects, they never queue a popup.
    auto recheckLocks = [this](auto&) { RecheckLocks(); };
    _lasting += DomainEvents::RegisterDomainEventHandler<LexaroProfileInitEvent>([this](auto&) { Init(); });
    _lasting += DomainEvents::RegisterDomainEventHandler<MetagameObjectsUpdatedEvent>(
        [this](auto& e) { OnObjectsUpdated(e.Keys); });
    _lasting += DomainEvents::RegisterDomainEventHandler<FacebookAttachedEvent>(recheckLocks);
    _lasting += DomainEvents::RegisterDomainEventHandler<PushEnabledEvent>(recheckLocks);
    _lasting += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(recheckLocks);
}

void FeatureModule::Init() {
    // Must come first, because LockOf finds no locks while this is false.
    _isInitialized = true;
    RecheckLocks();
}

// GAME_ROOMS becomes "Lock.GameRooms" and DUELS becomes "Lock.Duels". The keys in the inventory
// have to match this, so renaming a value of the enum cuts it off from its lock.
Text FeatureModule::GetMetagameObjectKey(FeatureLocks feature) {
    Text key = "Lock.";
    for (auto& word : Split(EnumName(feature), "_")) key += word.Str()[0] + ToLower(word.View().substr(1));
    return key;
}

// Reverses GetMetagameObjectKey by building the key of each feature and comparing it, ignoring
// case. A key that fits no feature gives NONE.
FeatureLocks FeatureModule::GetLockFromMetagameObject(const Text& key) {
    for (FeatureLocks feature : EnumValues<FeatureLocks>()) {
        if (EqualIgnoreCase(GetMetagameObjectKey(feature), key)) return feature;
    }
    return FeatureLocks::NONE;
}

// Null means that no lock applies, whether the profile isn't ready, level locks don't hold or the
// inventory has no such object. The callers treat all of these as unlocked.
Ref<MetagameObjectBase> FeatureModule::LockOf(FeatureLocks feature) const {
    return _isInitialized && Settings::LevelLocksHold()
        ? _profile->Self()->MetagameInventory->Get(GetMetagameObjectKey(feature))
        : nullptr;
}

bool FeatureModule::IsLocked(FeatureLocks feature) const {
    auto lock = LockOf(feature);
    return lock && lock->Status() == MetagameObjectStatus::LOCKED;
}

// The server's text for a lock isn't translated. So if a level opens the lock, this returns a translated
// text with that level.
Text FeatureModule::GetMessage(FeatureLocks feature) const {
    auto lock = LockOf(feature);
    if (!lock) return "";
    // If no level opens the lock, this isn't positive, and the server's own text is used.
    const int level = lock->LevelToUnlock();
    return level > 0 ? Text(Format("LEVEL_X_REQUIRED"_text.Localize(), level)) : lock->Dto->Name;
}

// Returns 0 if no lock applies, so use IsLocked to learn the state.
int FeatureModule::GetLevelToUnlock(FeatureLocks feature) const {
    auto lock = LockOf(feature);
    return lock ? lock->LevelToUnlock() : 0;
}

// Compares each lock with `_lockedFeatures`, the state that was last announced. If DUELS is locked
// at first, it is inserted and announced; a second check finds it in the set and stays silent;
// once it is unlocked, erase returns 1 and the change is announced.
void FeatureModule::RecheckLocks() {
    bool anyChanged = false;
    for (FeatureLocks feature : EnumValues<FeatureLocks>()) {
        const bool isLocked = IsLocked(feature);
        const bool hasChanged =
            isLocked ? _lockedFeatures.insert(feature).second : _lockedFeatures.erase(feature) > 0;
        if (!hasChanged) continue;
        anyChanged = true;
        // Raised inside the loop, so features further on in the enum may not have been compared
        // yet. The event after the loop comes when the whole set is up to date.
        FeatureLockDeltaEvent::Raise(feature, isLocked);
    }
    if (anyChanged) FeatureLockEvent::Raise();
}

// ---- Celebrating unlocked features ----

void FeatureModule::OnObjectsUpdated(const std::vector<Text>& keys) {
    // The locks come first, so that handlers know the new state before a popup is queued.
    RecheckLocks();
    bool hasQueued = false;
    for (auto& key : keys) {
        // Most inventory keys aren't locks, and the prefix spares them the search through all
        // features. The prefix must match exactly, while the rest of the key is compared without
        // regard to case.
        auto lock = key.View().starts_with("Lock.") ? LockOf(GetLockFromMetagameObject(key)) : nullptr;
        // `|=` doesn't short-circuit, so each unlocked key gets its turn even after one has
        // succeeded.
        if (lock && lock->Status() != MetagameObjectStatus::LOCKED) hasQueued |= TryQueueFeatureUnlock(key);
    }
    // The event from RecheckLocks came before the popup was queued, so handlers that look for one
    // need another.
    if (hasQueued) FeatureLockEvent::Raise();
}

// Publishes the event whose count keeps the popup from being queued again.
static void MarkSeen(const FeatureModel& model) {
    Service<IDataEventService>()->Publish(
        FeatureUnlockedEvent(FeatureModule::GetMetagameObjectKey(model.Feature)));
}

// The result tells whether this unlock has a popup, so it is also true if the player has seen it
// before. It is false in streamline mode, and nothing is queued then.
bool FeatureModule::TryQueueFeatureUnlock(const Text& commodityKey) {
    auto model = UnlockedPopupFor(GetLockFromMetagameObject(commodityKey));
    if (!model || Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) return false;
    auto seen = Service<IEventDataService>()->GetEventSummary(
        IEventDataService::GetEventName(FeatureUnlockedEvent(commodityKey).GetEventIndices()));
    // Leaves a popup that is already waiting for another feature in the queue.
    if (seen && seen->TotalOccurrences > 0) return true;
    // The last one wins. If duels and then exercises are unlocked in one update, the popup for
    // exercises stays queued and the one for duels is marked as seen.
    const auto previous = std::exchange(_queuedPopup, model);
    // Only one popup opens. The level-up popup has named the other feature, so that counts as seen.
    if (previous && previous->Feature != model->Feature) MarkSeen(*previous);
    return true;
}

// Opens the queued popup, if there is one, and empties the queue, so a second call finds nothing.
// The callback gets false at once if nothing was queued; otherwise it goes to the popup's
// configuration.
bool FeatureModule::PostFeature(Answer<bool> callback) {
    auto model = std::exchange(_queuedPopup, std::nullopt);
    if (!model) {
        callback(false);
        return false;
    }
    // Counts as seen from the moment it is about to open, however the player leaves it.
    MarkSeen(*model);
    Service<IPopupsService>()->OpenPopup(Make<FeaturePopupContent::Config>(*model, std::move(callback)),
        /*forceNew=*/true, /*opened=*/nullptr, /*ignorePause=*/true);
    return true;
}

}
