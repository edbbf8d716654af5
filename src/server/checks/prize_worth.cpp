#include "server/checks/prize_worth.h"

namespace Lexaro::Server {

Quantities ReadQuantities(const Value& prizes) {
    Quantities quantities;
    if (prizes.Is<Value::Map>()) {
        for (auto& [commodity, quantity] : prizes.As<Value::Map>())
            quantities[commodity] += quantity.To<double>();
    } else if (prizes.Is<Value::List>()) {
        for (auto& prize : prizes.As<Value::List>()) {
            const Value& quantity = prize["Quantity"].None() ? prize["Amount"] : prize["Quantity"];
            const Text commodity = prize["CommodityKey"].ToText();
            if (!commodity.Empty() && !quantity.None()) quantities[commodity] += quantity.To<double>();
        }
    }
    return quantities;
}

// What one piece is worth in coins, roughly. The prices of the store would be more exact, but a chest that is on
// sale for a week is no lower prize.
static const std::map<Text, double> Coins = {{"Coins", 1}, {"Gems", 25}, {"Tickets", 125},
    {"CardPack.Bronze", 150}, {"CardPack.Silver", 450}, {"CardPack.Gold", 900}, {"CardPack.Diamond", 2000},
    {"PrizeBox.Wood", 500}, {"PrizeBox.Silver", 1200}, {"PrizeBox.Gold", 3500}};

std::optional<double> WorthOf(const Quantities& prizes) {
    double coins = 0;
    for (auto& [commodity, quantity] : prizes) {
        const auto worth = Coins.find(commodity);
        if (worth == Coins.end()) return std::nullopt;
        coins += quantity * worth->second;
    }
    return coins;
}

bool AreWorthLess(const Quantities& prizes, const Quantities& others) {
    static constexpr double ClearlyLess = 0.8;
    // What both contain doesn't matter, so it can also be something that the store doesn't sell.
    Quantities more = prizes, less = others;
    for (auto& [commodity, quantity] : more) {
        const auto other = less.find(commodity);
        if (other == less.end()) continue;
        // Trophies can't be bought. A place with more of them can still have the lower prize.
        const bool isUnknown = !Coins.contains(commodity);
        const double common =
            isUnknown ? std::max(quantity, other->second) : std::min(quantity, other->second);
        quantity -= common;
        other->second -= common;
    }
    std::erase_if(more, [](auto& line) { return line.second <= 0; });
    std::erase_if(less, [&](auto& line) { return line.second <= 0 || !Coins.contains(line.first); });
    if (more.empty()) return !less.empty();
    const auto worth = WorthOf(more), otherWorth = WorthOf(less);
    return worth && otherWorth && *worth < *otherWorth * ClearlyLess;
}

}
