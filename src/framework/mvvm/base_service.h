// The base class of the client's services.
//
//   class IQuestService : public virtual IBaseService { … };          // in api/
//   class QuestService : public BaseService, public IQuestService {
//       void Init() override {
//           _connections.Clear();
//           _connections += DomainEvents::RegisterDomainEventHandler<…>(…);
//       }
//   };
//
// Init is called again after a soft restart, and when the player tries a failed start again. Only the soft
// restart raises a TeardownStartEvent. So Init must first end what the last Init has subscribed to. Otherwise
// the service would handle each event twice.
#pragma once
#include "base/answer.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/log.h"

namespace Harbix {

class IBaseService {
public:
    virtual ~IBaseService() = default;
    virtual void Initialize(Answer<> onInitCallback = nullptr) { (void)onInitCallback; }
    virtual bool IsInitialized() const { return false; }
};

class BaseService : public virtual IBaseService {
public:
    void Initialize(Answer<> onInitCallback = nullptr) override;
    bool IsInitialized() const override { return _isInitialized; }  // true as soon as Initialize is called

protected:
    virtual void Init() {}
    Answer<> OnInitCallback;  // to be called by the service when it is ready

    // Log entries that contain the name of the service's class.
    Text FileName() const;
    LogBuilder Log() const;
    LogInfoBuilder LogInfo() const;  // costs nothing while info entries are switched off

private:
    bool _isInitialized = false;
};

}
