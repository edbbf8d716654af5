// Settings of the SDK's packages that can be changed in a released program. They are in one document with
// a section for each package. The program downloads it at the start, but at most once an hour, and saves
// the values. They are used until a new document comes.
//
//   const RemoteSetting<float> heartbeatSeconds{"heartbeat/interval", "QD.Heartbeat.Interval", 15, 1, 60};
//   … heartbeatSeconds.Get()
//
// The game server has its document in content/server/sdk/config.json. The build checks its values.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "base/value.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

class RemoteSettingBase {
public:
    const std::string_view Path;  // of the value in the document

    virtual void Read(const Value& document) const = 0;  // saves the document's value, if there is one
    // Throws FormatError if the setting can't use the value.
    virtual void CheckValue(const Value& value) const = 0;
    // All settings in the order of their declarations, in which they also read a document.
    static const std::vector<const RemoteSettingBase*>& All();

    RemoteSettingBase(const RemoteSettingBase&) = delete;

protected:
    explicit RemoteSettingBase(std::string_view path);
    ~RemoteSettingBase() = default;
};

// T is an int, a float, a bool or a Text. The values are saved in the preferences, so only the
// main thread may use them.
template <class T>
class RemoteSetting : public RemoteSettingBase {
public:
    // If the document has a value outside of the limits, the built-in one is used.
    RemoteSetting(std::string_view path, const char* preference, T defaultValue,
        T min = std::numeric_limits<T>::lowest(), T max = std::numeric_limits<T>::max())
        : RemoteSettingBase(path),
          _preference(preference),
          _defaultValue(defaultValue),
          _min(min),
          _max(max) {}

    T Get() const;
    void Set(T value) const;
    void Read(const Value& document) const override;
    void CheckValue(const Value& value) const override;

private:
    const char* _preference;
    T _defaultValue, _min, _max;
};

class RemoteConfig : public IServiceBehaviour {
public:
    int Priority() const override { return 9000; }
    void Start() override;

    // Raised once a run. If the download has failed, the old values are used.
    Signal<> OnLoaded;

private:
    bool IsFresh() const;
    Routine Download();
    void ApplyDocument(std::string_view body);

    Routines _routines;
};

}
