// Files of any size from any server, straight to the disk. They come in pieces, so that one that was broken off, even by the
// program's end, goes on where it stopped.
//
//   auto failure = std::make_shared<Ref<Error>>();
//   co_await DownloadRawContentToFile(url, file, failure);
#pragma once
#include "base/routine.h"
#include "engine/http.h"
#include "platform/foundation/error_row.h"

namespace Kindrel {

struct DownloadRawContentStartedDomainEvent {
    Text DownloadURL;
};
struct DownloadRawContentProgressEvent {
    Text DownloadURL;
    int64_t DownloadSizeInBytes = 0;
    float Progress = 0;  // 0 to 1
};
struct DownloadRawContentEndedDomainEvent {  // it is all there
    Text DownloadURL;
    uint64_t DownloadSizeInBytes = 0;
};

// Waits as long as there is no network. `failure` is none when the file is whole.
Routine DownloadRawContentToFile(
    std::string url, std::filesystem::path file, std::shared_ptr<Ref<Error>> failure);

// One request, sent until it is answered. None: all downloads have been cancelled.
Routine FetchRawContent(
    Engine::HttpRequest request, std::shared_ptr<std::optional<Engine::HttpResponse>> answer);

void CancelAllDownloads();  // each ends with UserCancelledOperation

}
