/*
 * Fetches a file in ranged requests and keeps no progress besides the size of the file on the
 * disk. DownloadRawContentToFile reads that size before each request and appends the piece that
 * comes back, until the size reaches the whole. FetchRawContent hides lost connections from it by
 * repeating the request, so an empty answer can only mean a cancellation.
 */
#include "platform/network/raw_download.h"

#include <fstream>

#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "platform/network/network_service.h"

namespace Kindrel {

namespace fs = std::filesystem;

static constexpr uint64_t PieceSize = 1 << 20;  // bytes

// An error in creating the directory shows up as a stream that can't be opened. Flushing before
// the check also reports errors that buffered writing would hide, such as a full disk.
static bool WritePiece(const fs::path& file, ByteView bytes, bool append) {
    std::error_code ignored;
    fs::create_directories(file.parent_path(), ignored);
    std::ofstream stream(file, std::ios::binary | (append ? std::ios::app : std::ios::trunc));
    stream.write(AsChars(bytes).data(), std::streamsize(bytes.size()));
    return bool(stream.flush());
}

static uint64_t SizeOf(const fs::path& file) {
    std::error_code missing;
    const auto size = fs::file_size(file, missing);
    return missing ? 0 : size;
}

// Reads the size of the whole file from a header such as "bytes 0-1048575/5000000".
static uint64_t ParseWholeSize(std::string_view contentRange) {
    return ParseNumber<uint64_t>(
        contentRange.substr(std::min(contentRange.size(), contentRange.find('/') + 1)))
        .value_or(0);
}

// A count needs no reset: a request compares it with the value at its own start, so later requests
// aren't affected.
static int cancellationCount = 0;  // calls of CancelAllDownloads

void CancelAllDownloads() {
    ++cancellationCount;
}

Routine FetchRawContent(
    Engine::HttpRequest request, std::shared_ptr<std::optional<Engine::HttpResponse>> answer) {
    Service<NetworkService> network;
    SlowNetwork slowNetwork;
    const int countAtStart = cancellationCount;
    for (;;) {
        auto call = Engine::Http::Send(request);
        const bool timedOut =
            co_await TimeOutYieldInstruction(call, network->NetworkTimeoutSeconds, slowNetwork);
        if (countAtStart != cancellationCount) co_return;
        if (!timedOut) *answer = call.Result();
        // timedOut has to be tested first, because the answer is empty then.
        const bool isConnectionLost = timedOut || (*answer)->error == Engine::HttpError::Connection ||
            (*answer)->error == Engine::HttpError::Data || (*answer)->status == 503;
        if (!isConnectionLost) co_return;
        Log::Warn("We appear to be offline while getting raw content; reconnecting...",
            {{"url", request.url}, {"reason", timedOut ? "timed out" : (*answer)->message}});
        // Emptied so that a cancellation during the next attempt doesn't leave this failed answer
        // to the caller.
        answer->reset();
        // After a 503 the network can still count as connected, and without this pause the request
        // would be repeated at once.
        co_await RealSeconds(2);
        co_await Until([&] { return network->HasNetworkConnectivity(); });
    }
}

Routine DownloadRawContentToFile(std::string url, fs::path file, std::shared_ptr<Ref<Error>> failure) {
    DomainEvents::Raise(DownloadRawContentStartedDomainEvent{url});
    for (;;) {
        // With 1048576 bytes on the disk, the header is "bytes=1048576-2097151". Both ends are
        // inclusive, hence the - 1.
        const uint64_t downloadedSize = SizeOf(file);
        const auto piece = std::make_shared<std::optional<Engine::HttpResponse>>();
        co_await FetchRawContent(
            {.url = url,
                .headers = {{"Range",
                    Concat("bytes=", downloadedSize, "-", downloadedSize + PieceSize - 1)}}},
            piece);
        if (!*piece) {
            *failure = Errors::General::UserCancelledOperation;
            co_return;
        }
        const Engine::HttpResponse& answer = **piece;
        const bool isWhole = answer.status == 200;  // the server doesn't support pieces
        const bool wasComplete = answer.status == 416;   // the file was complete already
        if (!isWhole && !wasComplete && answer.status != 206) {
            *failure =
                answer.status == 404 ? Errors::General::EntityNotFound : Errors::General::InternalServerError;
            co_return;
        }
        // A 200 brings the file from its first byte, so it replaces what is on the disk, while a
        // 206 is appended.
        if (!wasComplete && !WritePiece(file, answer.body, !isWhole)) {
            *failure = Errors::General::InternalServerError;
            co_return;
        }
        const uint64_t size = SizeOf(file);
        // Of 5000000 bytes, the first piece gives a progress of about 0.21, and the fifth adds the
        // last 805696 and ends the loop.
        const uint64_t wholeSize =
            answer.status == 206 ? ParseWholeSize(answer.Header("content-range")) : size;
        const float progress = wholeSize ? float(double(size) / double(wholeSize)) : 1;
        DomainEvents::Raise(DownloadRawContentProgressEvent{url, int64_t(wholeSize), progress});
        if (size >= wholeSize) {
            DomainEvents::Raise(DownloadRawContentEndedDomainEvent{url, size});
            co_return;
        }
    }
}

}
