// What the client's services derive from.
//
//   class IQuestService : public virtual IBaseService { … };          // in api/
//   class QuestService : public BaseService, public IQuestService {
//       void Init() override { _connections += DomainEvents::RegisterDomainEventHandler<…>(…); }
//   };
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
    // May come again: after a soft restart the services start anew.
    void Initialize(Answer<> onInitCallback = nullptr) override;
    bool IsInitialized() const override { return _isInitialized; }  // it has begun to be

protected:
    virtual void Init() {}
    Answer<> OnInitCallback;  // the service calls it once it is ready

    // Entries with the service's own name.
    Text FileName() const;
    LogBuilder Log() const;
    LogInfoBuilder LogInfo() const;  // costs nothing while info is off

private:
    bool _isInitialized = false;
};

}
