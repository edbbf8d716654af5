/*
 * Fetches a URL into memory as a coroutine and reports through the shared RawContent. A failure
 * ends the routine early, so Data and Hash stay untouched and no ended event follows the started
 * one.
 */
#include "spare/raw_content.h"

#include "base/strings.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"

namespace Kindrel {

Routine DownloadRawContent(std::string url, std::shared_ptr<RawContent> content) {
    DomainEvents::Raise(DownloadRawContentStartedDomainEvent{url});
    const auto answer = std::make_shared<std::optional<Engine::HttpResponse>>();
    co_await FetchRawContent({.url = url}, answer);
    // No response at all counts as a cancellation.
    if (!*answer) {
        content->Failure = Errors::General::UserCancelledOperation;
    } else if ((*answer)->status == 403) {
        content->Failure = Errors::General::Unauthorized;
    } else if ((*answer)->status >= 500) {
        content->Failure = Errors::General::InternalServerError;
    }
    if (content->Failure) co_return;
    if (const auto hash = (*answer)->Header("etag"); !hash.empty()) content->Hash = Replace(hash, "\"", "");
    content->Data = std::move((*answer)->body);
    // The body has been moved, so its size comes from content->Data.
    DomainEvents::Raise(DownloadRawContentEndedDomainEvent{url, content->Data.size()});
}

}
