// The inbox, in which the server keeps rewards and messages until the player claims them. It raises an
// InboxUpdatedEvent when its entries have changed.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"

namespace Lexaro {

struct InboxModel;
struct InboxViewConfig;

class IInboxService : public virtual IBaseService {
public:
    using Items = std::vector<Ref<InboxModel>>;

    virtual Ref<InboxViewConfig> Config() const = 0;
    virtual Items GetInbox() = 0;
    // Asks the server, but without `force` only every 15 seconds. In between, it answers with the known
    // entries.
    virtual void Refresh(bool force, Answer<Items> callback = nullptr) = 0;
    // Makes the next Refresh() ask the server in any case.
    virtual void MarkDirtyCache() = 0;

    // These claim entries and show the rewards. They call back when the player has seen the rewards, or at
    // once if another claim is still running.
    virtual void Claim(const Text& inboxId, Answer<> callback) = 0;
    virtual void Claim(const Ref<InboxModel>& item, Answer<> callback) = 0;
    virtual void ClaimAll(const Items& items, Answer<> callback) = 0;
    virtual void ClaimAll(Answer<> callback) = 0;  // all except invitations and results of arenas

    virtual int Tickets() const = 0;
    virtual void GetTickets(Answer<HarbixResponse<int>> callback = nullptr) = 0;
    virtual void ClaimTickets(Answer<HarbixResponse<>> callback) = 0;

    virtual bool HasArenaItem() = 0;  // whether there is the result of an arena
    // The trophies from arenas that began between `start` and `end`, both included.
    virtual void GetArenaTrophies(bool allowCached, DateTime start, DateTime end, Answer<int> callback) = 0;
};

}
