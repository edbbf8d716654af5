// The base class of the client's services.
//
//   class IQuestService : public virtual IBaseService { … };          // in api/
//   class QuestService : public BaseService, public IQuestService {
//       void Init() override { _connections += DomainEvents::RegisterDomainEventHandler<…>(…); }
//   };
//
// Init is called again after a soft restart, and when the player tries a failed start again. Initialize ends
// the _connections before that, so that the service handles each event only once. What the constructor
// subscribes to must last, and belongs in another member, such as _lasting.
#pragma once
#include "base/answer.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/log.h"

namespace Harbix {

class IBaseService {
public:
    virtual ~IBaseService() = default;
    virtual void Initialize(Answer<> onInitCallback = nullptr) { (void)onInitCallback; }
    virtual bool IsInitialized() const { return false; }
};

// What an object has subscribed to since its last start. This is a virtual base, so that a service that
// derives from both BaseService and OfPlayer has one set of connections, which both of them end.
class Subscriber {
protected:
    Connections _connections;
};

class BaseService : public virtual IBaseService, protected virtual Subscriber {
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
