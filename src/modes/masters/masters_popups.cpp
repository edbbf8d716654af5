/*
 * Fills the three popups of the Masters event: its page, its explanation and the notice that it is
 * over. The page remembers the event it was opened for and compares it with the service's current
 * one on each LexaroMastersEvent. Once they differ, it opens the notice and hands over its own
 * event, so that the notice names the right currency. Leaving the notice takes the player to the
 * lobby and removes the open popups.
 */
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/upgradeable_tile_popup.h"
#include "modes/masters/masters_service.h"
#include "modes/masters/register.h"

namespace Lexaro {

namespace {

using enum MastersInteraction;

// Names the event that is over. The next one may already be running.
struct ExpiredEventConfig : PopupConfig {
    // Holds a reference to the event, which stays valid after the service has moved on to another
    // one.
    Ref<const MastersEventModel> Event;
    explicit ExpiredEventConfig(Ref<const MastersEventModel> event)
        : PopupConfig(ExpiredMastersEventPopup, "popups/lexaromasters.ab"), Event(std::move(event)) {}
};

// The event's page: its tiles, the player's progress and the time left.
class LexaroMastersEventPopupContent final : public UpgradeableTilePopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _currencyIcon, _background, _currentProgress, _expirationDate, _descriptionText,
            _disclaimerText, _openInfoPopup);
        UpgradeableTilePopupContent::Fields(binder);
    }
    // Calls PopupContent directly and so skips any ProcessConfig of UpgradeableTilePopupContent.
    // The event is read once and kept in _event, and the popup closes itself if there is none.
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _event = _masters->CurrentEvent();
        if (!_event) return DestroyPopup();
        _currencyIcon.Set(_event->Commodity->IconConfig);
        _background.Set(Make<AssetConfig>(_event->Art->EventPopupBGSprite));
        _expirationDate.Set(_event->Currency->Dto->DateEnd);
        _descriptionText.Set({_event->Texts->Description, _event->Texts->Description});
        _disclaimerText.Set({_event->Texts->Disclaimer, _event->Texts->Disclaimer});
        // FirstPendingUpgrade is used without a null check, so it must return an upgrade even if
        // the player has earned every tile.
        Show(_event->Tile, _event->FirstPendingUpgrade()->Dto->Key);
        UpdateProgress();
        _connections +=
            DomainEvents::RegisterDomainEventHandler<LexaroMastersEvent>([this](auto&) { UpdateProgress(); });
        Service<IIngameBadgesService>()->AddSeen(LexaroMastersService::BADGE_CATEGORY, _event->BadgeId());
        _masters->ReportInteraction(EVENT_SHOWN);
        Service<ITriggerService>()->CheckTrigger(
            FtueSequences::LEXARO_MASTERS_CURRENCY, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
    // Runs once on opening and then on each event of the service. If the current event is gone or
    // has been replaced, the progress keeps its last value, since the service's number would no
    // longer belong to this page.
    void UpdateProgress() {
        if (_masters->CurrentEvent() == _event) return _currentProgress.Set(_masters->CurrentProgress());
        // Further events can arrive while the notice is open. The exchange returns false the first
        // time and true from then on, so the notice opens only once.
        if (!std::exchange(_hasEnded, true)) {
            Service<IPopupsService>()->OpenPopup(Make<ExpiredEventConfig>(_event));
        }
    }
    void OnEarn() override {
        _masters->ReportInteraction(EVENT_COLLECT);
        _masters->OpenOutOfCurrencyPopup("Button_Collect", _model.Value()->PartsTotalNeeded);
    }
    void OnCollectOrEquip(bool collects) override {
        _masters->ReportInteraction(collects ? EVENT_COLLECT : EVENT_EQUIP);
    }
    // The interaction is reported before the base class closes the popup.
    void Cancel() override {
        _masters->ReportInteraction(EVENT_CLOSED);
        PopupContent::Cancel();
    }

    Service<LexaroMastersService> _masters;
    Ref<const MastersEventModel> _event;
    bool _hasEnded = false;
    Observable<Ref<AssetConfig>> _currencyIcon, _background;
    Observable<int> _currentProgress;
    Observable<DateTime> _expirationDate;
    Observable<LocalizableString> _descriptionText, _disclaimerText;
    Observable<Action<>> _openInfoPopup{[] { Service<LexaroMastersService>()->OpenInfoPopup(); }};
};

// Explains the event: chests hold its currency, with which the player earns the tiles from the first to the
// last.
class LexaroMastersInfoPopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _currencyIcon, _currencyName, _firstStageTile, _lastStageTile, _stageNames);
        PopupContent::Fields(binder);
    }
    // Reads the event once, when the popup opens, and doesn't follow later changes.
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        const auto event = Service<LexaroMastersService>()->CurrentEvent();
        if (!event) return DestroyPopup();
        _currencyIcon.Set(event->Commodity->IconConfig);
        _currencyName.Set(LocalizedNameOf(*event->Currency));
        // The list of upgrades must not be empty, because front and back have no valid result
        // then. With a single upgrade, both stages show the same tile.
        _stageNames.Set({LocalizedNameOf(*event->Tile->Upgrades.front()),
            LocalizedNameOf(*event->Tile->Upgrades.back())});
        _firstStageTile.Set(PictureOf(*event->Tile->Upgrades.front()));
        _lastStageTile.Set(PictureOf(*event->Tile->Upgrades.back()));
    }

    Observable<Ref<AssetConfig>> _currencyIcon, _firstStageTile, _lastStageTile;
    Observable<Text> _currencyName;
    Observable<std::vector<Text>> _stageNames;  // the names of the first and the last tile
};

// Says that the event is over. Closing it leads to the lobby.
class LexaroMastersEventExpiredPopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _currencyName);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // The cast gives null if the popup was opened with another kind of config. The service's
        // last event stands in then, and without that one the name stays empty.
        const auto config = popupConfig.As<ExpiredEventConfig>();
        const auto event = config ? config->Event : Service<LexaroMastersService>()->LastEvent();
        if (event) _currencyName.Set(LocalizedNameOf(*event->Currency));
    }
    // Both ways of closing the notice lead to the lobby, so the player can't return to the page of
    // the finished event.
    void Accept() override { Cancel(); }
    void Cancel() override {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
        // This also removes the event page underneath and this popup itself, so nothing that uses
        // its members should follow.
        Service<IPopupsService>()->DestroyAllPopups();
    }

    Observable<Text> _currencyName{""};
};

}

// The popups are in an unnamed namespace and are made known to the rest of the program only here.
// A new popup in this file has to be added to the list.
void RegisterMasters() {
    Assets::RegisterData<LexaroMastersDLCData>("LexaroMastersDLCData");
    REGISTER_PARTS(
        LexaroMastersEventPopupContent, LexaroMastersInfoPopupContent, LexaroMastersEventExpiredPopupContent);
}

}
