// Helpers for adverts. Advert networks need the player's email address in one form, the line items to try
// next and the frame rate. Screens and tools need layouts and settings.
#pragma once
#include "sdk/ads/auction.h"
#include "sdk/ads/supply.h"

namespace Harbix {

// Both throw InvalidArgument if the input is empty. FromBase32 ignores the case, and also throws if there is
// a character that isn't Base32.
std::string ToBase32(ByteView bytes);
Bytes FromBase32(std::string_view text);
bool IsValidEmailAddress(const Text& address);
// Returns the same text for all spellings of an address that belong to the same mailbox.
std::string FormatEmailAddress(std::string_view address);

// The line items of an advert unit, in the order in which they are tried. There is only one for each id and
// network: the first that was added.
class Waterfall {
public:
    Waterfall() = default;
    explicit Waterfall(const AdUnitForecast& unit);

    void AddLineItem(Ref<AdLineItem> item);
    // These return null if no line item matches.
    Ref<AdLineItem> GetLineItem(const Text& id, const Text& network) const;
    Ref<AdLineItem> GetTopLineItem() const;
    Ref<AdLineItem> GetLineItemBelow(double mediatorCpm) const;
    const std::vector<Ref<AdLineItem>>& GetLineItems() const { return _items; }

private:
    std::vector<Ref<AdLineItem>> _items;
};

// Measures the frame rate over the last frames. Until there have been `frames` of them, it is too high,
// because the missing ones count as 0 seconds.
class MovingAverageFpsRecorder {
public:
    explicit MovingAverageFpsRecorder(int frames) : _times(size_t(std::max(frames, 1))) {}
    void OnFrame(float seconds);
    float Fps() const { return float(_times.size()) / _sum; }

private:
    std::vector<float> _times;
    float _sum = 0;
    size_t _index = 0;
};

// How many adverts of a type a place may show, as set in the remote configuration.
struct SupplyOfPlace {
    Text Placement;   // a tag such as "placement_store"
    Text Experience;  // the description in the remote configuration
    AdsSupplyConfig Supply;
};
std::vector<SupplyOfPlace> AllSupplyConfigs(AdType type);

// The layouts of a screen. Those with ADS leave room for a banner.
enum class AdsLayout : int32_t {
    REGULAR = 0,
    TALL = 1,
    TABLET = 2,
    REGULAR_ADS = 3,
    TALL_ADS = 4,
    TABLET_ADS = 5
};
constexpr AdsLayout LayoutFor(bool hasBanner, bool isPortraitTall, bool isLargeDevice) {
    int layout = 0;
    if (isPortraitTall) {
        layout = 1;
    } else if (isLargeDevice) {
        layout = 2;
    }
    return AdsLayout(layout + (hasBanner ? 3 : 0));
}

}
