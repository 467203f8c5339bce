#pragma once

#include "content/DownloadsBaseManager.h"
#include "content/courses/CoursePacksManager.h"

/// The shots that bots know on holes whose row says that they come in packs. The bots find them among the assets, like all others.
class MonkeyDatabasesDownloadManager final : public DownloadsBaseManager<MonkeyDatabasesDownloadManager, CoursePacksManager> {
public:
    Names GetBundleNames(int envId, const Holes& holes = {}) const override;
};
