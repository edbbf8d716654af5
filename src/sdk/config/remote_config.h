// What the maker may change in a released program: one document with a section for each package of the SDK, downloaded at
// the start, at most once an hour. What it said last is kept, and holds whenever there is no new one.
//
//   const RemoteSetting<float> heartbeatSeconds{"heartbeat/interval", "QD.Heartbeat.Interval", 15, 1, 60};
//   … heartbeatSeconds.Get()
//
// Our server's is content/server/sdk/config.json; the build tries what it sets.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "base/value.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

class RemoteSettingBase {
public:
    const std::string_view Path;  // in the document

    virtual void Read(const Value& document) const = 0;  // keeps what the document says of it, if anything
    virtual void Try(const Value& value) const = 0;  // throws for what a reader would replace
    // in the order in which they are declared, and read
    static const std::vector<const RemoteSettingBase*>& All();

    RemoteSettingBase(const RemoteSettingBase&) = delete;

protected:
    explicit RemoteSettingBase(std::string_view path);
    ~RemoteSettingBase() = default;
};

// An int, a float, a bool or a text. Main thread only, as the preferences are.
template <class T>
class RemoteSetting : public RemoteSettingBase {
public:
    // A value beyond the limits counts as the built-in one.
    RemoteSetting(std::string_view path, const char* preference, T builtIn,
        T least = std::numeric_limits<T>::lowest(), T most = std::numeric_limits<T>::max())
        : RemoteSettingBase(path), _preference(preference), _builtIn(builtIn), _least(least), _most(most) {}

    T Get() const;
    void Set(T value) const;
    void Read(const Value& document) const override;
    void Try(const Value& value) const override;

private:
    const char* _preference;
    T _builtIn, _least, _most;
};

class RemoteConfig : public IServiceBehaviour {
public:
    int Priority() const override { return 9000; }
    void Start() override;

    Signal<> OnLoaded;  // once a run: the values hold, new or kept

private:
    bool IsFresh() const;
    Routine Download();
    void Read(std::string_view body);

    Routines _routines;
};

}
