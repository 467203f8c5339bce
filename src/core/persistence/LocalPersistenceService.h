#pragma once

#include <chrono>
#include <condition_variable>
#include <memory>
#include <set>
#include <shared_mutex>
#include <thread>

#include "core/persistence/MessagePack.h"
#include "core/persistence/PersistenceService.h"
#include "engine/storage/ProtectedSettings.h"

namespace Corvalen::Persistence {

/// Keeps every domain in one enciphered file below "kr1" in the player's folder, and the domains in use in memory.
///
/// Changes are written a moment later by a thread of its own, and at once when the application loses focus, is paused or quits.
/// While a file is rewritten its last complete content stands beside it as a backup; a crash at any moment rolls back to that.
/// A damaged file makes every access to its domain throw DamagedDomain, until DeleteDomain clears it. Safe from every thread.
class LocalPersistenceService : public AbstractPersistenceService {
public:
    LocalPersistenceService();
    ~LocalPersistenceService() override;

    /// How long changes are collected before they are written, and how long a failed write waits for its next try.
    std::chrono::milliseconds SyncPeriod{1000};
    std::chrono::milliseconds RetryPeriod{60'000};

    int DataVersion() override;
    void SetDataVersion(int version) override;
    std::vector<std::string> GetDomains(PersistenceScope scope, const UserId& userId) override;
    std::vector<std::string> GetDomainKeys(std::string_view domain, PersistenceScope scope, const UserId& userId) override;
    std::vector<std::string> GetPersistedUserIds() override;
    void Delete(std::string_view key, std::string_view domain, PersistenceScope scope, const UserId& userId) override;
    void DeleteDomain(std::string_view domain, PersistenceScope scope, const UserId& userId) override;
    PersistentValue GetValue(std::string_view key, std::string_view domain, PersistenceScope scope, const UserId& userId) override;
    void SetValue(std::string_view key, PersistentValue value, std::string_view domain, PersistenceScope scope,
                  const UserId& userId) override;

    void OnSetAsImplementation(Tracked* previousImplementation) override;
    void OnRemovedAsImplementation() override;

    /// Writes everything that has changed. Throws when a file can't be written; the others are written all the same.
    void SyncPendingChanges();
    bool TrySyncPendingChanges();

protected:
    enum class WriteStep { BackupReady, MainWritten, BackupGone };
    /// After each step of a write; for tests that stop a write there.
    virtual void Reached(WriteStep) {}
    /// To be called by subclasses that override Reached, before they go.
    void StopWriting();

private:
    /// Null for a domain that is known to have no values.
    using Domain = std::shared_ptr<DomainValues>;

    std::string PathOf(std::string_view domain, PersistenceScope scope, const UserId& userId) const;
    std::string SaveFilePath(const std::string& domainPath) const { return basePath + domainPath + "s"; }
    std::string BackupFilePath(const std::string& domainPath) const { return basePath + domainPath + "b"; }

    template <typename Use>
    auto WithDomain(const std::string& domainPath, Use use);
    Domain& CachedDomain(const std::string& domainPath);
    Domain ReadDomain(const std::string& domainPath) const;
    void WriteDomain(const std::string& domainPath, const std::optional<std::string>& bytes);
    std::optional<std::string> SerializeDomain(const std::string& domainPath, const Domain& domain) const;

    void UpdatePendingChanges(const std::string& domainPath, const Domain& domain);
    void WriteBehind();
    void ApplicationEvent(bool);
    void ApplicationQuits();

    using DomainsOfScopes = std::map<std::string, std::set<std::string>, std::less<>>;
    DomainsOfScopes ScopesDomains();

    const std::string basePath;
    const SecretBox secret;

    static std::mutex diskLock;  // taken after dataLock; file writes happen one at a time, in the order of their contents
    std::shared_mutex dataLock;  // guards everything below
    std::map<std::string, Domain> cachedDomains;
    std::map<std::string, Domain> pendingChanges;

    std::mutex timerLock;
    std::condition_variable timerChanged;
    std::optional<std::chrono::steady_clock::time_point> nextPass;
    bool isStopping = false;
    std::thread writer;
};

}  // namespace Corvalen::Persistence
