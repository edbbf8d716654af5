// A value from the server that is requested again when it is too old. Value() never waits for the server: it
// returns what is known, at first the copy on the disk. Updated is raised when a new value has arrived.
//
//   SuperFreshValue<BuffsManifest> _manifest{
//       "manifest", [](const Text& version) { return Api::GetBuffsManifest().With("version", version); }};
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
    // Makes the request. `version` belongs to the known value, so that the server needn't send the same
    // again.
    using RequestMaker = Function<TypedRequest<T>(const Text& version)>;
    SuperFreshValue(
        const Text& name, RequestMaker makeRequest, TimeSpan staleThreshold = TimeSpan::FromMinutes(15))
        : _dataKey(name, 0),
          _envelopeKey(name + ".envelope", 0),
          _makeRequest(std::move(makeRequest)),
          _staleThreshold(staleThreshold) {}

    Signal<const T&> Updated;

    const Ref<T>& Value() {
        EnsureValue();
        return _value;
    }
    void EnsureValue() {
        if (!_value) LoadFromCache();
        if (!_value || ApproximateAge() > _staleThreshold) UpdateNow();
    }
    void UpdateNow();
    bool IsLoading() const { return !_requestToken.expired(); }
    Text AutoConfigGitHash() const { return _envelope->AutoConfigGitHash; }
    TimeSpan ApproximateAge() const {
        if (!_envelope->Received) return TimeSpan(std::numeric_limits<int64_t>::max());
        // If the device's clock was changed, the date may lie in the future.
        return (Clock::Instance()->DeviceTime() - *_envelope->Received).Duration();
    }

private:
    void LoadFromCache() {
        _value = _cache->Get<Ref<T>>(_dataKey);
        if (auto envelope = _value ? _cache->Get<Ref<ValueEnvelope>>(_envelopeKey) : nullptr) {
            _envelope = envelope;
        }
    }

    const CacheKey _dataKey, _envelopeKey;
    RequestMaker _makeRequest;
    const TimeSpan _staleThreshold;
    Ref<T> _value;
    Ref<ValueEnvelope> _envelope = Make<ValueEnvelope>();
    // Expires when the request ends, even if it gets no answer: only the request's callback owns it.
    std::weak_ptr<char> _requestToken;
    Service<DiskBasedCache> _cache;
};

template <class T>
void SuperFreshValue<T>::UpdateNow() {
    if (IsLoading()) return;
    auto requestToken = std::make_shared<char>();
    _requestToken = requestToken;
    auto onAnswer = [self = Weak(this), requestToken](const Ref<ResponseOf<T>>& answer) {
        if (!self || self->_requestToken.lock() != requestToken) return;
        self->_requestToken.reset();
        const bool isUnchanged =
            self->_value && !answer->Version.Empty() && answer->Version == self->_envelope->Version;
        if (!answer->IsSuccess || (!isUnchanged && !answer->Data)) return;
        self->_envelope = Make<ValueEnvelope>();
        auto envelope = self->_envelope;
        envelope->Version = answer->Version;
        envelope->Received = Clock::Instance()->DeviceTime();
        envelope->AutoConfigGitHash = answer->AutoConfigGitHash;
        // Saves the data before the envelope, so that old data never counts as new.
        if (!isUnchanged) {
            self->_value = answer->Data;
            self->_cache->Set(self->_dataKey, self->_value);
        }
        self->_cache->Set(self->_envelopeKey, envelope);
        if (!isUnchanged) self->Updated.Raise(*self->_value);
    };
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(_makeRequest(_envelope->Version), std::move(onAnswer)));
}

}
