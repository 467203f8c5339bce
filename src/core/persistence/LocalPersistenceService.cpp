/*
 * Answers reads from an in-memory map of domains and writes changes to disk in later passes. A
 * setter changes the cached domain under dataLock and enters it in pendingChanges, which sets
 * nextPass if none is due; the writer thread, or an application event, then runs
 * SyncPendingChanges to encipher and write one domain after another. dataLock comes first whenever
 * two locks are held, followed by diskLock or timerLock, and nothing that holds one of those may
 * ask for dataLock. A null Domain means "no values", and among the pending changes a deletion.
 */
#include "core/persistence/LocalPersistenceService.h"

#include <array>
#include <stdexcept>

#include "core/persistence/DomainPath.h"
#include "core/persistence/Encipherment.h"
#include "core/services/ApplicationEvents.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"

using Corvalen::Persistence::LocalPersistenceService;
using Corvalen::Persistence::VolatilePersistenceService;

REGISTER(LocalPersistenceService) {}
REGISTER(VolatilePersistenceService) {}

namespace Corvalen::Persistence {

namespace {

constexpr std::string_view InternalDomain = "zopersistence";
constexpr std::string_view VersionKey = "v";

constexpr std::string_view Signature = "\x22\x02\x20\x19";
// Given with its length, since the zero byte would otherwise end the text after one character.
constexpr std::string_view FormatVersion("\x01\x00", 2);
constexpr size_t HeaderSize = Signature.size() + FormatVersion.size();

void Check(bool isDone, const std::string& path) {
    if (!isDone) throw std::runtime_error("can't write " + path);
}

}  // namespace

std::mutex LocalPersistenceService::diskLock;

// writer is declared last, so the locks, the maps and the timer exist before its thread starts to
// use them.
LocalPersistenceService::LocalPersistenceService()
    : basePath(Files::PlayerFolder() + "/kr1/"), secret(Files::PlayerFolder() + "/device.key"), writer([this] { WriteBehind(); }) {}

LocalPersistenceService::~LocalPersistenceService() {
    StopWriting();
}

// A subclass calls this first because the thread and the last pass both call Reached; the
// destructor's second call then finds the thread already joined and does nothing more.
void LocalPersistenceService::StopWriting() {
    {
        std::scoped_lock lock(timerLock);
        isStopping = true;
        timerChanged.notify_one();
    }
    if (!writer.joinable()) return;
    writer.join();
    TrySyncPendingChanges();
}

std::string LocalPersistenceService::PathOf(std::string_view domain, PersistenceScope scope, const UserId& userId) const {
    return DomainPath{GetSanitizedDomain(domain), GetScopeName(scope, userId)}.ToText();
}

int LocalPersistenceService::DataVersion() {
    return Get(VersionKey, InternalDomain, PersistenceScope::Device, {}, -1);
}
void LocalPersistenceService::SetDataVersion(int version) {
    Set(VersionKey, version, InternalDomain, PersistenceScope::Device, {});
}

// Values

/// The domain from memory, or from its file the first time. The caller holds the write lock.
LocalPersistenceService::Domain& LocalPersistenceService::CachedDomain(const std::string& domainPath) {
    auto cached = cachedDomains.find(domainPath);
    if (cached != cachedDomains.end()) return cached->second;
    Domain read = ReadDomain(domainPath);  // a damaged file throws here, and is tried again the next time
    // Null is kept as well, so a domain without a file is looked up on the disk only once.
    return cachedDomains.emplace(domainPath, std::move(read)).first->second;
}

/// Calls with the domain's values, null for none, under the lightest lock that will do.
template <typename Use>
auto LocalPersistenceService::WithDomain(const std::string& domainPath, Use use) {
    {
        std::shared_lock lock(dataLock);
        auto cached = cachedDomains.find(domainPath);
        if (cached != cachedDomains.end()) return use(cached->second.get());
    }
    // Loading adds to the map and needs the lock alone. Another thread may have loaded the domain
    // since the shared lock was let go, so CachedDomain looks again.
    std::unique_lock lock(dataLock);
    return use(CachedDomain(domainPath).get());
}

PersistentValue LocalPersistenceService::GetValue(std::string_view key, std::string_view domain, PersistenceScope scope,
                                                  const UserId& userId) {
    // The bytes are copied under the lock and unpacked after it. A damaged domain throws from
    // here, outside the try below, while a single unreadable value only counts as missing.
    std::string bytes = WithDomain(PathOf(domain, scope, userId), [&](const DomainValues* values) {
        auto value = values ? values->find(key) : DomainValues::const_iterator{};
        return values && value != values->end() ? value->second : std::string();
    });
    if (bytes.empty()) return {};
    try {
        return MessagePack::Read(bytes);
    } catch (const std::exception& fault) {
        Log::Warning("The stored value {} of {} counts as missing: {}", key, domain, fault.what());
        return {};
    }
}

void LocalPersistenceService::SetValue(std::string_view key, PersistentValue value, std::string_view domain, PersistenceScope scope,
                                       const UserId& userId) {
    if (std::holds_alternative<std::monostate>(value)) return Delete(key, domain, scope, userId);
    std::string path = PathOf(domain, scope, userId);
    std::string bytes = MessagePack::Write(value);
    std::unique_lock lock(dataLock);
    Domain& values = CachedDomain(path);
    if (!values) values = std::make_shared<DomainValues>();
    values->insert_or_assign(std::string(key), std::move(bytes));
    // The pending entry shares this map, so further changes before the next pass go out in the
    // same write.
    UpdatePendingChanges(path, values);
}

void LocalPersistenceService::Delete(std::string_view key, std::string_view domain, PersistenceScope scope, const UserId& userId) {
    std::string path = PathOf(domain, scope, userId);
    std::unique_lock lock(dataLock);
    Domain& values = CachedDomain(path);
    if (!values) return;
    auto value = values->find(key);
    if (value == values->end()) return;
    values->erase(value);
    // With the last value gone the domain turns null, and the next pass deletes its file.
    if (values->empty()) values = nullptr;
    UpdatePendingChanges(path, values);
}

void LocalPersistenceService::DeleteDomain(std::string_view domain, PersistenceScope scope, const UserId& userId) {
    std::string path = PathOf(domain, scope, userId);
    std::unique_lock lock(dataLock);
    auto cached = cachedDomains.find(path);
    // Known to be empty: there is nothing to delete, or the deletion is already pending.
    if (cached != cachedDomains.end() && !cached->second) return;
    cachedDomains[path] = nullptr;  // without reading the file, which may be damaged
    UpdatePendingChanges(path, nullptr);
}

std::vector<std::string> LocalPersistenceService::GetDomainKeys(std::string_view domain, PersistenceScope scope, const UserId& userId) {
    return WithDomain(PathOf(domain, scope, userId), [](const DomainValues* values) {
        std::vector<std::string> keys;
        if (values)
            for (const auto& [key, bytes] : *values) keys.push_back(key);
        return keys;
    });
}

// Domains

/// What lies on the disk, and what is about to.
LocalPersistenceService::DomainsOfScopes LocalPersistenceService::ScopesDomains() {
    DomainsOfScopes all;
    // Both locks are needed: SyncPendingChanges takes diskLock before it gives up dataLock, so no
    // domain can be off the pending list here with its write still running.
    std::unique_lock lock(dataLock);
    std::scoped_lock disk(diskLock);
    for (std::string file : Files::List(basePath)) {
        if (!file.ends_with('s') && !file.ends_with('b')) continue;
        file.pop_back();
        // "promotions/active/u42s" has lost its last letter and gives the domain
        // "promotions/active" and the scope "u42"; a backup gives the same pair, which the set
        // holds once.
        DomainPath path = DomainPath::Parse(file);
        all[path.scope].insert(path.domain);
    }
    for (const auto& [text, values] : pendingChanges) {
        DomainPath path = DomainPath::Parse(text);
        if (values) {
            all[path.scope].insert(path.domain);
        } else {
            // The file may still be there, but its deletion is due. This can leave a scope with an
            // empty set, which GetPersistedUserIds skips.
            all[path.scope].erase(path.domain);
        }
    }
    return all;
}

std::vector<std::string> LocalPersistenceService::GetDomains(PersistenceScope scope, const UserId& userId) {
    std::set<std::string> domains = ScopesDomains()[GetScopeName(scope, userId)];
    return {domains.begin(), domains.end()};
}

std::vector<std::string> LocalPersistenceService::GetPersistedUserIds() {
    std::vector<std::string> ids;
    for (const auto& [scope, domains] : ScopesDomains())
        if (auto id = GetUserIdFromScopeName(scope); id && !id->empty() && !domains.empty()) ids.push_back(*id);
    return ids;
}

// Files

LocalPersistenceService::Domain LocalPersistenceService::ReadDomain(const std::string& domainPath) const {
    std::string path = SaveFilePath(domainPath), backup = BackupFilePath(domainPath);
    std::scoped_lock disk(diskLock);
    // A backup means that the last write did not finish.
    if (Files::Exists(backup) && !Files::Move(backup, path)) throw std::runtime_error("can't roll back " + path);
    std::optional<std::string> file = Files::Read(path);
    if (!file) {
        // Taken as empty, an unreadable file would be replaced when the next value is set, so this
        // throws instead.
        if (Files::Exists(path)) throw std::runtime_error("can't read " + path);
        return nullptr;
    }
    // An empty file is the backup of a new domain, moved back after a first write that didn't
    // finish.
    if (file->empty()) {
        Files::Delete(path);
        return nullptr;
    }
    std::string_view bytes = *file;
    if (!bytes.starts_with(Signature) || bytes.size() < HeaderSize) throw DamagedDomain("Failed to read format version from save file.");
    if (bytes.substr(Signature.size(), FormatVersion.size()) != FormatVersion)
        Log::Error("Data version does not match current zopersistence version!");
    try {
        auto values = MessagePack::ReadMap(Encipherment::Decrypt(bytes.substr(HeaderSize), secret.SecretFor(domainPath)));
        return values.empty() ? nullptr : std::make_shared<DomainValues>(std::move(values));
    } catch (const std::exception& fault) {
        Log::Error("Failed to decrypt {}", domainPath);
        throw DamagedDomain(fault.what());
    }
}

std::optional<std::string> LocalPersistenceService::SerializeDomain(const std::string& domainPath, const Domain& domain) const {
    // No bytes tell WriteDomain to delete the file.
    if (!domain || domain->empty()) return std::nullopt;
    return Encipherment::Encrypt(MessagePack::WriteMap(*domain), secret.SecretFor(domainPath));
}

// The backup goes last, so a stop at BackupReady or MainWritten makes ReadDomain bring back the
// old content, and one after BackupGone keeps the new. A backup left by an earlier failed write is
// not replaced, since the file beside it may be incomplete.
void LocalPersistenceService::WriteDomain(const std::string& domainPath, const std::optional<std::string>& bytes) {
    std::string path = SaveFilePath(domainPath), backup = BackupFilePath(domainPath);
    if (!bytes) {
        // The main file goes first: if a backup stands beside it, the main file may be incomplete
        // and must not be what is left.
        Check(Files::Delete(path), path);
        Check(Files::Delete(backup), backup);
        return;
    }
    // For a new domain an empty backup stands for "there was nothing".
    if (!Files::Exists(backup)) Check(Files::Exists(path) ? Files::Move(path, backup) : Files::Write(backup, ""), backup);
    Reached(WriteStep::BackupReady);
    std::string file = std::string(Signature).append(FormatVersion) + *bytes;
    Check(Files::Write(path, file), path);  // safely on the disk before the backup goes
    Reached(WriteStep::MainWritten);
    Check(Files::Delete(backup), backup);
    Reached(WriteStep::BackupGone);
}

// Writing behind the callers

/// The caller holds the write lock.
void LocalPersistenceService::UpdatePendingChanges(const std::string& domainPath, const Domain& domain) {
    pendingChanges[domainPath] = domain;
    std::scoped_lock lock(timerLock);
    // A pass already due keeps its time, so steady changes can't put it off: with a period of 1000
    // ms, changes at 0, 400 and 900 ms are all written at about 1000.
    if (nextPass) return;
    nextPass = std::chrono::steady_clock::now() + SyncPeriod;
    timerChanged.notify_one();
}

void LocalPersistenceService::SyncPendingChanges() {
    std::vector<std::string> failed;
    std::string failure;
    while (true) {
        std::unique_lock data(dataLock);
        if (pendingChanges.empty()) break;
        auto [path, values] = *pendingChanges.begin();
        // Done under dataLock, since setters change the same map in place.
        std::optional<std::string> bytes = SerializeDomain(path, values);
        pendingChanges.erase(pendingChanges.begin());
        // Taken before dataLock is given up. Otherwise another thread could pack newer content and
        // write it first, and this older content would then replace it.
        std::scoped_lock disk(diskLock);
        data.unlock();
        try {
            WriteDomain(path, bytes);
        } catch (const std::exception& error) {
            // Put back only after the loop, which would otherwise pick the same path again without
            // end.
            failed.push_back(path);
            failure = error.what();
        }
    }
    if (failed.empty()) return;

    std::unique_lock data(dataLock);
    // Queues the present content; an entry that a caller has added meanwhile stays.
    for (const std::string& path : failed) pendingChanges.try_emplace(path, cachedDomains[path]);
    std::scoped_lock lock(timerLock);
    nextPass = std::chrono::steady_clock::now() + RetryPeriod;
    timerChanged.notify_one();
    throw std::runtime_error(failure);
}

bool LocalPersistenceService::TrySyncPendingChanges() {
    try {
        SyncPendingChanges();
        return true;
    } catch (const std::exception& error) {
        Log::Warning("Saving will be tried again: {}", error.what());
        return false;
    }
}

void LocalPersistenceService::WriteBehind() {
    std::unique_lock lock(timerLock);
    while (!isStopping) {
        if (!nextPass) {
            timerChanged.wait(lock);
        } else if (std::chrono::steady_clock::now() < *nextPass) {
            timerChanged.wait_until(lock, *nextPass);
        } else {
            // Cleared before the pass, so that a change made during it sets a new time.
            nextPass.reset();
            // SyncPendingChanges takes dataLock, and UpdatePendingChanges holds that while it
            // waits for timerLock; keeping timerLock here could block both for good.
            lock.unlock();
            TrySyncPendingChanges();
            lock.lock();
        }
    }
}

void LocalPersistenceService::OnSetAsImplementation(Tracked*) {
    Core::ApplicationEvents* events = Core::ApplicationEvents::Instance();
    if (!events) return;
    events->Focused.Add(this, &LocalPersistenceService::ApplicationEvent);
    events->Paused.Add(this, &LocalPersistenceService::ApplicationEvent);
    events->Quitting.Add(this, &LocalPersistenceService::ApplicationQuits);
}

void LocalPersistenceService::OnRemovedAsImplementation() {
    if (Core::ApplicationEvents* events = Core::ApplicationEvents::Instance()) {
        events->Focused.Remove(this, &LocalPersistenceService::ApplicationEvent);
        events->Paused.Remove(this, &LocalPersistenceService::ApplicationEvent);
        events->Quitting.Remove(this, &LocalPersistenceService::ApplicationQuits);
    }
    TrySyncPendingChanges();
}

void LocalPersistenceService::ApplicationEvent(bool) {
    // Runs for either value of the flag; a failed write is logged and not thrown into the event's
    // caller.
    TrySyncPendingChanges();
}
void LocalPersistenceService::ApplicationQuits() {
    TrySyncPendingChanges();
}

}  // namespace Corvalen::Persistence
