// The popups that offer more time or turns in gauntlets and arenas, and the service that opens them.
#include "modes/round_extension/register.h"

#include "base/culture.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/target_score_meter.h"
#include "match/core/api/game_modes.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/api/gauntlet_service.h"
#include "modes/api/round_extension_service.h"
#include "modes/arenas/star_meter.h"
#include "modes/round_extension/round_extension_popup.h"
#include "platform/foundation/api/ledger.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/ads/api/placement.h"

namespace Lexaro {

namespace {

// ---- Gauntlets ----

struct GauntletRoundExtensionEvent : RoundExtensionEvent {
    using RoundExtensionEvent::RoundExtensionEvent;
    // The prefix keeps the gauntlet's reports apart from those that arenas publish with the base
    // class.
    Text GetAnalyticsEventName() const override {
        return "gauntlet_" + RoundExtensionEvent::GetAnalyticsEventName();
    }
    Value::Map ToEventSpec() const override {
        return {{"game_type", GameType}, {"game_mode", GameMode},
            {"storefront_listing_id", StorefrontListingId}, {"boost_type", BoostType}};
    }
};

// The offer at the end of a gauntlet round. It shows the target score and how many points are
// still missing.
class GauntletRoundExtensionPopupContent final : public RoundExtensionPopupContent {
public:
    struct GauntletConfig : Config {
        // Created empty together with the config and filled by SetStoreFront. The popup shows this
        // same object, so SetStoreFront has to run before the popup opens.
        const Ref<TargetScoreMeterModel> MeterModel = Make<TargetScoreMeterModel>();

        GauntletConfig() : Config("GauntletRoundExtensionPopupContent", "popups/gauntlet.ab") {}
        void SetStoreFront(::Lexaro::GameType gameType, Ref<::Lexaro::GameDetailDto> dto) override {
            Config::SetStoreFront(gameType, dto);
            StoreFrontContext = StoreFrontContexts::OvertimeUpsell(gameType, GameMode::GAUNTLET);
            // The game must have a target score and at least one player. The first player's score
            // is the one that is measured.
            MeterModel->Hydrate(
                *GetParcelOrFail<TargetScoreDataParcel>(dto->Data), dto->Players.at(0)->Score);
        }
    };

    // The fields are set before the base method runs, because that one already requests the
    // listings and may close the popup. With a target of 300 and a score of 260, the missing score
    // is 40.
    void ProcessConfig() override {
        auto& meter = ConfigAs<GauntletConfig>().MeterModel;
        _meterModel.Set(meter);
        _missingScore.Set(meter->TargetScore - meter->Score);
        _purchaseTrigger.Set("gauntlet");
        RoundExtensionPopupContent::ProcessConfig();
    }
    void OnIntroComplete() override {
        RoundExtensionPopupContent::OnIntroComplete();
        // The tutorial is checked after the intro, when the popup stands still.
        Service<ITriggerService>()->CheckTrigger(FtueSequences::PUZZLE_PATH_OVERTIME_EXTRA_BOARD);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _meterModel, _missingScore);
        RoundExtensionPopupContent::Fields(binder);
    }
    Text ScreenName() const override { return "gauntlet"; }
    Text GetAdsPlacement() const override { return AdsPlacement::ROUND_EXTENSION_REWARDED_GAUNTLET; }
    // Without an active event, UpdatePurchaseAllowed blocks the purchase although the popup stays
    // open.
    bool IsEventRunning() const override { return Service<IGauntletService>()->HasActiveEvent(); }
    void SetInstrumentationData(TransactionInstrumentationData& data) const override {
        data.ReferenceType = LexaroReferenceTypes::GauntletReference;
        data.ItemCategory = "GauntletExtendGame";
    }
    // Uses the gauntlet's own event type, so that the report gets the prefixed name and the
    // shorter set of fields.
    void PublishOfferEvent(RoundExtensionEventName what, const PurchaseItemModel& listing) override {
        GauntletRoundExtensionEvent event(ConfigAs<Config>().GameType, GameMode::GAUNTLET);
        event.EventName = what;
        event.StorefrontListingId = listing.ListingId;
        event.BoostType = BoostName();
        Service<IDataEventService>()->Publish(event);
    }
    void OnExtendPlaySuccess(const Ref<PurchaseItemModel>& listing) override {
        // The base method stores the listing and accepts the offer. The tutorial for the first
        // bought extension is checked after that.
        RoundExtensionPopupContent::OnExtendPlaySuccess(listing);
        Service<ITriggerService>()->CheckTrigger(FtueSequences::PUZZLE_PATH_FIRST_OVERTIME_BOUGHT);
    }

    Observable<Ref<TargetScoreMeterModel>> _meterModel;
    Observable<int> _missingScore;
};

// ---- Arenas ----

class ArenaRoundExtensionPopupContent final : public RoundExtensionPopupContent {
public:
    struct ArenaConfig : Config {
        Ref<LexaroArenaModel> ArenaModel;  // null if the room isn't known
        Text RoomId;
        const int Bonus;  // points that the player gets at the end of the game

        explicit ArenaConfig(int bonus)
            : Config("ArenaRoundExtensionPopupContent", "popups/gamemodes.ab"), Bonus(bonus) {}
        // The order matters: the parcel gives the room, the room gives the arena, and the arena
        // may replace the storefront. Without a parcel, RoomId stays empty and StaleTime keeps the
        // value it had.
        void SetStoreFront(::Lexaro::GameType gameType, Ref<::Lexaro::GameDetailDto> dto) override {
            Config::SetStoreFront(gameType, dto);
            if (auto parcel = GetParcel<SitNGoDataParcel>(dto->Data)) {
                RoomId = parcel->RoomId;
                StaleTime = parcel->StaleTime;
            }
            ArenaModel = Service<ILexaroArenaService>()->GetRoomByID(RoomId);
            StoreFrontContext = StoreFrontContexts::OvertimeUpsell(gameType, GameMode::SIT_N_GO);
            if (ArenaModel) {
                // An arena's own storefront wins over the general one for this mode. An empty
                // override leaves the general one in place.
                StoreFrontContext = ArenaModel->OvertimeStorefrontOverride.OrIfEmpty(StoreFrontContext);
            }
        }
    };

    void ProcessConfig() override {
        _purchaseTrigger.Set("arena");
        // This meter is made for the popup alone, so adding the bonus to it doesn't touch the
        // score in the game.
        auto meter = Make<ArenaStarMeterModel>(*OfferConfig().GameDetailDto);
        // If the player declines the offer, the game ends and the bonus is added. It may be enough for the
        // next star.
        meter->Score += OfferConfig().Bonus;
        _meterModel.Set(meter);
        // The text names the score with the bonus included, so it has to be built after the
        // addition. A score of 40 with a bonus of 15 gives the numbers 55 and 15. Without a bonus,
        // the plain text needs no numbers.
        _message.Set(OfferConfig().Bonus > 0
                ? Format("OVERTIME_ARENA_BONUS"_text.Localize(), meter->Score, OfferConfig().Bonus)
                : "OVERTIME_ARENA_TEXT"_text.Localize());
        // The player may already own the prizes of the stars. They are added to the counters after the round.
        _counterHold = Service<IRewardService>()->HoldCounters();
        RoundExtensionPopupContent::ProcessConfig();
    }

private:
    Observable<Ref<ArenaStarMeterModel>> _meterModel;
    Observable<Text> _message;
    Connection _counterHold;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _meterModel, _message);
        RoundExtensionPopupContent::Fields(binder);
    }
    const ArenaConfig& OfferConfig() const { return ConfigAs<ArenaConfig>(); }
    Text ScreenName() const override { return "arena"; }
    Text GetAdsPlacement() const override { return AdsPlacement::ROUND_EXTENSION_REWARDED; }
    bool IsEventRunning() const override {
        // An unknown arena counts as running, so that missing data doesn't block the purchase.
        // Otherwise the server's time decides, not the clock of the device, and the moment of
        // FinalizedOn itself is already too late.
        return !OfferConfig().ArenaModel ||
            Clock::Instance()->ServerTime() < OfferConfig().ArenaModel->FinalizedOn;
    }
    void SetInstrumentationData(TransactionInstrumentationData& data) const override {
        data.ReferenceType = ReferenceType::SitAndGo;
        // Names the room, so that the purchase can be matched to the arena game it extends.
        data.ReferenceId = OfferConfig().RoomId;
        data.ItemCategory = "SitAndGoExtendGame";
    }
    void PublishOfferEvent(RoundExtensionEventName what, const PurchaseItemModel& listing) override {
        RoundExtensionEvent event(OfferConfig().GameType, GameMode::SIT_N_GO);
        event.EventName = what;
        event.StorefrontListingId = listing.ListingId;
        event.BoostType = BoostName();
        event.RoomId = OfferConfig().RoomId;
        // Tier 0 stands for an arena that isn't known.
        event.TierId = OfferConfig().ArenaModel ? OfferConfig().ArenaModel->TierId : 0;
        Service<IDataEventService>()->Publish(event);
    }
};

// Turns the mode of a finished round into the matching popup, and the popup's outcome into one
// answer.
class RoundExtensionService final : public BaseService, public IRoundExtensionService {
    // The popup's config holds `answer`. If the popup isn't shown, or closes without a purchase, the config
    // is destroyed, and `answer` gets null.
    void OfferExtension(
        const Ref<GameDetailDto>& game, int bonus, Answer<Ref<BoughtExtension>> answer) override {
        Ref<RoundExtensionPopupContent::Config> config;
        // The bonus matters just for arenas. A mode without extensions gets null at once, and no
        // popup opens.
        switch (GameModeExtensions::Extension(game->GameMode)) {
            case RoundExtensionKind::GAUNTLET:
                config = Make<GauntletRoundExtensionPopupContent::GauntletConfig>();
                break;
            case RoundExtensionKind::ARENA:
                config = Make<ArenaRoundExtensionPopupContent::ArenaConfig>(bonus);
                break;
            case RoundExtensionKind::NONE: return answer(nullptr);
        }
        // Fills the storefront context before the popup opens. The popup closes itself again if
        // that context is empty.
        config->SetStoreFront(game->GameType, game);
        // Moving `answer` has to wait until after the switch, where the NONE case still uses it.
        // From here on, the config owns it.
        config->ExtendCallback = [answer = std::move(answer)](
                                     Ref<RoundExtension> metadata, Ref<PurchaseItemModel> item) {
            // The caller gets both the extension, which tells how much time or how many turns to
            // add, and the listing it came from.
            auto bought = Make<BoughtExtension>();
            bought->Metadata = std::move(metadata);
            bought->Item = std::move(item);
            answer(bought);
        };
        Service<IPopupsService>()->OpenPopup(config);
    }
};

}

static void RegisterRoundExtension() {
    REGISTER_PARTS(GauntletRoundExtensionPopupContent, ArenaRoundExtensionPopupContent);
}

static void RegisterRoundExtensionServices() {
    CommonServiceFactory::Register<IRoundExtensionService, RoundExtensionService>();
}

const Feature RoundExtensionFeature{
    .parts = RegisterRoundExtension,
    .services = RegisterRoundExtensionServices,
};

}
