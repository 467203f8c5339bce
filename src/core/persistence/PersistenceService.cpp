#include "core/persistence/PersistenceService.h"

#include "core/persistence/LocalPersistenceService.h"
#include "core/services/UserService.h"
#include "engine/data/Numbers.h"

namespace Corvalen::Persistence {

namespace {
using Provider = Core::ServiceProvider<IPersistenceService, LocalPersistenceService>;
}

PersistentValue ReadNumber(std::string_view text) {
    if (auto whole = Numbers::ParseWhole(text)) return *whole;
    if (auto fraction = Numbers::ParseFraction(text)) return *fraction;
    return {};
}

IPersistenceService& PersistenceService::Implementation() {
    return Provider::Implementation();
}
void PersistenceService::SetImplementation(IPersistenceService* value) {
    Provider::SetImplementation(value);
}

void AbstractPersistenceService::SetSelfAsImplementation() {
    PersistenceService::SetImplementation(this);
}

std::string AbstractPersistenceService::GetScopeName(PersistenceScope scope, const UserId& userId) {
    if (scope == PersistenceScope::Device) return "d";
    UserId id = userId;
    if (!id && World::Exists()) {
        User::UserPointer user = User::UserService::User();
        if (user) id = user->UserId();
    }
    return "u" + (id && !id->empty() ? *id : "_");
}

std::optional<std::string> AbstractPersistenceService::GetUserIdFromScopeName(std::string_view scopeName) {
    return scopeName.starts_with('u') ? std::optional<std::string>(scopeName.substr(1)) : std::nullopt;
}

VolatilePersistenceService::Keys* VolatilePersistenceService::Find(std::string_view domain, PersistenceScope scope, const UserId& userId) {
    auto domains = scopesDomainsKeys.find(GetScopeName(scope, userId));
    if (domains == scopesDomainsKeys.end()) return nullptr;
    auto keys = domains->second.find(GetSanitizedDomain(domain));
    return keys == domains->second.end() ? nullptr : &keys->second;
}

PersistentValue VolatilePersistenceService::GetValue(std::string_view key, std::string_view domain, PersistenceScope scope,
                                                     const UserId& userId) {
    std::scoped_lock lock(guard);
    Keys* keys = Find(domain, scope, userId);
    if (!keys) return {};
    auto value = keys->find(key);
    return value == keys->end() ? PersistentValue{} : value->second;
}

void VolatilePersistenceService::SetValue(std::string_view key, PersistentValue value, std::string_view domain, PersistenceScope scope,
                                          const UserId& userId) {
    if (std::holds_alternative<std::monostate>(value)) return Delete(key, domain, scope, userId);
    std::scoped_lock lock(guard);
    scopesDomainsKeys[GetScopeName(scope, userId)][GetSanitizedDomain(domain)].insert_or_assign(std::string(key), std::move(value));
}

void VolatilePersistenceService::Delete(std::string_view key, std::string_view domain, PersistenceScope scope, const UserId& userId) {
    std::scoped_lock lock(guard);
    Keys* keys = Find(domain, scope, userId);
    if (!keys) return;
    auto value = keys->find(key);
    if (value != keys->end()) keys->erase(value);  // the domain stays, even when it is empty now
}

void VolatilePersistenceService::DeleteDomain(std::string_view domain, PersistenceScope scope, const UserId& userId) {
    std::scoped_lock lock(guard);
    auto domains = scopesDomainsKeys.find(GetScopeName(scope, userId));
    if (domains != scopesDomainsKeys.end()) domains->second.erase(GetSanitizedDomain(domain));
}

std::vector<std::string> VolatilePersistenceService::GetDomains(PersistenceScope scope, const UserId& userId) {
    std::scoped_lock lock(guard);
    std::vector<std::string> names;
    auto domains = scopesDomainsKeys.find(GetScopeName(scope, userId));
    if (domains == scopesDomainsKeys.end()) return names;
    for (const auto& [name, keys] : domains->second) names.push_back(name);
    return names;
}

std::vector<std::string> VolatilePersistenceService::GetDomainKeys(std::string_view domain, PersistenceScope scope, const UserId& userId) {
    std::scoped_lock lock(guard);
    std::vector<std::string> names;
    if (Keys* keys = Find(domain, scope, userId))
        for (const auto& [name, value] : *keys) names.push_back(name);
    return names;
}

std::vector<std::string> VolatilePersistenceService::GetPersistedUserIds() {
    std::scoped_lock lock(guard);
    std::vector<std::string> ids;
    for (const auto& [scope, domains] : scopesDomainsKeys)
        if (auto id = GetUserIdFromScopeName(scope); id && !id->empty()) ids.push_back(*id);
    return ids;
}

}  // namespace Corvalen::Persistence
