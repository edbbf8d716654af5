// The interface that a feature implements to get a tile in the events lobby. It registers the tile in Init:
//
//   Service<IEventsLobbyService>()->RegisterLobbyEventService(*this);
//
// The lobby itself provides the title, the colours and a default emblem of each tile.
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
    Text BadgeCategory;              // a change of these badges refreshes the tile
    bool AddWhenNoData = true;       // the tile is also shown when no event is running
    bool IsAlwaysClickable = false;
};

// The state of the running event, as its tile shows it. Any member may be missing.
struct EventConfigModel : ModelBase {
    Ref<::Harbix::TimerModel> TimerModel;
    Ref<::Harbix::ProgressModel> ProgressModel;
    Ref<::Harbix::TimerModel> CooldownModel;  // ends when the player can enter again
    int RewardsPendingToCollect = 0;
    Ref<AssetConfig> Reward;                  // the icon of the reward
    HarbixCategoryEnum RewardCategory{};
    Text RewardKey;                           // its commodity
    Ref<AssetConfig> BackgroundAssetConfig;
    Ref<AssetConfig> CardBackground;          // for the event's card in the home lobby's carousel
    std::optional<Color> LobbyColor;          // the home lobby's colour while that card is in the middle
    Ref<::Harbix::MilestonesListModel> MilestonesListModel;

    bool IsActive() const { return !TimerModel || TimerModel->IsActive(); }
};

class ILobbyEvent {
public:
    virtual ~ILobbyEvent() { Destroyed.Raise(); }
    Signal<> Destroyed;  // tells the lobby to forget this event, which it doesn't own

    virtual EventFeatureModel GetEventFeatureModel() const = 0;
    virtual FeatureLocks FeatureLock() const = 0;
    virtual bool IsConfigEnabled() const = 0;
    virtual bool IsLocked() const = 0;

    // After the end of an event, the feature has either no model, or one with a new timer.
    virtual bool ExistsModel() const = 0;
    virtual Ref<EventConfigModel> GetEventConfigModel() = 0;  // only called if HasModel()
    // Its LogoSprite replaces the default emblem. It has to be square, and without text.
    virtual Ref<EventInfoModel> GetEventInfoModel() const { return nullptr; }
    virtual Text GetDescriptionText() const = 0;              // one short line in the player's language
    virtual bool GetIsNew() const = 0;
    virtual int NumberOfPendingRewards() const = 0;

    virtual void OnActiveClicked(EventsLobbyContainerId container) = 0;
};

// The feature raises the first event when its tile may look different, and the second one when its number of
// pending rewards may have changed.
struct LobbyEventChangedEvent : SingletonEvent<LobbyEventChangedEvent> {
    ::Lexaro::LobbyEventId LobbyEventId{};
};
struct PendingEventRewardsChangedEvent : SingletonEvent<PendingEventRewardsChangedEvent> {};

}
