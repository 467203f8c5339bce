#include "content/packs/ZODownloadsManager.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"
#include "engine/storage/Files.h"

using Corvalen::ZODownloader::ZODownloadsManager;
REGISTER(ZODownloadsManager) {
    FIELDS(Attempts, SimultaneousDownloads, OverrideDefaultGenericPath);
}

namespace Corvalen::ZODownloader {

namespace {

constexpr const char* DefaultGenericFolder = "GenericDownloadedFiles";

}  // namespace

std::string ZODownloadsManager::DefaultLocalPath(const std::string& remotePath) const {
    const std::string name = remotePath.substr(remotePath.rfind('/') + 1);
    const bool isOverridden = !OverrideDefaultGenericPath.empty();
    const std::string folder = isOverridden ? OverrideDefaultGenericPath : Files::PlayerFolder() + "/" + DefaultGenericFolder;
    return name.empty() ? "" : Files::Inside(folder, name).value_or("");
}

ZODownloadsManager::Request ZODownloadsManager::Find(const std::string& id) const {
    const auto found = std::ranges::find(requests, id, &DownloadRequest::Id);
    return found == requests.end() ? nullptr : *found;
}

ZODownloadsManager::Requests ZODownloadsManager::InState(State state) const {
    Requests found;
    for (const Request& request : requests)
        if (request->state == state) found.push_back(request);
    return found;
}

void ZODownloadsManager::PrepareDownload(const std::string& id, const std::string& remotePath, const std::string& localPath) {
    const std::string path = localPath.empty() ? DefaultLocalPath(remotePath) : localPath;
    if (Find(id) || path.empty()) return;
    requests.push_back(std::make_shared<DownloadRequest>(DownloadRequest{id, remotePath, path}));
}

ZODownloadsManager::Requests ZODownloadsManager::Admit(const Requests& wanted) {
    Requests admitted;
    for (size_t i = wanted.size(); i-- > 0;) {
        const bool isFull = SimultaneousDownloads >= 1 && InState(State::OnGoing).size() >= static_cast<size_t>(SimultaneousDownloads);
        wanted[i]->state = isFull ? State::Pending : State::OnGoing;
        if (!isFull) admitted.push_back(wanted[i]);
    }
    return admitted;
}

void ZODownloadsManager::Run(Requests batch) {
    if (!batch.empty()) Start(Download(std::move(batch)));
}

void ZODownloadsManager::StartDownload(const std::string& id, bool onlyIfNotPresent) {
    const Request request = Find(id);
    if (!request || request->state == State::OnGoing) return;
    request->OnlyIfNotPresent = onlyIfNotPresent;
    Run(Admit({request}));
}

void ZODownloadsManager::PrepareAndStartDownload(const std::string& id, const std::string& remotePath, const std::string& localPath,
                                                 bool onlyIfNotPresent) {
    PrepareDownload(id, remotePath, localPath);
    StartDownload(id, onlyIfNotPresent);
}

void ZODownloadsManager::StartAllDownloads(bool onlyIfNotPresent) {
    const Requests ready = InState(State::Ready);
    for (const Request& request : ready) request->OnlyIfNotPresent = onlyIfNotPresent;
    Run(Admit(ready));
}

bool ZODownloadsManager::StartNextDownload(bool onlyIfNotPresent) {
    const Requests ready = InState(State::Ready);
    if (ready.empty()) return false;
    StartDownload(ready.front()->Id, onlyIfNotPresent);
    return ready.front()->state == State::OnGoing;
}

Routine ZODownloadsManager::Download(Requests batch) {
    for (const Request& request : batch) {
        const FileIdentifier file{request->Id, request->LocalPath};
        if (request->OnlyIfNotPresent && Files::Exists(file.FilePath)) {
            std::erase(requests, request);
            for (const Ref<IListener>& listener : ListenersFor(file.Id, CallbackTrigger::AlreadyDone))
                if (listener) listener->OnFileDownloaded(file);
            continue;
        }
        request->Operation = std::make_shared<FileOperation>();
        const auto failure = std::make_shared<std::optional<ErrorReason>>();
        const Ended ended = [failure](std::optional<ErrorReason> reason) { *failure = reason; };
        Routine download = WaitForDownloadedFile(file.FilePath, request->RemotePath, ended, {}, request->Operation, Attempts);
        co_await download;
        if (*failure) {
            request->state = State::Ready;
        } else {
            std::erase(requests, request);
            downloadsCompleted.push_back(file);
        }
        for (const Ref<IListener>& listener : ListenersFor(file.Id, CallbackTrigger::New)) {
            if (!listener) continue;
            if (*failure)
                listener->OnFileDownloadingFailed(file.Id, **failure);
            else
                listener->OnFileDownloaded(file);
        }
    }
    Run(Admit(InState(State::Pending)));
}

std::vector<Ref<ZODownloadsManager::IListener>> ZODownloadsManager::ListenersFor(const std::string& id, CallbackTrigger trigger) const {
    std::vector<Ref<IListener>> fitting;
    for (const auto& [listener, evaluation, identifier] : allListeners)
        if ((identifier.empty() || identifier == id) && (evaluation == trigger || evaluation == CallbackTrigger::All))
            fitting.push_back(listener);
    return fitting;
}

void ZODownloadsManager::Subscribe(IListener* listener, const std::string& id, CallbackTrigger trigger) {
    if (std::ranges::any_of(allListeners, [listener](const ListenerData& one) { return one.Listener == listener; })) return;
    allListeners.push_back({Ref<IListener>(listener), trigger, id});
    if (trigger == CallbackTrigger::New) return;
    const std::vector<FileIdentifier> done = downloadsCompleted;  // the listener may start more
    for (const FileIdentifier& file : done)
        if (id.empty() || file.Id == id) listener->OnFileDownloaded(file);
}

void ZODownloadsManager::Unsubscribe(const IListener* listener) {
    std::erase_if(allListeners, [listener](const ListenerData& one) { return !one.Listener || one.Listener == listener; });
}

float ZODownloadsManager::GetProgress(const std::string& id) const {
    const Request request = Find(id);
    return request && request->state == State::OnGoing && request->Operation ? request->Operation->progress : 0;
}
bool ZODownloadsManager::FileIsInCache(const std::string& localPath) {
    return Files::Exists(localPath);
}
bool ZODownloadsManager::FileWasDownloadedInCurrentSession(const std::string& id) const {
    return std::ranges::find(downloadsCompleted, id, &FileIdentifier::Id) != downloadsCompleted.end();
}

}  // namespace Corvalen::ZODownloader
