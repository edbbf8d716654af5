// Follows links to places in the client, one after the other.
#pragma once
#include "base/value.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "platform/games/api/deep_link_route.h"

namespace Lexaro {

struct DeepLinkActivatedDomainEvent {
    Ref<DeepLinkRoute> Route;
};
struct DeepLinkProcessedEvent {
    Ref<DeepLinkRoute> Route;
};

class IDeepLinkService : public virtual IBaseService {
public:
    // Links wait while the service is paused, as it is at first.
    virtual void SetPaused(bool paused) = 0;
    virtual bool HasPending() const = 0;  // whether a link is waiting or being followed
    virtual Ref<DeepLinkRoute> GetDeepLink() = 0;  // the current link; null if it has no arguments left
    virtual Ref<DeepLinkRoute> PeekQueue() const = 0;  // the next link, or null
    virtual void Remove(const DeepLinkRoute& link) = 0;  // called by code that follows the link itself
    // Returns the link that has led the player to the game, for analytics. Each link is returned only once.
    virtual Value::Map ConsumeReferrer() = 0;

    // Goes to a place in the client: GenerateDeepLink(TopLevelRoute::GAME, gameId, "CHAT")
    template <class... Parts>
    Ref<DeepLinkRoute> GenerateDeepLink(const Parts&... parts) {
        return Activate(FormatDeepLink(/*trackingId=*/nullptr, parts...), /*isNative=*/false);
    }
    template <class... Parts>
    static Text FormatDeepLink(const Text& trackingId, const Parts&... parts) {
        std::string link;
        auto append = [&link](const auto& part) {
            link += link.empty() ? "" : "/";
            link += FormatPart(part);
        };
        (append(parts), ...);
        return trackingId.Empty() ? link : link + "?tps_id=" + trackingId.Str();
    }

protected:
    virtual Ref<DeepLinkRoute> Activate(const Text& route, bool isNative) = 0;

private:
    template <class P>
    static std::string FormatPart(const P& part) {
        if constexpr (NamedEnum<P>) {
            return EnumName(part).Str();
        } else {
            return Concat(part);
        }
    }
};

}
