// Keeps the header's counters up to date, decides where the header is shown, and starts fly-ups.
#pragma once
#include <deque>

#include "engine/asset.h"
#include "framework/mvvm/of_player.h"
#include "framework/shell/api/reward_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class ILexaroProfileService;
class RewardFlyupVM;

// The asset that lists all commodities with a fly-up.
class RewardRepository final : public Asset {
public:
    std::vector<RewardCommodityConfig> Commodities;
    static void Describe(PartFields& f) { PART_FIELDS(f, RewardRepository, Commodities); }
};

struct HeaderOfPlayer {
    int _showCounter = 1, _previousShowCounter = 1;
    bool _isLocked = false;
    std::vector<Text> _previousLayers;  // the layers before SortingLayer, for RevertDisplayLayer
};

class RewardService : public BaseService, OfPlayer<HeaderOfPlayer>, public IRewardService, public Tracked {
public:
    Ref<::Lexaro::RewardHeaderModel> RewardHeaderModel() const override { return _header; }

    void FlyUp(const RewardConfig& config, Ref<Texture> texture) override;
    void CancelAll() override;
    void AddCommodity(
        const Text& commodityKey, RewardFlyUpTarget target, const Ref<AssetConfig>& prefab) override;
    RewardCommodityConfig* GetCommodityConfig(const Text& commodityKey) override;

    void UpdateHeader() override;
    void UpdateHeader(RewardFlyUpTarget type, int delta) override;
    void UpdateHeader(const Text& commodityKey, int delta) override;
    void SetLockState(bool locked) override;
    Connection HoldCounters() override;
    bool CanAfford(RewardFlyUpTarget type, int amount) const override;

    void IncrementShow() override { SetShowCounter(_showCounter + 1); }
    void DecrementShow() override { SetShowCounter(_showCounter - 1); }
    void SetShowTo0() override {
        _previousShowCounter = _showCounter;
        SetShowCounter(0);
    }
    void RevertShow() override { SetShowCounter(_previousShowCounter); }
    Text GetSortingLayer() const override { return _header->SortingLayer; }
    void SetDisplayLayer(const Text& layer) override;
    void RevertDisplayLayer() override;
    void EnableHeader(const Text& layer) override;
    void DisableHeader() override;
    void UpdateHeaderState(bool enabled) override;
    void ToggleLayer(bool value, const Text& layer) override;
    void ToggleAlternativeMode(bool value) override {
        _header->IsAlternativeMode = value;
        PublishHeader();
    }
    void ToggleClickable(bool value) override {
        _header->ClickEnabled = value;
        PublishHeader();
    }
    void ResetHeader() override;

private:
    // A reward that is flying to its counter.
    struct Flight {
        RewardFlyUpTarget target;
        int quantity;  // 0 when it has been added to the counter
        Action<> callback;
        Weak<RewardFlyupVM> view;
    };

    void Init() override;
    void PublishHeader();
    void SetShowCounter(int counter) {
        _showCounter = counter;
        PublishHeader();
    }
    void UpdateLevelProgress();  // sets the progress to the next level by the header's own Xp
    void TryUpdateHeader();  // copies the profile's values, unless the counters are locked or rewards fly
    int* FindCounter(RewardFlyUpTarget type) const;  // null if the header has no such counter

    bool LaunchFlyUp(const Text& key, int quantity, const RewardConfig& config, const Ref<Texture>& texture);
    // Adds the reward to its counter. Later calls for the same flight add nothing.
    void AddToCounter(Flight& flight) { UpdateHeader(flight.target, std::exchange(flight.quantity, 0)); }
    void EndFlight(Ref<Flight> flight);

    const Ref<::Lexaro::RewardHeaderModel> _header = Make<::Lexaro::RewardHeaderModel>();
    std::deque<RewardCommodityConfig> _commodityConfigs;
    std::vector<Ref<Flight>> _flights;
    int _holdCount = 0;  // how many connections of HoldCounters() exist
    Weak<Node> _toolbar;  // created when the header is first shown
    Service<ILexaroProfileService> _profile;
};

}
