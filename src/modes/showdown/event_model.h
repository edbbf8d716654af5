// A showdown event: a window of time in which players enter knock-out tournaments.
#pragma once
#include "framework/shell/event_branding.h"
#include "framework/shell/timer_model.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/records/costs.h"
#include "modes/api/records/showdown.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

// The asset context of a tournament. Its assets are unloaded together when the tournament ends.
inline constexpr std::string_view ShowdownAssets = "Showdown";

inline constexpr const char* SHOWDOWN_BUNDLE = "gamemodes/showdown.ab";
inline constexpr const char* SHOWDOWN_POPUPS_BUNDLE = "popups/showdown.ab";

// The server's clock, which all dates of a showdown refer to.
inline DateTime ShowdownNow() {
    return Clock::Instance()->ServerTime();
}

// An event as the server has described it. A tournament keeps the description with which it began, even if a
// newer one arrives.
struct ShowdownEventModel : ShowdownEventResponse {
    const Ref<::Harbix::TimerModel> TimerModel = Make<::Harbix::TimerModel>(StartTime, EndTime);

    explicit ShowdownEventModel(const ShowdownEventResponse& event) : ShowdownEventResponse(event) {}
    bool IsLive() const { return StartTime <= ShowdownNow() && ShowdownNow() < EndTime; }
    const ShowdownRoundDto* Round(int index) const {
        return size_t(index) < Rounds.size() ? Rounds[size_t(index)].Get() : nullptr;
    }
};

// The keys of ShowdownDLCData::DynamicData.
enum class ShowdownKeys : int32_t {
    LobbyGraphicAssetsPrefab,
    LobbyBackgroundMusic,
    LobbyLogo,
    CarouselCardBg,
    CarouselCardChin,
    CarouselCardDropShadowColor,
    HomeLobbyBackgroundColor
};

// The pictures, colours and music of an event. The server names the asset that contains them.
class ShowdownDLCData final : public DLCDataCommon {
public:
    static void Describe(PartFields& f);
    std::map<Key, AssetConfig> DynamicData() const override;

private:
    AssetConfig _lobbyGraphicAssets, _lobbyBackgroundMusic, _lobbyLogo;
    AssetConfig _carouselCardBg, _carouselCardChin, _carouselCardDropShadowColor, _homeLobbyBackgroundColor;
};

}
