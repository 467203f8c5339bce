#pragma once

#include <memory>
#include <string>
#include <vector>

#include "content/packs/ZODownloader.h"
#include "engine/objects/Component.h"

namespace Corvalen::ZODownloader {

/// Single files from the web under names of one's own, some at a time. What fails is ready to be started again.
class ZODownloadsManager final : public Component {
public:
    struct FileIdentifier {
        std::string Id, FilePath;
    };
    class IListener {
    public:
        virtual ~IListener() = default;
        virtual void OnFileDownloaded(const FileIdentifier& file) = 0;
        virtual void OnFileDownloadingFailed(const std::string& id, ErrorReason reason) = 0;
    };
    /// New: what is downloaded now. AlreadyDone: what was there before.
    enum class CallbackTrigger { New, AlreadyDone, All };

    int Attempts = -1;                       // for each file; below 1 means the downloader's own number
    int SimultaneousDownloads = -1;          // below 1 means no limit
    std::string OverrideDefaultGenericPath;  // the folder for files without a path, in place of one in the player's folder

    /// Does nothing for an id that is known already. Without a local path the file is named like the remote one.
    void PrepareDownload(const std::string& id, const std::string& remotePath, const std::string& localPath = {});
    void StartDownload(const std::string& id, bool onlyIfNotPresent);
    void PrepareAndStartDownload(const std::string& id, const std::string& remotePath, const std::string& localPath, bool onlyIfNotPresent);
    /// One after another.
    void StartAllDownloads(bool onlyIfNotPresent);
    /// False when there is none left, or it has to wait for others.
    bool StartNextDownload(bool onlyIfNotPresent);

    /// For one file, or with an empty id for all. Tells at once what was done before, unless only new ones are wanted.
    void Subscribe(IListener* listener, const std::string& id = {}, CallbackTrigger trigger = CallbackTrigger::All);
    void Unsubscribe(const IListener* listener);

    float GetProgress(const std::string& id) const;  // 0..1; 0 for what isn't under way
    static bool FileIsInCache(const std::string& localPath);
    bool FileWasDownloadedInCurrentSession(const std::string& id) const;

private:
    enum class State { Ready, Pending, OnGoing };
    struct DownloadRequest {
        std::string Id, RemotePath, LocalPath;
        bool OnlyIfNotPresent = false;
        State state = State::Ready;
        std::shared_ptr<FileOperation> Operation;
    };
    using Request = std::shared_ptr<DownloadRequest>;
    using Requests = std::vector<Request>;
    struct ListenerData {
        Ref<IListener> Listener;
        CallbackTrigger Evaluation;
        std::string Identifier;
    };

    std::string DefaultLocalPath(const std::string& remotePath) const;
    Request Find(const std::string& id) const;
    Requests InState(State state) const;
    /// Those of them that may run now, in reverse order; the others wait until there is room.
    Requests Admit(const Requests& wanted);
    void Run(Requests batch);
    Routine Download(Requests batch);
    std::vector<Ref<IListener>> ListenersFor(const std::string& id, CallbackTrigger trigger) const;

    Requests requests;
    std::vector<ListenerData> allListeners;
    std::vector<FileIdentifier> downloadsCompleted;
};

}  // namespace Corvalen::ZODownloader
