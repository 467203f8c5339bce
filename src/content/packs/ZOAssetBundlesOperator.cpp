#include "content/packs/ZOAssetBundlesOperator.h"

#include <algorithm>
#include <set>
#include <utility>

#include "content/packs/Pack.h"
#include "content/packs/ZOAssetBundlesCaching.h"
#include "content/packs/ZOAssetBundlesWorker.h"
#include "engine/data/Expect.h"
#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/Files.h"
#include "engine/time/Clocks.h"
#include "engine/web/Http.h"

using Corvalen::ZOAssetBundles::ZOAssetBundlesOperator;
REGISTER(ZOAssetBundlesOperator) {
    FIELDS(SimultaneousDownloads, UnloadThreshold, OfflineModeIsEnabled);
}

namespace Corvalen::ZOAssetBundles {

namespace Caching = ZOAssetBundlesCaching;
using enum LowLevelOperationType;

namespace {

constexpr float longestQueue = 25, longestSizeRequest = 10;  // seconds
constexpr const char* unfinished = "_tmp";                   // such files go away when the game starts

Ref<ZOAssetBundlesOperator> instance;

}  // namespace

ZOAssetBundlesOperator* ZOAssetBundlesOperator::Instance() {
    return instance.Get();
}

void ZOAssetBundlesOperator::OnWake() {
    instance = this;
    Caching::isInUse = [self = instance](const std::string& category, const std::string& bundle) {
        return self && self->GetLoaded(category, bundle) != nullptr;
    };
    Caching::gaveWay = [self = instance](const std::string& category, const std::string& bundle) {
        if (ZOAssetBundlesWorker* worker = self ? self->WorkerOf(category) : nullptr) worker->OnOperatorBundleGaveWay(bundle);
    };
}

void ZOAssetBundlesOperator::OnFrame() {
    RetryManifests();
}

void ZOAssetBundlesOperator::OnFocus(bool focused) {
    if (!focused) Caching::OnLostFocus();
}

// Categories

void ZOAssetBundlesOperator::Subscribe(ZOAssetBundlesWorker& worker, const std::string& absolutePath) {
    const std::string category = absolutePath.substr(absolutePath.rfind('/') + 1);
    Expect(Caching::GetBundlePath(category, category).has_value(), "a category of content packs can't be named " + category);
    CategoryDataHolder& data = categories[category];
    Expect(!data.worker, "two managers have the category of content packs " + category);
    data.worker = &worker;
    data.absolutePath = absolutePath;
    SetupManifest(category);
}

void ZOAssetBundlesOperator::Unsubscribe(const ZOAssetBundlesWorker& worker) {
    for (auto& [name, data] : categories)
        if (data.worker == &worker) data.worker = nullptr;
}

void ZOAssetBundlesOperator::SetupManifest(const std::string& category, bool cleanInUseBundles) {
    CategoryDataHolder* data = Find(category);
    if (!data || !data->worker) return;
    data->cleanInUseBundles |= cleanInUseBundles;
    Announce(*data);
    if (data->isAsking)
        data->isAskedAgain = true;
    else
        Start(WaitForLoadedManifest(category));
}

void ZOAssetBundlesOperator::RefreshAllManifests(bool cleanInUseBundles, bool onlyIfLocalBundlesAreLoadedForOfflineMode) {
    const auto isOffline = [](const auto& category) { return category.second.isReady && category.second.isOffline; };
    if (onlyIfLocalBundlesAreLoadedForOfflineMode && std::ranges::none_of(categories, isOffline)) return;
    for (const auto& [category, data] : categories) SetupManifest(category, cleanInUseBundles);
}

void ZOAssetBundlesOperator::RetryManifests() {
    // Without a word to the worker, which goes on with what it has: there may be no answer for a long time.
    for (const auto& [category, data] : categories)
        if (!data.isAsking && data.retryAt > 0 && RealTime::Now() >= data.retryAt) Start(WaitForLoadedManifest(category));
}

void ZOAssetBundlesOperator::Announce(CategoryDataHolder& data) {
    data.isReady = false;
    if (!std::exchange(data.isAnnounced, true) && data.worker) data.worker->OnOperatorManifestStarted();
}

Routine ZOAssetBundlesOperator::WaitForLoadedManifest(std::string category) {
    CategoryDataHolder& data = *Find(category);  // stays where it is for good
    data.isAsking = true;
    const auto fresh = std::make_shared<std::shared_ptr<const CategoryManifest>>();
    do {
        data.isAskedAgain = false;
        Routine fetch = FetchManifest(category, fresh);
        co_await fetch;
        if (*fresh) Announce(data);
        // What runs in the category still counts on the manifest that was.
        const auto isOfCategory = [&category](const Operation& operation) { return operation->category == category; };
        while (!data.isReady && std::ranges::any_of(operations, isOfCategory)) co_await NextFrame();
    } while (data.isAskedAgain);
    data.isAsking = false;
    TakeManifest(category, *fresh);
}

Routine ZOAssetBundlesOperator::FetchManifest(std::string category, std::shared_ptr<std::shared_ptr<const CategoryManifest>> result) {
    CategoryDataHolder& data = *Find(category);
    result->reset();
    if (!data.isCacheRead) data.isCacheRead = Caching::Initialize(category);
    if (!data.isCacheRead) {
        co_await NextFrame();
        co_return;
    }
    const std::string path = *Caching::GetBundlePath(category, category);
    const auto failure = std::make_shared<Reason>();
    const auto opened = std::make_shared<std::shared_ptr<const Pack>>();
    Routine fetch = Fetch(data.absolutePath + "/" + category, path + unfinished, nullptr, failure);
    co_await fetch;
    if (!*failure) {
        Routine open = Open(path + unfinished, opened);
        co_await open;
        if (*opened) *result = CategoryManifest::Read(**opened);
        // The earlier one stays until there is a whole one; without room for it, this run can do without a copy.
        if (*result) Files::Move(path + unfinished, path);
    }
    Files::Delete(path + unfinished);
    if (*result || data.Manifest || !Files::Exists(path)) co_return;
    Routine open = Open(path, opened);
    co_await open;
    if (*opened) data.Manifest = CategoryManifest::Read(**opened);
}

void ZOAssetBundlesOperator::TakeManifest(const std::string& category, std::shared_ptr<const CategoryManifest> fresh) {
    CategoryDataHolder& data = *Find(category);
    data.isOffline = !fresh;
    data.retryDelay = data.isOffline ? std::clamp(2 * data.retryDelay, firstRetry, longestRetry) : 0;
    data.retryAt = data.isOffline ? RealTime::Now() + data.retryDelay : 0;
    if (data.isReady) return;  // it went on with what it had, and still does
    if (fresh) data.Manifest = std::move(fresh);
    data.isReady = data.Manifest && (!data.isOffline || OfflineModeIsEnabled);
    data.isAnnounced = false;
    if (!data.worker) return;
    if (data.isReady && std::exchange(data.cleanInUseBundles, false)) UnloadChangedInUseBundles(category);
    if (data.isReady)
        data.worker->OnOperatorManifestCompleted();
    else
        data.worker->OnOperatorManifestFailed();
}

void ZOAssetBundlesOperator::UnloadChangedInUseBundles(const std::string& category) {
    const CategoryManifest& manifest = *GetManifest(category);
    std::set<std::string> changed;
    const auto hasChanged = [&](const std::string& bundle) {
        const CategoryManifest::Entry* entry = manifest.Find(bundle);
        if (!entry || entry->hash != GetLoaded(category, bundle)->Hash()) return true;
        return std::ranges::any_of(entry->dependencies, [&](const std::string& needed) { return changed.contains(needed); });
    };
    for (size_t known = 1; known != changed.size();) {  // until no pack is found any more that needs one of them
        known = changed.size();
        for (const auto& [place, pack] : bundles)
            if (place.first == category && !changed.contains(place.second) && hasChanged(place.second)) changed.insert(place.second);
    }
    for (const std::string& bundle : changed) {
        bundles.erase({category, bundle});
        Find(category)->worker->OnOperatorBundleOutdated(bundle);
    }
}

bool ZOAssetBundlesOperator::IsReady(const std::string& category) const {
    const CategoryDataHolder* data = Find(category);
    return data && data->isReady;
}
bool ZOAssetBundlesOperator::IsOffline(const std::string& category) const {
    const CategoryDataHolder* data = Find(category);
    return !data || data->isOffline;
}
const CategoryManifest* ZOAssetBundlesOperator::GetManifest(const std::string& category) const {
    const CategoryDataHolder* data = Find(category);
    return data ? data->Manifest.get() : nullptr;
}

// From the server to the disk

bool ZOAssetBundlesOperator::IsInCache(const std::string& category, const std::string& bundle) const {
    const CategoryManifest* manifest = GetManifest(category);
    const CategoryManifest::Entry* entry = manifest ? manifest->Find(bundle) : nullptr;
    return entry && Caching::LocalHashIsInRam(category, bundle) == entry->hash && Caching::BundleExists(category, bundle);
}

void ZOAssetBundlesOperator::DownloadBundle(const std::string& category, const std::string& bundle, float emulatedNetworkDelay) {
    Start(WaitForDownloadedBundle(category, bundle, emulatedNetworkDelay));
}

Routine ZOAssetBundlesOperator::WaitForDownloadedBundle(std::string category, std::string bundle, float delay) {
    const Operation operation = pendingDownloads.emplace_back(MakeOperation(BundleDownload, category, bundle));
    co_await NextFrame();  // the worker isn't answered inside its own call
    const auto reason = std::make_shared<Reason>();
    const CategoryManifest* manifest = GetManifest(category);
    if (IsInCache(category, bundle)) {
        // Somebody was faster.
    } else if (IsOffline(category)) {
        *reason = ErrorReason::IsOffline;
    } else if (!manifest || !manifest->Find(bundle)) {
        Log::Warning("The server has no content pack {}/{}.", category, bundle);
        *reason = ErrorReason::InternalError;
    } else {
        Routine waitForTurn = WaitForItsTurn(operation, reason);
        co_await waitForTurn;
        std::erase(pendingDownloads, operation);
        operations.push_back(operation);
        if (delay > 0) co_await Seconds(delay);
        const std::string url = Find(category)->absolutePath + "/" + bundle;
        if (!*reason && (diskHasRefused || !Caching::HaveEnoughFreeDiskSpace(ThresholdToRequestSizeBeforeDownloadingBundle, 0))) {
            Routine makeRoom = MakeRoom(url, reason);
            co_await makeRoom;
        }
        if (!*reason) {
            Routine transfer = Transfer(url, operation, reason);
            co_await transfer;
            diskHasRefused = *reason == ErrorReason::IOException;
        }
    }
    while (operation->paused) co_await NextFrame();
    Unregister(operation);
    ZOAssetBundlesWorker* worker = WorkerOf(category);
    if (!worker) co_return;
    if (!*reason)
        worker->OnOperatorDownloadCompleted(bundle);
    else if (*reason == ErrorReason::Aborted)
        worker->OnOperatorDownloadAborted(bundle);
    else
        worker->OnOperatorDownloadFailed(bundle, **reason);
}

Routine ZOAssetBundlesOperator::WaitForItsTurn(Operation operation, std::shared_ptr<Reason> result) {
    const double queuedAt = FrameTime::Now();
    while (!operation->aborted && !IsNextDownload(operation)) {
        if (FrameTime::Now() - queuedAt > longestQueue) {
            *result = ErrorReason::Timeout;
            co_return;
        }
        co_await NextFrame();
    }
    if (operation->aborted) *result = ErrorReason::Aborted;
}

bool ZOAssetBundlesOperator::IsNextDownload(const Operation& operation) const {
    const auto running = std::ranges::count(operations, BundleDownload, [](const Operation& one) { return one->type; });
    if (running >= std::max(SimultaneousDownloads, 1)) return false;
    const auto importance = [this](const Operation& one) {
        const ZOAssetBundlesWorker* worker = WorkerOf(one->category);
        return worker ? worker->ImportanceLevel : -1;
    };
    // Of two that are as important, the later one: what the player does now counts more than what was wanted before.
    const auto next = std::ranges::max_element(pendingDownloads.rbegin(), pendingDownloads.rend(), {}, importance);
    return *next == operation;
}

Routine ZOAssetBundlesOperator::MakeRoom(std::string url, std::shared_ptr<Reason> result) {
    HttpOrder order{.url = url, .method = HttpMethod::Head, .totalSeconds = longestSizeRequest, .allowFiles = true};
    const std::shared_ptr<HttpRequest> request = Http::Send(std::move(order));
    while (!request->IsDone()) co_await NextFrame();
    const int64_t bytes = request->DeclaredLength();
    if (!request->Succeeded() || bytes <= 0) {
        *result = ErrorReason::NetworkError;
        co_return;
    }
    constexpr int64_t records = 4096;
    if (Caching::HaveEnoughFreeDiskSpace(bytes + records, 0) || Caching::CleanUpEnoughDiskSpace(bytes, records)) co_return;
    Log::Warning("There is no room on the disk for {} bytes of {}.", bytes, url);
    *result = ErrorReason::InsufficientSpace;
}

Routine ZOAssetBundlesOperator::Fetch(std::string url, std::string path, Operation operation, std::shared_ptr<Reason> result) {
    const ZODownloader::Ended ended = [result](Reason reason) { *result = reason; };
    Routine download = ZODownloader::WaitForDownloadedFile(path, url, ended, {}, operation, 0);
    co_await download;
}

Routine ZOAssetBundlesOperator::Transfer(std::string url, Operation operation, std::shared_ptr<Reason> result) {
    const std::string &category = operation->category, &bundle = operation->bundleName;
    const std::optional<std::string> path = Caching::GetBundlePath(category, bundle), text = Caching::GetManifestFilePath(category, bundle);
    if (!path) {
        *result = ErrorReason::InternalError;
        co_return;
    }
    Routine fetchText = Fetch(url + ".manifest", *text + unfinished, nullptr, result);
    co_await fetchText;
    if (!*result) {
        Routine fetchPack = Fetch(url, *path + unfinished, operation, result);
        co_await fetchPack;
    }
    if (!*result) {
        const auto opened = std::make_shared<std::shared_ptr<const Pack>>();
        Routine open = Open(*path + unfinished, opened);
        co_await open;
        const CategoryManifest* manifest = GetManifest(category);
        const CategoryManifest::Entry* entry = manifest ? manifest->Find(bundle) : nullptr;
        const std::optional<std::string> told = ZOAssetBundlesManifestUtils::GetBundleHashFromManifestPath(*text + unfinished);
        if (!*opened || !entry || (*opened)->Hash() != entry->hash || told != entry->hash) {
            Log::Warning("The content pack {}/{} came otherwise than the server's list says.", category, bundle);
            *result = ErrorReason::Damaged;
        } else if (!Files::Move(*path + unfinished, *path) || !Files::Move(*text + unfinished, *text) ||
                   !Caching::GenerateCacheFileFromManifest(category, bundle)) {
            *result = ErrorReason::IOException;
        }
    }
    Files::Delete(*text + unfinished);
    Files::Delete(*path + unfinished);
}

void ZOAssetBundlesOperator::RemoveBundle(const std::string& category, const std::string& bundle) {
    const bool isGone = Caching::Clear(category, bundle);
    ZOAssetBundlesWorker* worker = WorkerOf(category);
    if (!worker) return;
    if (isGone)
        worker->OnOperatorClearAssetBundleCompleted(bundle);
    else
        worker->OnOperatorClearAssetBundleFailed(bundle);
}

// From the disk into memory

Routine ZOAssetBundlesOperator::Open(std::string path, std::shared_ptr<std::shared_ptr<const Pack>> result) {
    std::future<std::shared_ptr<const Pack>> opening = Pack::OpenAside(path);
    do co_await NextFrame();
    while (opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready);
    *result = opening.get();
}

void ZOAssetBundlesOperator::LoadBundle(const std::string& category, const std::string& bundle, float emulatedDiskDelay) {
    Start(WaitForLoadedBundle(category, bundle, emulatedDiskDelay));
}

Routine ZOAssetBundlesOperator::WaitForLoadedBundle(std::string category, std::string bundle, float delay) {
    const Operation operation = Register(BundleLoad, category, bundle);
    if (delay > 0) co_await Seconds(delay);
    const std::optional<std::string> path = Caching::GetBundlePath(category, bundle);
    const auto opened = std::make_shared<std::shared_ptr<const Pack>>(GetLoaded(category, bundle));
    const CategoryManifest::Entry* entry = GetManifest(category)->Find(bundle);
    if (*opened && entry && entry->hash != (*opened)->Hash()) opened->reset();  // by now there is another one
    if (*opened || !path) {
        co_await NextFrame();
    } else {
        Routine open = Open(*path, opened);
        co_await open;
    }
    while (operation->paused) co_await NextFrame();
    Unregister(operation);
    ZOAssetBundlesWorker* worker = WorkerOf(category);
    if (operation->aborted) {
        bundles.erase({category, bundle});  // it may have been there still, and the worker counts it as gone
        if (worker) worker->OnOperatorLoadAssetBundleAborted(bundle);
    } else if (!*opened) {
        if (worker) worker->OnOperatorLoadAssetBundleFailed(bundle);
    } else {
        bundles[{category, bundle}] = *opened;
        lastUnloadTime = -1;
        Caching::UpdateUnixTimeStamp(category, bundle);
        if (worker) worker->OnOperatorLoadAssetBundleCompleted(bundle, *opened);
    }
}

void ZOAssetBundlesOperator::UnloadBundle(const std::string& category, const std::string& bundle) {
    Start(WaitForUnloadedBundle(category, bundle));
}

Routine ZOAssetBundlesOperator::WaitForUnloadedBundle(std::string category, std::string bundle) {
    const Operation operation = Register(BundleUnload, category, bundle);
    do co_await NextFrame();
    while (!operation->aborted && (operation->paused || (lastUnloadTime >= 0 && FrameTime::Now() - lastUnloadTime < UnloadThreshold)));
    Unregister(operation);
    if (!operation->aborted && bundles.erase({category, bundle}) > 0) lastUnloadTime = FrameTime::Now();
    ZOAssetBundlesWorker* worker = WorkerOf(category);
    if (!worker) co_return;
    if (!operation->aborted)
        worker->OnOperatorUnloadAssetBundleCompleted(bundle);
    else
        worker->OnOperatorUnloadAssetBundleAborted(bundle);
}

bool ZOAssetBundlesOperator::ForceSafeUnloadBundle(const std::string& category, const std::string& bundle) {
    if (IsInProgress(BundleLoad, category, bundle) || IsInProgress(BundleUnload, category, bundle)) return false;
    return bundles.erase({category, bundle}) > 0;
}

std::shared_ptr<const Pack> ZOAssetBundlesOperator::GetLoaded(const std::string& category, const std::string& bundle) const {
    const auto found = bundles.find({category, bundle});
    return found == bundles.end() ? nullptr : found->second;
}

// What is going on

ZOAssetBundlesOperator::Operation ZOAssetBundlesOperator::MakeOperation(LowLevelOperationType type, const std::string& category,
                                                                        const std::string& bundle) const {
    auto operation = std::make_shared<LowLevelBundleOperation>();
    operation->type = type;
    operation->category = category;
    operation->bundleName = bundle;
    operation->paused = isInPause;
    return operation;
}

ZOAssetBundlesOperator::Operation ZOAssetBundlesOperator::Register(LowLevelOperationType type, const std::string& category,
                                                                   const std::string& bundle) {
    return operations.emplace_back(MakeOperation(type, category, bundle));
}

void ZOAssetBundlesOperator::Unregister(const Operation& operation) {
    std::erase(operations, operation);
    std::erase(pendingDownloads, operation);
}

ZOAssetBundlesOperator::Operation ZOAssetBundlesOperator::GetOperation(LowLevelOperationType type, const std::string& category,
                                                                       const std::string& bundle) const {
    for (const std::vector<Operation>* list : {&operations, &pendingDownloads})
        for (const Operation& operation : *list)
            if (operation->type == type && operation->category == category && operation->bundleName == bundle) return operation;
    return nullptr;
}

void ZOAssetBundlesOperator::Abort(LowLevelOperationType type, const std::string& category, const std::string& bundle) {
    if (const Operation operation = GetOperation(type, category, bundle)) operation->aborted = true;
}
bool ZOAssetBundlesOperator::IsInProgress(LowLevelOperationType type, const std::string& category, const std::string& bundle) const {
    return GetOperation(type, category, bundle) != nullptr;
}
float ZOAssetBundlesOperator::GetOperationProgress(LowLevelOperationType type, const std::string& category,
                                                   const std::string& bundle) const {
    const Operation operation = GetOperation(type, category, bundle);
    return operation ? operation->progress : 0;
}

void ZOAssetBundlesOperator::SetPause(bool pause) {
    isInPause = pause;
    for (const auto& [category, data] : categories) PauseCategoryOperations(category, pause);
}
void ZOAssetBundlesOperator::PauseCategoryOperations(const std::string& category, bool pause) {
    for (const std::vector<Operation>* list : {&operations, &pendingDownloads})
        for (const Operation& operation : *list)
            if (operation->category == category) operation->paused = pause;
}
void ZOAssetBundlesOperator::PauseOperation(LowLevelOperationType type, const std::string& category, const std::string& bundle,
                                            bool pause) {
    if (const Operation operation = GetOperation(type, category, bundle)) operation->paused = pause;
}

ZOAssetBundlesOperator::CategoryDataHolder* ZOAssetBundlesOperator::Find(const std::string& category) {
    const auto found = categories.find(category);
    return found == categories.end() ? nullptr : &found->second;
}
const ZOAssetBundlesOperator::CategoryDataHolder* ZOAssetBundlesOperator::Find(const std::string& category) const {
    const auto found = categories.find(category);
    return found == categories.end() ? nullptr : &found->second;
}
ZOAssetBundlesWorker* ZOAssetBundlesOperator::WorkerOf(const std::string& category) const {
    const CategoryDataHolder* data = Find(category);
    return data ? data->worker : nullptr;
}

}  // namespace Corvalen::ZOAssetBundles
