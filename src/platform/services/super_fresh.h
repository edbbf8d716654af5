// A value of the server's that is asked for again when it has grown old. Whoever reads it never waits: he gets what is known, at
// first what was on the disk, and hears when there is news.
//
//   SuperFreshValue<ManifestResponse> _manifest{"manifest", [](const Text& version) { return Api::GetManifest().With("version", version); }};
#pragma once
#include "platform/foundation/clock.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/disk_based_cache.h"
#include "platform/services/api/records/client_storage.h"

namespace Kindrel {

template <class T>
class SuperFreshValue : public Tracked {
public:
    // the version that is known, so that the same need not come again
    using Request = Function<TypedRequest<T>(const Text& version)>;
    SuperFreshValue(const Text& name, Request request, TimeSpan staleThreshold = TimeSpan::FromMinutes(15))
        : _dataKey(name, 0),
          _envelopeKey(name + ".envelope", 0),
          _request(std::move(request)),
          _staleThreshold(staleThreshold) {}

    Signal<const T&> Updated;

    const Ref<T>& Value() {
        EnsureValue();
        return _value;
    }
    void EnsureValue() {
        if (!_value) Load();
        if (!_value || ApproximateAge() > _staleThreshold) UpdateNow();
    }
    void UpdateNow();
    bool IsLoading() const { return !_underWay.expired(); }
    Text AutoConfigGitHash() const { return _envelope->AutoConfigGitHash; }
    TimeSpan ApproximateAge() const {
        if (!_envelope->Received) return TimeSpan(std::numeric_limits<int64_t>::max());
        // it may lie ahead, as that clock did
        return (Clock::Instance()->DeviceTime() - *_envelope->Received).Duration();
    }

private:
    void Load() {
        _value = _cache->Get<Ref<T>>(_dataKey);
        if (auto envelope = _value ? _cache->Get<Ref<ValueEnvelope>>(_envelopeKey) : nullptr) {
            _envelope = envelope;
        }
    }

    const CacheKey _dataKey, _envelopeKey;
    Request _request;
    const TimeSpan _staleThreshold;
    Ref<T> _value;
    Ref<ValueEnvelope> _envelope = Make<ValueEnvelope>();
    std::weak_ptr<char> _underWay;  // gone with the request, also when that is dropped unanswered
    Service<DiskBasedCache> _cache;
};

template <class T>
void SuperFreshValue<T>::UpdateNow() {
    if (IsLoading()) return;
    auto underWay = std::make_shared<char>();
    _underWay = underWay;
    auto take = [self = Weak(this), underWay](const Ref<ResponseOf<T>>& answer) {
        if (!self || self->_underWay.lock() != underWay) return;
        self->_underWay.reset();
        const bool isSame =
            self->_value && !answer->Version.Empty() && answer->Version == self->_envelope->Version;
        if (!answer->IsSuccess || (!isSame && !answer->Data)) return;
        auto envelope = self->_envelope = Make<ValueEnvelope>();
        envelope->Version = answer->Version;
        envelope->Received = Clock::Instance()->DeviceTime();
        envelope->AutoConfigGitHash = answer->AutoConfigGitHash;
        // The data come first: they never count as newer than they are.
        if (!isSame) self->_cache->Set(self->_dataKey, self->_value = answer->Data);
        self->_cache->Set(self->_envelopeKey, envelope);
        if (!isSame) self->Updated.Raise(*self->_value);
    };
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(_request(_envelope->Version), std::move(take)));
}

}
