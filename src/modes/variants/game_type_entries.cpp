// The banners and logos of the game types, and a header that depends on the shape of the screen.
#include "base/strings.h"
#include "engine/node.h"
#include "engine/parts.h"
#include "engine/transform.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/screen_size_vm.h"
#include "metagame/api/records/dynamic_content.h"
#include "modes/api/game_type_entry_service.h"
#include "modes/api/game_type_logo.h"
#include "modes/variants/register.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

RECORD(GameTypeEntryConfig, ID = 1, Message = 2, StartTime = 3, EndTime = 4);
static const ComponentKind<GameTypeEntryConfig> entryKind{DynamicComponentType::GAME_TYPE_ENTRY};

namespace {

// Fills the fields that the dynamic events share. The component and the feature both get the
// config's FeatureId.
template <class Event>
void RaiseDynamicEvent(const GameTypeEntryConfig& config, const Text& triggers = {}) {
    Event event;
    event.ContentType = entryKind.Type;
    event.ComponentId = config.FeatureId;
    event.FeatureId = event.ComponentId;
    event.GameTrigger = triggers;
    DomainEvents::Raise(event);
}

// Holds the configs of the entries and tells the views when to look again. A rules update reloads
// the whole list, and a timer switches Enabled on and off between updates. Both raise
// GameTypeEntryConfigEvent, after which a view calls GetConfig for its own entry. A tapped config
// leaves the list until the next load.
class GameTypeEntryConfigService final : public BaseService, public IGameTypeEntryConfigService {
public:
    // Returns null if no config has this ID, and the first one if several do. A config outside its
    // time is returned too, so the caller has to check Enabled. Each successful call also raises
    // an impression event.
    Ref<GameTypeEntryConfig> GetConfig(GameTypeEntryTypes entryType) override {
        auto found = std::ranges::find(_configs, int(entryType), [](auto& config) { return config->ID; });
        if (found == _configs.end()) return nullptr;
        auto config = *found;
        RaiseDynamicEvent<DynamicImpressionEvent>(*config);
        return config;
    }
    void HandleAction(const Ref<GameTypeEntryConfig>& tapped) override {
        const auto config = tapped;  // a copy, because `tapped` may refer to an element of _configs
        std::erase(_configs, config);
        // A config with feature 0 is still removed above, but no click, action or conversion is
        // raised for it.
        if (config->FeatureId == 0) return;
        const Text triggers = Join(config->GameTrigger, ",");
        RaiseDynamicEvent<DynamicClickEvent>(*config, triggers);
        RaiseDynamicEvent<DynamicActionEvent>(*config, triggers);
        RaiseDynamicEvent<DynamicConversionEvent>(*config, triggers);
    }

private:
    static constexpr double CheckCooldownDuration = 30;  // seconds

    void Init() override {
        _connections += _rules->OnUpdate.Connect([this] { LoadConfigs(); });
        LoadConfigs();
    }
    void LoadConfigs() {
        // Inactive configs are loaded too, so that the timer can enable one when its start time
        // comes, without another load.
        _configs = _rules->GetAll(entryKind, /*onlyActive=*/false);
        // Has to precede the event, because its handlers read Enabled.
        UpdateEnabled();
        GameTypeEntryConfigEvent::Raise();
    }
    // Finds out which configs are enabled now, and does so again regularly while there are any. Returns true
    // if one has begun or ended.
    bool UpdateEnabled() {
        const DateTime now = Clock::Instance()->ServerTime();
        bool changed = false;
        for (auto& config : _configs) {
            // Both ends count: a config from 10:00 to 11:00 is enabled at exactly 11:00 and
            // disabled just after.
            const bool enabled = config->StartTime <= now && now <= config->EndTime;
            const bool wasEnabled = std::exchange(config->Enabled, enabled);
            // Collects the changes of the whole list, so an unchanged config doesn't hide an
            // earlier change.
            changed |= wasEnabled != enabled;
        }
        if (_configs.empty()) {
            _checkTimer = TickerTimeout();
        } else {
            // Each check arms the next one, so a begin or end can go unnoticed for about 30
            // seconds. A reload also starts this wait afresh.
            _checkTimer = TickerTimeout(CheckCooldownDuration, [this] {
                if (UpdateEnabled()) GameTypeEntryConfigEvent::Raise();
            });
        }
        return changed;
    }

    Service<IDynamicConfigService> _rules;
    std::vector<Ref<GameTypeEntryConfig>> _configs;
    TickerTimeout _checkTimer;
};

// Shows the banner of one entry. It asks for the config at the start and after each config event,
// so the banner follows both reloads and the timer.
class GameTypeEntryVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, GameTypeEntryVM, _entryType); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _bannerEnabled, _bannerMessage); }
    void OnStarted() override {
        _configChanges = DomainEvents::RegisterDomainEventHandler<GameTypeEntryConfigEvent>(
            [this](auto&) { ShowConfig(); });
        ShowConfig();
    }
    void OnDestroyed() override { _configChanges = {}; }
    void ShowConfig() {
        auto config = Service<IGameTypeEntryConfigService>()->GetConfig(_entryType);
        // Without a config the banner is turned off, and the message keeps its last value.
        _bannerEnabled.Set(config && config->Enabled);
        // The message is the key of a text, or the text itself.
        if (config) _bannerMessage.Set(LocalizableString{config->Message, config->Message}.Localize());
    }

    GameTypeEntryTypes _entryType{};
    Observable<bool> _bannerEnabled;
    Observable<Text> _bannerMessage;
    Connection _configChanges;
};

class RushHeaderScreenSizeVM final : public ScreenSizeVM {
public:
    static void Describe(PartFields& f) {
        ScreenSizeVM::Describe(f);
        PART_FIELDS(f, RushHeaderScreenSizeVM, _largeAspectLimit);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isLarge);
        ScreenSizeVM::Fields(binder);
    }
    void OnScreenResize() override {
        ScreenSizeVM::OnScreenResize();
        // A ratio equal to the limit doesn't count as large. With the limit left at 0, every
        // positive ratio does.
        _isLarge.Set(_aspectRatio > _largeAspectLimit);
    }

    float _largeAspectLimit = 0;
    Observable<bool> _isLarge;
};

}

// ---- Logos ----

void GameTypeLogoAnimation::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _startAnimation, _animationFinished);
}

namespace {

// The two lines of this logo grow from one end, and later shrink towards the other end.
class VadiRiveLogoAnimation final : public GameTypeLogoAnimation {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, VadiRiveLogoAnimation, _firstLine, _secondLine); }
    // Puts both lines back at their starting ends before the animation begins, because an earlier
    // run leaves them with the pivots and positions for shrinking.
    void StartAnimation() override {
        Place(*_firstLine, 0, {-226.1f, 10.7f});
        Place(*_secondLine, 1, {217.536f, 20.52002f});
        GameTypeLogoAnimation::StartAnimation();
    }

private:
    // The pivot is the point of the line that stays in place while its size changes: 0 is the left
    // end, 1 the right. The position is that of the pivot, so the two must change together or the
    // line would jump.
    static void Place(RectTransform& line, float pivot, Vec2 position) {
        line.pivot = Vec2{pivot, 0.5f};
        line.anchoredPosition = position;
    }
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _firstLineGrew, _secondLineGrew);
        GameTypeLogoAnimation::Fields(binder);
    }

    Weak<RectTransform> _firstLine, _secondLine;
    // The first line grows from its left end (pivot 0). With pivot 1 it then shrinks towards its
    // right end, and the second line does the reverse.
    Observable<Action<>> _firstLineGrew{[this] { Place(*_firstLine, 1, {22.80305f, -64.4483f}); }};
    Observable<Action<>> _secondLineGrew{[this] { Place(*_secondLine, 0, {-41.20578f, 46.0722f}); }};
};

}

void RegisterGameTypeViews() {
    REGISTER_PARTS(GameTypeEntryVM, GameTypeLogoAnimation, VadiRiveLogoAnimation, RushHeaderScreenSizeVM);
}

void RegisterGameTypeEntryService() {
    CommonServiceFactory::Register<IGameTypeEntryConfigService, GameTypeEntryConfigService>();
}

}
