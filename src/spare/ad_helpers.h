// What other companies' advert networks would need: the player's identity in their forms, what the network at hand tries next, and
// how smoothly the last frames were drawn; and what screens and tools may ask about adverts.
#pragma once
#include "sdk/ads/auction.h"
#include "sdk/ads/supply.h"

namespace Harbix {

std::string ToBase32(ByteView bytes);  // both throw InvalidArgument for nothing, and for what is none
Bytes FromBase32(std::string_view text);  // in either case
bool IsValidEmailAddress(const Text& address);
std::string FormatEmailAddress(std::string_view address);  // one form for all spellings of a mailbox

// A unit's line items, in the order in which they are tried. Of two of one name the first stays.
class Waterfall {
public:
    Waterfall() = default;
    explicit Waterfall(const AdUnitForecast& unit);

    void AddLineItem(Ref<AdLineItem> item);
    Ref<AdLineItem> GetLineItem(const Text& id, const Text& network) const;  // null without one, as below
    Ref<AdLineItem> GetTopLineItem() const;
    Ref<AdLineItem> GetLineItemBelow(double mediatorCpm) const;
    const std::vector<Ref<AdLineItem>>& GetLineItems() const { return _items; }

private:
    std::vector<Ref<AdLineItem>> _items;
};

// The rate over the last frames, as many as its window holds; those to come count as none.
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

// All that the remote configuration says of how many there are of a kind, place by place.
struct SupplyOfPlace {
    Text Placement, Experience;  // "placement_store", and what the maker calls it
    AdsSupplyConfig Supply;
};
std::vector<SupplyOfPlace> AllSupplyConfigs(AdType type);

// A screen that is laid out anew for a banner.
enum class AdsLayout : int32_t {
    REGULAR = 0,
    TALL = 1,
    TABLET = 2,
    REGULAR_ADS = 3,
    TALL_ADS = 4,
    TABLET_ADS = 5
};
constexpr AdsLayout LayoutFor(bool hasBanner, bool isPortraitTall, bool isLargeDevice) {
    return AdsLayout((isPortraitTall ? 1 : isLargeDevice ? 2 : 0) + (hasBanner ? 3 : 0));
}

}
