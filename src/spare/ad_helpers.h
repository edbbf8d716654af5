// What other companies' advert networks would need: the player's identity in their forms, what the network at hand tries next, and
// how smoothly the last frames were drawn.
#pragma once
#include "sdk/ads/auction.h"

namespace Harbix {

std::string ToBase32(ByteView bytes);       // both throw InvalidArgument for nothing, and for what is none
Bytes FromBase32(std::string_view text);    // in either case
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

// Of the last frames, as many as its window holds; those to come count as none.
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

}
