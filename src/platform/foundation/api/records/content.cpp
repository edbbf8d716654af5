/*
 * Defines the field tables of content packages, of the answer that lists them and of the branches.
 */
#include "platform/foundation/api/records/content.h"

namespace Kindrel {

// Numbers 1 to 13 are taken, so a new field needs another one.
RECORD(ContentItem, Item = 1, Url = 2, Metadata = 3, ThumbnailSmallUrl = 4, ThumbnailMediumUrl = 5, ThumbnailLargeUrl = 6,
    TimeStamp = 7, ContentSizeBytes = 8, IsBundledWithClient = 9, Id = 10, IsZipped = 11, Dependencies = 12, ContentHash = 13);
RECORD(GetContentResponse, Content = 1, Version = 2, GameVersion = 3, EnableCriticalPackages = 4, EnableDownloadConfirmation = 5,
    HandlesNonZippedContent = 6, Branch = 7);
RECORD(ListBranchesResponse, Branches = 1);

}
