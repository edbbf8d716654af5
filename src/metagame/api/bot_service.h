#pragma once
#include "framework/mvvm/base_service.h"
#include "platform/foundation/api/enums/network_request_priority.h"
#include "rules/play/api/enums/bots.h"

namespace Lexaro {

struct TransportBot;

// Which players are the server's computer opponents, and of which kind.
class IBotService : public virtual IBaseService {
public:
    virtual void Refresh(Answer<>, NetworkRequestPriority) = 0;
    virtual bool IsPracticeBot(int userId) const = 0;
    virtual bool IsComputer(int userId) const = 0;  // also one who behaves like a person
    virtual bool IsAnyBotGameActive() const = 0;  // against a practice bot

    // in the server's order
    virtual std::vector<Ref<TransportBot>> GetManyBotsByIdentity(BotIdentity) const = 0;
    // or any; null without one
    virtual Ref<TransportBot> GetSingleBotByIdentity(BotIdentity, bool returnFirst) const = 0;
};

}
