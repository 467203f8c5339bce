#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "core/persistence/PersistentValue.h"
#include "core/services/ServiceProvider.h"

namespace Corvalen::Persistence {

enum class PersistenceScope { Device = 0, User = 1 };

/// Without an id: whoever the user service holds at the time of the call.
using UserId = std::optional<std::string>;

/// What is stored of a domain can't be understood: every access throws this, until DeleteDomain gives it up.
class DamagedDomain : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Values by key inside named domains, for the device or for one user. An empty domain is the domain "_".
class IPersistenceService {
public:
    virtual ~IPersistenceService() = default;

    /// The default when there is no such value, or one of another type.
    template <Persistent T>
    T Get(std::string_view key, std::string_view domain, PersistenceScope scope, const UserId& userId, T defaultValue) {
        return FromPersistentValue<T>(GetValue(key, domain, scope, userId), ReadsTexts()).value_or(std::move(defaultValue));
    }
    template <Persistent T>
    void Set(std::string_view key, const T& value, std::string_view domain, PersistenceScope scope, const UserId& userId) {
        SetValue(key, ToPersistentValue(value), domain, scope, userId);
    }
    virtual std::vector<std::string> GetDomains(PersistenceScope scope, const UserId& userId) = 0;
    virtual void Delete(std::string_view key, std::string_view domain, PersistenceScope scope, const UserId& userId) = 0;
    virtual void DeleteDomain(std::string_view domain, PersistenceScope scope, const UserId& userId) = 0;

    virtual PersistentValue GetValue(std::string_view key, std::string_view domain, PersistenceScope scope, const UserId& userId) = 0;
    /// No value deletes the key.
    virtual void SetValue(std::string_view key, PersistentValue value, std::string_view domain, PersistenceScope scope,
                          const UserId& userId) = 0;
    /// Whether a stored text may be read as a number.
    virtual bool ReadsTexts() const { return false; }
};

/// Fixes how domains and scopes are named: "d" for the device, "u" and the id (or "_") for a user.
class AbstractPersistenceService : public Asset, public IPersistenceService, public Core::IServiceImplementation {
public:
    virtual int DataVersion() = 0;
    virtual void SetDataVersion(int version) = 0;
    virtual std::vector<std::string> GetDomainKeys(std::string_view domain, PersistenceScope scope, const UserId& userId) = 0;
    /// Everybody who has stored something; "_" for nobody in particular.
    virtual std::vector<std::string> GetPersistedUserIds() = 0;

    void SetSelfAsImplementation() override;

protected:
    static std::string GetSanitizedDomain(std::string_view domain) { return domain.empty() ? "_" : std::string(domain); }
    static std::string GetScopeName(PersistenceScope scope, const UserId& userId);
    /// Nothing for the device.
    static std::optional<std::string> GetUserIdFromScopeName(std::string_view scopeName);
};

/// Keeps everything in memory only. Safe from every thread.
class VolatilePersistenceService final : public AbstractPersistenceService {
public:
    int DataVersion() override { return dataVersion; }
    void SetDataVersion(int version) override { dataVersion = version; }
    std::vector<std::string> GetDomains(PersistenceScope scope, const UserId& userId) override;
    std::vector<std::string> GetDomainKeys(std::string_view domain, PersistenceScope scope, const UserId& userId) override;
    std::vector<std::string> GetPersistedUserIds() override;
    void Delete(std::string_view key, std::string_view domain, PersistenceScope scope, const UserId& userId) override;
    void DeleteDomain(std::string_view domain, PersistenceScope scope, const UserId& userId) override;
    PersistentValue GetValue(std::string_view key, std::string_view domain, PersistenceScope scope, const UserId& userId) override;
    void SetValue(std::string_view key, PersistentValue value, std::string_view domain, PersistenceScope scope,
                  const UserId& userId) override;
    bool ReadsTexts() const override { return true; }

private:
    using Keys = std::map<std::string, PersistentValue, std::less<>>;
    using Domains = std::map<std::string, Keys, std::less<>>;

    Keys* Find(std::string_view domain, PersistenceScope scope, const UserId& userId);

    std::mutex guard;
    std::map<std::string, Domains, std::less<>> scopesDomainsKeys;
    int dataVersion = -1;
};

class LocalPersistenceService;

/// The persistence of the running game, through whichever implementation is registered. Main thread only.
class PersistenceService {
public:
    static IPersistenceService& Implementation();
    static void SetImplementation(IPersistenceService* value);

    template <Persistent T>
    static T Get(std::string_view key, std::string_view domain, PersistenceScope scope, const UserId& userId, T defaultValue) {
        return Implementation().Get(key, domain, scope, userId, std::move(defaultValue));
    }
    template <Persistent T>
    static void Set(std::string_view key, const T& value, std::string_view domain, PersistenceScope scope, const UserId& userId) {
        Implementation().Set(key, value, domain, scope, userId);
    }
    static std::vector<std::string> GetDomains(PersistenceScope scope, const UserId& userId) {
        return Implementation().GetDomains(scope, userId);
    }
    static void Delete(std::string_view key, std::string_view domain, PersistenceScope scope, const UserId& userId) {
        Implementation().Delete(key, domain, scope, userId);
    }
    static void DeleteDomain(std::string_view domain, PersistenceScope scope, const UserId& userId) {
        Implementation().DeleteDomain(domain, scope, userId);
    }
};

}  // namespace Corvalen::Persistence
