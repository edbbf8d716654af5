// What a feature implements to have a tile in the events lobby. In its Init:
//
//   Service<IEventsLobbyService>()->RegisterLobbyEventService(*this);
//
// Title, colours and a default emblem of each tile are the lobby's own; the feature gives the rest.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "framework/shell/event_branding.h"
#include "framework/shell/progress_model.h"
#include "framework/shell/timer_model.h"
#include "metagame/api/enums/feature_locks.h"
#include "modes/api/enums/events_lobby.h"

namespace Lexaro {

enum class HarbixCategoryEnum : int32_t;

struct EventFeatureModel {
    LobbyEventId Id = LobbyEventId::None;
    Text BadgeCategory;              // a change of such a badge refreshes the tile
    bool AddWhenNoData = true;       // the tile is shown also while no event runs
    bool IsAlwaysClickable = false;
};

// How the running event stands. Any member may be missing.
struct EventConfigModel : ModelBase {
    Ref<::Harbix::TimerModel> TimerModel;
    Ref<::Harbix::ProgressModel> ProgressModel;
    Ref<::Harbix::TimerModel> CooldownModel;  // the wait before the next entry
    int RewardsPendingToCollect = 0;
    Ref<AssetConfig> Reward;                  // its icon
    HarbixCategoryEnum RewardCategory{};
    Ref<AssetConfig> BackgroundAssetConfig;
    Ref<AssetConfig> CardBackground;          // of its card among the games
    std::optional<Color> LobbyColor;          // while that is in the middle
    Ref<::Harbix::MilestonesListModel> MilestonesListModel;

    bool IsActive() const { return !TimerModel || TimerModel->IsActive(); }
};

class ILobbyEvent {
public:
    virtual ~ILobbyEvent() { Ending.Raise(); }
    Signal<> Ending;  // the lobby does not own it

    virtual EventFeatureModel GetEventFeatureModel() const = 0;
    virtual FeatureLocks FeatureLock() const = 0;
    virtual bool IsConfigEnabled() const = 0;
    virtual bool IsLocked() const = 0;

    // Once an event's time is over, the feature has no model, or one with another timer.
    virtual bool ExistsModel() const = 0;
    virtual Ref<EventConfigModel> GetEventConfigModel() = 0;  // asked only while one exists
    // its LogoSprite: a square emblem without words
    virtual Ref<EventInfoModel> GetEventInfoModel() const { return nullptr; }
    virtual Text GetDescriptionText() const = 0;              // one short line, translated
    virtual bool GetIsNew() const = 0;
    virtual int NumberOfPendingRewards() const = 0;

    virtual void OnActiveClicked(EventsLobbyContainerId container) = 0;
};

// The feature raises these: whenever its tile may look different, and whenever its number of pending rewards may be another.
struct LobbyEventChangedEvent : SingletonEvent<LobbyEventChangedEvent> {
    ::Lexaro::LobbyEventId LobbyEventId{};
};
struct PendingEventRewardsChangedEvent : SingletonEvent<PendingEventRewardsChangedEvent> {};

}
