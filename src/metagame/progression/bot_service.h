// Implements IBotService. The service is ready as soon as it has a list of bots: the one that is saved on
// this device, or else the server's answer, even if that is an error.
#pragma once
#include "metagame/api/bot_service.h"

namespace Lexaro {

class BotService : public BaseService, public IBotService, public Tracked {
public:
    void Refresh(Answer<> callback, NetworkRequestPriority priority) override;
    bool IsPracticeBot(int userId) const override;
    bool IsComputer(int userId) const override;
    bool IsAnyBotGameActive() const override;
    std::vector<Ref<TransportBot>> GetManyBotsByIdentity(BotIdentity identity) const override;
    Ref<TransportBot> GetSingleBotByIdentity(BotIdentity identity, bool returnFirst) const override;

private:
    void Init() override;

    std::vector<Ref<TransportBot>> _bots;
};

}
