/*
 * Checks that stored values survive restarts, stopped writes, damaged files and concurrent
 * callers, and that users and service implementations change hands in the right order. A
 * LocalPersistenceService keeps changes in memory and writes them on a timer, on an explicit sync
 * or when it is destroyed. The file cases therefore often write through one service, let it go and
 * read through a fresh one, which can only know what reached the disk. Later cases cover the
 * static front that follows the current user, the in-memory service, user events and service
 * providers.
 */
#include <gmock/gmock.h>

#include <thread>

#include "TestWorld.h"
#include "core/persistence/LocalPersistenceService.h"
#include "core/services/ApplicationEvents.h"
#include "core/services/ServicesRegisterer.h"
#include "core/services/UserService.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"

namespace {

using namespace Corvalen::Persistence;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
constexpr auto Device = PersistenceScope::Device;
constexpr auto User = PersistenceScope::User;

/// Stops a write after one of its steps, as a crash would.
class StoppingService final : public LocalPersistenceService {
public:
    // Ends the writing while Reached still overrides the base and stopAfter still exists; both are
    // gone by the time the base destructor runs.
    ~StoppingService() override { StopWriting(); }
    // Empty by default, which equals no step, so a service without StopAfter writes to the end.
    std::optional<WriteStep> stopAfter;
    void StopAfter(int step) { stopAfter = static_cast<WriteStep>(step); }
    int writes = 0;

private:
    // Counts a write at its backup step and throws last, so a write stopped at that very step is
    // counted too.
    void Reached(WriteStep step) override {
        if (step == WriteStep::BackupReady) ++writes;
        if (step == stopAfter) throw std::runtime_error("stopped");
    }
};

class LocalPersistence : public testing::Test {
protected:
    // Files lie below "kr1" in the folder of their domain: "ds" holds the device's values, "db" is
    // its backup and "u42s" holds the values of user 42.
    std::string MainFile(const std::string& path) { return folder.Path() + "/kr1/" + path; }
    // Calls no sync: the service's destruction at the end of the function puts the value on disk.
    static void Save(std::string_view key, int value, std::string_view domain = "shop") {
        LocalPersistenceService service;
        service.Set(key, value, domain, Device, {});
    }
    // Gives -1 for a missing key, which no test here stores through Save.
    static int Load(std::string_view key, std::string_view domain = "shop") {
        return LocalPersistenceService().Get(key, domain, Device, {}, -1);
    }
    // Google Test builds a new fixture for each test, so no test finds another's files.
    TemporaryPlayerFolder folder;
};

TEST_F(LocalPersistence, KeepsValuesOfAllTypes) {
    const Bytes bytes{0, 255, 10};
    {
        // This service's scope ends before the second one starts, so the values checked below come
        // from the files.
        LocalPersistenceService service;
        service.Set("bytes", bytes, "promo/active", User, "42");
        service.Set("text", std::string("é"), "promo/active", User, "42");
        service.Set("fraction", 0.1f, "promo/active", User, "42");
        // 2^40 does not fit a 32-bit int, and the empty domain goes by the name "_" when it is
        // read back.
        service.Set("long", int64_t{1} << 40, "", Device, {});
    }
    LocalPersistenceService service;
    EXPECT_EQ(service.Get("bytes", "promo/active", User, "42", Bytes()), bytes);
    EXPECT_EQ(service.Get("fraction", "promo/active", User, "42", 0.0f), 0.1f);
    // A value of another type counts as missing and gives the caller's default.
    EXPECT_EQ(service.Get("text", "promo/active", User, "42", 7), 7);
    EXPECT_EQ(service.Get("text", "promo/active", User, "43", std::string()), "");
    EXPECT_EQ(service.Get("long", "_", Device, {}, int64_t{0}), int64_t{1} << 40);
    EXPECT_EQ(service.Get("long", "_", Device, {}, 7), 7) << "too large for the type that was asked for";
    EXPECT_THAT(service.GetDomains(User, "42"), ElementsAre("promo/active"));
    // Keys come back sorted, not in the order of the Set calls.
    EXPECT_THAT(service.GetDomainKeys("promo/active", User, "42"), ElementsAre("bytes", "fraction", "text"));
    EXPECT_THAT(service.GetPersistedUserIds(), ElementsAre("42"));
    EXPECT_TRUE(Files::Exists(MainFile("promo/active/u42s")));
}

TEST_F(LocalPersistence, LosesNothingWhenAWriteStopsAnywhere) {
    for (int step = 0; step < 3; ++step) {
        SCOPED_TRACE(step);
        for (bool isNew : {true, false}) {
            std::string domain = "d" + std::to_string(step) + (isNew ? "new" : "old");
            if (!isNew) Save("a", 1, domain);
            {
                LogCapture log;
                StoppingService service;
                // stopAfter stays set, so any further attempt by this service, even during its
                // destruction, stops at the same step.
                service.StopAfter(step);
                service.Set("a", 2, domain, Device, {});
                EXPECT_FALSE(service.TrySyncPendingChanges());
            }
            // Either the new state or the one before, never anything else; the file must be writable again.
            int loaded = Load("a", domain);
            // A stop after step 0 or 1 leaves the old state, which is -1 for a new domain and 1
            // for an old one; after step 2 the new value 2 already counts.
            EXPECT_EQ(loaded, step == 2 ? 2 : isNew ? -1 : 1);
            // Saving another key must add to the state that was loaded, not replace it.
            Save("b", 3, domain);
            EXPECT_EQ(Load("a", domain), loaded);
            EXPECT_EQ(Load("b", domain), 3);
        }
    }
}

// A backup beside the main file marks a write that did not finish, so its content must win
// whatever is left of the main file, down to nothing at length 0.
TEST_F(LocalPersistence, RollsBackFromAFileThatIsCutOffAnywhere) {
    Save("a", 1);
    std::string before = *Files::Read(MainFile("shop/ds"));
    Save("a", 2);
    std::string after = *Files::Read(MainFile("shop/ds"));
    for (size_t length = 0; length <= after.size(); length += 7) {
        // Both files are put back in each round, because the Load of the round before used up the
        // backup.
        Files::Write(MainFile("shop/db"), before);
        Files::Write(MainFile("shop/ds"), after.substr(0, length));
        ASSERT_EQ(Load("a"), 1) << length;
        EXPECT_FALSE(Files::Exists(MainFile("shop/db")));
    }
}

TEST_F(LocalPersistence, RefusesADamagedFileUntilItsDomainIsDeleted) {
    Save("a", 1);
    const std::string good = *Files::Read(MainFile("shop/ds"));
    for (size_t at = 0; at < good.size(); ++at) {
        if (at == 4 || at == 5) continue;  // another version is read all the same
        std::string damaged = good;
        // Flips a single bit, the smallest damage there is, and does so for each byte in turn.
        damaged[at] ^= 1;
        Files::Write(MainFile("shop/ds"), damaged);
        LogCapture log;
        LocalPersistenceService service;
        ASSERT_THROW(service.Get("a", "shop", Device, {}, 0), std::runtime_error) << at;
        // Set must refuse as well, or the next sync would overwrite the damaged file.
        ASSERT_THROW(service.Set("b", 1, "shop", Device, {}), std::runtime_error) << at;
    }
    EXPECT_NE(*Files::Read(MainFile("shop/ds")), good) << "a damaged file was touched";
    {
        LocalPersistenceService service;
        // Deleting needs no readable content, which makes it the way to get a damaged domain back
        // into use.
        service.DeleteDomain("shop", Device, {});
    }
    EXPECT_FALSE(Files::Exists(MainFile("shop/ds")));
    Save("a", 5);
    EXPECT_EQ(Load("a"), 5);
}

TEST_F(LocalPersistence, ReadsOtherVersionsAndEmptyFiles) {
    Save("a", 1);
    std::string file = *Files::Read(MainFile("shop/ds"));
    file[4] = 2;
    Files::Write(MainFile("shop/ds"), file);
    {
        LogCapture log;
        EXPECT_EQ(Load("a"), 1);
        EXPECT_TRUE(log.Contains("Data version does not match current zopersistence version!"));
    }
    // An empty file counts as no data rather than as damage: Load gives its default and the file
    // is gone afterwards.
    Files::Write(MainFile("shop/ds"), "");
    EXPECT_EQ(Load("a"), -1);
    EXPECT_FALSE(Files::Exists(MainFile("shop/ds")));
}

TEST_F(LocalPersistence, CantBeReadOnAnotherInstallation) {
    Save("a", 1);
    std::string file = *Files::Read(MainFile("shop/ds"));
    // Takes over as the player folder from here on. The same bytes at the same path must be
    // refused there, since a file is bound to the installation that wrote it.
    TemporaryPlayerFolder other;
    Files::Write(other.Path() + "/kr1/shop/ds", file);
    LogCapture log;
    EXPECT_THROW(Load("a"), std::runtime_error);
}

TEST_F(LocalPersistence, WritesBurstsOnceAndTriesAgain) {
    StoppingService service;
    service.SyncPeriod = 20ms;
    service.RetryPeriod = 40ms;
    // Fifty changes to one key end up in a single write of the last state, not in fifty.
    for (int i = 0; i < 50; ++i) service.Set("a", i, "burst", Device, {});
    // Polls every 10 ms for at most 500 rounds, about five seconds, and returns the condition's
    // final state, so a slow machine only waits longer.
    auto waitFor = [](auto condition) {
        for (int i = 0; i < 500 && !condition(); ++i) std::this_thread::sleep_for(10ms);
        return condition();
    };
    // The main file alone is not enough: as long as its backup is there, the write has not
    // finished.
    EXPECT_TRUE(waitFor([&] { return Files::Exists(MainFile("burst/ds")) && !Files::Exists(MainFile("burst/db")); }));
    EXPECT_EQ(service.writes, 1);

    // One domain that can't be written holds up neither itself nor the others for good.
    LogCapture log;
    // A plain file takes the name that the domain's folder needs, so this domain can't be written
    // until the file is deleted below. A later retry then succeeds without another Set.
    Files::Write(MainFile("blocked"), "a file where a folder should be");
    service.Set("a", 1, "blocked", Device, {});
    service.Set("a", 1, "free", Device, {});
    EXPECT_TRUE(waitFor([&] { return Files::Exists(MainFile("free/ds")); }));
    Files::Delete(MainFile("blocked"));
    EXPECT_TRUE(waitFor([&] { return Files::Exists(MainFile("blocked/ds")); }));
}

TEST_F(LocalPersistence, DeletesFilesWithTheirLastKey) {
    LocalPersistenceService service;
    EXPECT_THAT(service.GetDomains(Device, {}), IsEmpty());
    service.Set("a", 1, "shop", Device, {});
    EXPECT_THAT(service.GetDomains(Device, {}), ElementsAre("shop"));
    service.SyncPendingChanges();
    EXPECT_THAT(service.GetDomains(Device, {}), ElementsAre("shop"));
    service.Delete("a", "shop", Device, {});
    // The list follows the changes in memory: "shop" is gone at once, although its file stays
    // until the next sync.
    EXPECT_THAT(service.GetDomains(Device, {}), IsEmpty());
    service.SyncPendingChanges();
    EXPECT_FALSE(Files::Exists(MainFile("shop/ds")));
}

TEST_F(LocalPersistence, KeepsEveryNameBelowItsFolder) {
    // Used as paths unchanged, these would leave the folder, fall together or meet the service's
    // own files: domain "a" keeps a file "ds", where domain "a/ds" would need a folder.
    const std::vector<std::string> names{"..", "../../x", "/etc", "a//b", "a/./b", "%", "%2E", "a\nb", "a/ds", "a", "a/ub"};
    {
        LocalPersistenceService service;
        for (const std::string& name : names) {
            service.Set("name", name, name, Device, {});
            service.Set("name", name, "users", User, name);
        }
    }
    LocalPersistenceService service;
    for (const std::string& name : names) {
        EXPECT_EQ(service.Get("name", name, Device, {}, std::string()), name);
        EXPECT_EQ(service.Get("name", "users", User, name, std::string()), name);
    }
    EXPECT_THAT(service.GetDomains(Device, {}), testing::UnorderedElementsAreArray(names));
    EXPECT_THAT(service.GetPersistedUserIds(), testing::UnorderedElementsAreArray(names));
    // Eleven names as domains and again as user ids make 22 files, and the key makes 23. Two names
    // sharing a file would lower the count.
    std::vector<std::string> files = Files::List(folder.Path());
    EXPECT_EQ(files.size(), 2 * names.size() + 1) << "and the device's key";
}

TEST_F(LocalPersistence, TakesChangesFromAllThreads) {
    LocalPersistenceService service;
    // So short a period lets background writes fall between the calls of the threads.
    service.SyncPeriod = 1ms;
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 4; ++thread)
        threads.emplace_back([&, thread] {
            // Threads 0 and 2 share "d0", 1 and 3 share "d1". Each has a key of its own, so it
            // must read back exactly what it has just set.
            std::string domain = "d" + std::to_string(thread % 2);
            for (int i = 0; i < 50; ++i) {
                service.Set(std::to_string(thread), i, domain, Device, {});
                EXPECT_EQ(service.Get(std::to_string(thread), domain, Device, {}, -1), i);
                if (i % 10 == 0) service.GetDomains(Device, {});
            }
        });
    for (std::thread& thread : threads) thread.join();
    // Load reads through another service while this one still lives, so the changes have to be on
    // disk first.
    service.SyncPendingChanges();
    for (int thread = 0; thread < 4; ++thread) EXPECT_EQ(Load(std::to_string(thread), "d" + std::to_string(thread % 2)), 49);
}

// A user with a fixed id; nullopt makes a user without one.
struct SomeUser final : Corvalen::User::IUser {
    explicit SomeUser(std::optional<std::string> id) : id(std::move(id)) {}
    std::optional<std::string> UserId() const override { return id; }
    std::optional<std::string> id;
};

TEST(PersistenceService, FollowsTheCurrentUserAndTheApplication) {
    TemporaryPlayerFolder folder;
    // Declared after the folder and so destroyed before it: the folder is still there when the
    // world ends.
    TestWorld world;
    // With no user set, an empty id means the empty user; after SetUser the same call stores under
    // "7".
    PersistenceService::Set("k", 1, "d", User, {});
    EXPECT_EQ(PersistenceService::Get("k", "d", User, "", 0), 1) << "nobody in particular";
    // SetUser is called on the concrete service. The cast to a reference throws std::bad_cast if
    // another implementation is in place.
    auto& users = dynamic_cast<Corvalen::User::DefaultUserService&>(Corvalen::User::UserService::Implementation());
    users.SetUser(std::make_shared<SomeUser>("7"));
    PersistenceService::Set("k", 2, "d", User, {});
    EXPECT_EQ(PersistenceService::Get("k", "d", User, "7", 0), 2);

    EXPECT_FALSE(Files::Exists(folder.Path() + "/kr1/d/u7s"));
    // Pausing writes pending changes before it returns, and so does quitting below; neither waits
    // for the timer.
    World::Current().SetPaused(true);
    EXPECT_TRUE(Files::Exists(folder.Path() + "/kr1/d/u7s"));
    PersistenceService::Set("k", 3, "quit", User, {});
    World::Current().Quit();
    EXPECT_TRUE(Files::Exists(folder.Path() + "/kr1/quit/u7s"));
    EXPECT_TRUE(Corvalen::Core::ApplicationEvents::IsQuitting());
}

TEST(VolatilePersistence, KeepsEverythingInMemory) {
    TemporaryPlayerFolder folder;
    VolatilePersistenceService service;
    service.Set("k", 5, "", Device, {});
    EXPECT_EQ(service.Get("k", "_", Device, {}, int64_t{0}), 5);
    EXPECT_EQ(service.Get("k", "_", Device, {}, std::string("none")), "none");
    // Text is converted when a number is asked for: "12" gives 12, while "twelve" can't be read
    // and gives the default -1.
    for (auto [text, number] : {std::pair{"12", 12}, {"twelve", -1}}) {
        service.Set("text", std::string(text), "_", Device, {});
        EXPECT_EQ(service.Get("text", "_", Device, {}, -1), number);
    }
    service.DeleteDomain("_", Device, {});
    EXPECT_THAT(service.GetDomains(Device, {}), IsEmpty());
    service.Set("k", 5, "", Device, {});
    service.Delete("k", "_", Device, {});
    // Here a domain outlives its last key and only DeleteDomain removes it, unlike in the service
    // that writes files.
    EXPECT_THAT(service.GetDomains(Device, {}), ElementsAre("_"));
    service.Set("k", 5, "d", User, "");
    EXPECT_THAT(service.GetPersistedUserIds(), ElementsAre("_"));
    EXPECT_THAT(Files::List(folder.Path()), IsEmpty());
}

TEST(UserService, TellsOnlyAboutAnotherId) {
    TestWorld world;
    using namespace Corvalen::User;
    struct Listener : Tracked {
        void Updated(UserPointer from, UserPointer to) {
            // Writes the old user's id and whether there is a new user: "1>-" is a change from
            // user "1" to nobody.
            told.push_back((from ? from->UserId().value_or("null") : "-") + ">" + (to ? "user" : "-"));
        }
        std::vector<std::string> told;
    } listener;
    UserService::UserUpdated.Add(&listener, &Listener::Updated);
    DefaultUserService service;
    auto first = std::make_shared<SomeUser>("1");
    // A user without an id counts as nobody, so this tells nothing, and the next change still
    // starts from "-" rather than "null".
    service.SetUser(std::make_shared<SomeUser>(std::nullopt));
    service.SetUser(first);
    // The same id in another object is no change either: the service tells nothing and keeps the
    // first object.
    service.SetUser(std::make_shared<SomeUser>("1"));
    EXPECT_EQ(service.User(), first);
    service.SetUser(nullptr);
    EXPECT_THAT(listener.told, ElementsAre("->user", "1>-"));
    // The event belongs to the class, not to the local service, so the listener has to be taken
    // out here.
    UserService::UserUpdated.Clear();
}

// Services

class ITestService {
public:
    virtual ~ITestService() = default;
};
// Shared by all TestService objects, the provider's own default included, so the test clears it
// first.
std::vector<std::string> told;

class TestService : public Asset, public ITestService, public Corvalen::Core::IServiceImplementation {
public:
    using Provider = Corvalen::Core::ServiceProvider<ITestService, TestService>;
    // The provider makes its default without a name from the test; this one identifies it in the
    // expected list.
    TestService() { name = "default"; }
    void SetSelfAsImplementation() override { Provider::SetImplementation(this); }
    void OnSetAsImplementation(Tracked* previous) override {
        // Crosses from Tracked to Asset to get the name, so a previous implementation has to be an
        // Asset.
        told.push_back(name + " after " + (previous ? dynamic_cast<Asset*>(previous)->name : "none"));
    }
    void OnRemovedAsImplementation() override { told.push_back(name + " removed"); }
};

TEST(ServiceProvider, TellsWhoComesAndGoes) {
    TestWorld world;
    told.clear();
    TestService first, second;
    first.name = "first";
    second.name = "second";
    ITestService& standard = TestService::Provider::Implementation();
    Corvalen::Core::ServicesRegistererAsset plain;
    Corvalen::Core::ServiceImplementationsContainer container;
    // The null entry is passed over, and the plain asset leaves no trace in the list of calls.
    container.services = {&plain, &first, nullptr, &second};
    container.RegisterServices();
    // second is already in place after the container's run, so setting it again must not add
    // another entry.
    second.SetSelfAsImplementation();
    EXPECT_EQ(&TestService::Provider::Implementation(), &second);
    // Null brings back the same default object instead of making a new one. In each exchange the
    // old implementation hears of its removal before the new one is told whom it follows.
    TestService::Provider::SetImplementation(nullptr);
    EXPECT_EQ(&TestService::Provider::Implementation(), &standard);
    EXPECT_THAT(told, ElementsAre("default after none", "default removed", "first after default", "first removed", "second after first",
                                  "second removed", "default after second"));
}

}  // namespace
