// The server's computer opponents: which players they are, and of which kind.
#pragma once
#include "framework/mvvm/base_service.h"
#include "platform/foundation/api/enums/network_request_priority.h"
#include "rules/play/api/enums/bots.h"

namespace Lexaro {

struct TransportBot;

class IBotService : public virtual IBaseService {
public:
    virtual void Refresh(Answer<>, NetworkRequestPriority) = 0;
    virtual bool IsPracticeBot(int userId) const = 0;
    virtual bool IsComputer(int userId) const = 0;  // also true for bots that behave like people
    virtual bool IsAnyBotGameActive() const = 0;  // only counts games against practice bots

    // In the server's order.
    virtual std::vector<Ref<TransportBot>> GetManyBotsByIdentity(BotIdentity) const = 0;
    // The first one, or else a random one. Null if there is none.
    virtual Ref<TransportBot> GetSingleBotByIdentity(BotIdentity, bool returnFirst) const = 0;
};

}
