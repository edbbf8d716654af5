// What the server keeps for the player until he claims it. InboxUpdatedEvent tells of changes.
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
    // unless forced, the server is asked every 15 seconds at most
    virtual void Refresh(bool force, Answer<Items> callback = nullptr) = 0;
    // the next time it is asked in any case
    virtual void MarkDirtyCache() = 0;

    // They show what was won, and answer when that is over; at once while another claim runs.
    virtual void Claim(const Text& inboxId, Answer<> callback) = 0;
    virtual void Claim(const Ref<InboxModel>& item, Answer<> callback) = 0;
    virtual void ClaimAll(const Items& items, Answer<> callback) = 0;
    virtual void ClaimAll(Answer<> callback) = 0;  // but the results of tournaments

    virtual int Tickets() const = 0;
    virtual void GetTickets(Answer<HarbixResponse<int>> callback = nullptr) = 0;
    virtual void ClaimTickets(Answer<HarbixResponse<>> callback) = 0;

    virtual bool HasArenaItem() = 0;  // the result of a tournament
    // both ends count
    virtual void GetArenaTrophies(bool allowCached, DateTime start, DateTime end, Answer<int> callback) = 0;
};

}
