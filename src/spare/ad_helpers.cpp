/*
 * Helpers for advertising: Base32 text, email addresses in a uniform form, the choice of an ad by
 * price, a moving average of frame times, and the supply settings from the remote configuration. A
 * waterfall is filled from a forecast and then searched from front to back, so the order of its
 * items decides which one is found. The other helpers don't depend on it.
 */
#include "spare/ad_helpers.h"

#include <regex>

#include "base/unicode.h"
#include "sdk/ads/remote_ads.h"
#include "sdk/config/dynamic_config.h"
#include "sdk/core/service_factory.h"

namespace Harbix {

static constexpr std::string_view Letters32 = "ABCDEFGHIJKLMNOPQRSTUVWXYZ234567";

// Collects bits and writes a letter for every five. The byte 0x66 gives 01100, which is "M", and
// leaves 110. Filled up with zeros to 11000, this is "Y", and padding makes it "MY======".
std::string ToBase32(ByteView bytes) {
    if (bytes.empty()) throw InvalidArgument("input");
    std::string text;
    uint32_t held = 0;
    int bits = 0;
    for (auto byte : bytes) {
        held = held << 8 | uint32_t(byte);
        bits += 8;
        while (bits >= 5) {
            bits -= 5;
            text += Letters32[held >> bits & 31];
        }
    }
    if (bits > 0) text += Letters32[held << (5 - bits) & 31];
    // Rounds up to whole groups of eight letters for every five bytes: 1 to 5 bytes give 8
    // letters, 6 bytes give 16.
    text.resize((bytes.size() + 4) / 5 * 8, '=');
    return text;
}

Bytes FromBase32(std::string_view text) {
    if (text.empty()) throw InvalidArgument("input");
    Bytes bytes;
    uint32_t held = 0;
    int bits = 0;
    // Skips the padding at the end. If the text is nothing but padding, npos + 1 is 0 and the
    // result is empty. An equals sign between letters is refused below.
    for (char letter : text.substr(0, text.find_last_not_of('=') + 1)) {
        const bool isLower = letter >= 'a' && letter <= 'z';
        const size_t value = Letters32.find(isLower ? char(letter - 'a' + 'A') : letter);
        if (value == Letters32.npos) throw InvalidArgument("Character is not a Base32 character.");
        held = held << 5 | uint32_t(value);
        bits += 5;
        // Fewer than eight bits may remain at the end. They are the encoder's filling and are
        // dropped: "MY" holds ten bits, which make one byte.
        if (bits >= 8) {
            bits -= 8;
            bytes.push_back(Bytes::value_type(held >> bits & 255));
        }
    }
    return bytes;
}

bool IsValidEmailAddress(const Text& address) {
    // Static, because building the expression is slow and it never changes.
    static const std::regex form(
        R"(^(([\w-]+\.)+[\w-]+|([a-zA-Z]{1}|[\w-]{2,}))@((([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.)"
        R"(([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])){1}|([a-zA-Z]+[\w-]+\.)+[a-zA-Z]{2,4})$)");
    return !address.Empty() && std::regex_match(address.Str(), form);
}

std::string FormatEmailAddress(std::string_view address) {
    std::string plain = ToLower(address);
    std::erase_if(plain, [](char c) { return c == ' ' || c == '\t'; });
    if (plain.find("@gmail.com") == plain.npos) return plain;
    // This provider ignores dots in the name, and everything after a plus sign.
    const size_t at = plain.find('@');
    // The dots go first, then everything from the plus sign: "Jo.Hn+news" before the at sign ends
    // up as "john". Without a plus sign, find returns npos and substr keeps the whole name.
    std::string name = plain.substr(0, at);
    std::erase(name, '.');
    return name.substr(0, name.find('+')) + plain.substr(at);
}

Waterfall::Waterfall(const AdUnitForecast& unit) {
    for (auto& item : unit.lineItems) AddLineItem(item);
}

void Waterfall::AddLineItem(Ref<AdLineItem> item) {
    // An item with a known pair of id and network is ignored, so the first one stays and keeps its
    // place.
    if (!GetLineItem(item->networkLineItemId, item->networkName)) _items.push_back(std::move(item));
}

// Returns the first item that fits, or null if there is none.
template <class F>
static Ref<AdLineItem> First(const std::vector<Ref<AdLineItem>>& items, F fits) {
    const auto found = std::ranges::find_if(items, fits);
    return found == items.end() ? nullptr : *found;
}

Ref<AdLineItem> Waterfall::GetLineItem(const Text& id, const Text& network) const {
    return First(
        _items, [&](auto& item) { return item->networkLineItemId == id && item->networkName == network; });
}
Ref<AdLineItem> Waterfall::GetTopLineItem() const {
    return First(_items, [](auto& item) { return !item->isAdvancedBidding; });
}
// The limit itself is excluded. With prices of 5, 2 and 1 in this order, a limit of 2 finds the
// item with 1.
Ref<AdLineItem> Waterfall::GetLineItemBelow(double mediatorCpm) const {
    return First(
        _items, [=](auto& item) { return !item->isAdvancedBidding && item->mediatorCpm < mediatorCpm; });
}

// The times form a ring. The newest one replaces the oldest, and the sum changes by their
// difference, so no frame has to add up the whole ring.
void MovingAverageFpsRecorder::OnFrame(float seconds) {
    _index = (_index + 1) % _times.size();
    _sum += seconds - _times[_index];
    _times[_index] = seconds;
}

std::vector<SupplyOfPlace> AllSupplyConfigs(AdType type) {
    std::vector<SupplyOfPlace> all;
    const auto properties =
        Corvane::SdkService<Corvane::DynamicRemoteConfig>()->GetConfigType(RemoteAds::SupplyType);
    for (auto& property : properties.GetAllConfigProperties("properties", {RemoteAds::TagOf(type)})) {
        const auto place = std::ranges::find_if(
            property->tags, [](auto& tag) { return tag.View().starts_with("placement"); });
        // A property without a placement tag is kept, with an empty text as its place.
        all.push_back({place == property->tags.end() ? Text() : *place, property->description,
            AdsSupplyConfig::Parse(property->value)});
    }
    return all;
}

}
