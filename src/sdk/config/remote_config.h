// What the maker may change in a released program: one document with a section for each package of the SDK, downloaded at
// the start, at most once an hour. What it said last is kept, and holds whenever there is no new one.
//
//   const RemoteSetting<float> heartbeatSeconds{"heartbeat/interval", "QD.Heartbeat.Interval", 15, 1, 60};
//   SdkService<RemoteConfig>()->Register({&heartbeatSeconds});   // while the packages start
//   … heartbeatSeconds.Get()                                                            // whenever it is needed
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "base/value.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

class IRemoteSetting {
public:
    virtual ~IRemoteSetting() = default;
    virtual void Read(const Value& document) const = 0;  // keeps what the document says of it, if anything
};

// An int, a float, a bool or a text. Main thread only, as the preferences are.
template <class T>
class RemoteSetting : public IRemoteSetting {
public:
    // A value beyond the limits counts as the built-in one.
    constexpr RemoteSetting(const char* path, const char* preference, T builtIn, T least = std::numeric_limits<T>::lowest(),
                            T most = std::numeric_limits<T>::max())
        : _path(path), _preference(preference), _builtIn(builtIn), _least(least), _most(most) {}

    T Get() const;
    void Set(T value) const;
    void Read(const Value& document) const override;

private:
    const char* _path;
    const char* _preference;
    T _builtIn, _least, _most;
};

class RemoteConfig : public IServiceBehaviour {
public:
    int Priority() const override { return 9000; }
    void Register(std::initializer_list<const IRemoteSetting*> settings);  // they must last
    void Start() override;

    Signal<const Value&> OnDocument;  // a new one: for rules that no single setting can say
    Signal<> OnLoaded;                // once a run: the values hold, new or kept

private:
    bool IsFresh() const;
    Routine Download();
    void Read(std::string_view body);

    std::vector<const IRemoteSetting*> _settings;
    Routines _routines;
};

}
