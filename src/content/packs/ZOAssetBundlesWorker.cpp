/*
 * Holds one category's wishes about its packs and what is known of them. Most requests change a
 * pack's usage, priority or errors and raise hasSomethingToDo; the transfers and disk work are
 * left to the operator, which is called directly here to join or leave, to abort, to free memory
 * at once and to look things up. Initialize has to come first, since without a category name no
 * pack can be declared. RefreshState brings a pack in line with the operator's cache, memory and
 * manifest, and links it with the packs it needs. Most queries read the states kept here, and
 * progress asks the operator while an operation isn't done.
 */
#include "content/packs/ZOAssetBundlesWorker.h"

#include <algorithm>

#include "content/packs/Pack.h"
#include "content/packs/ZOAssetBundlesOperator.h"
#include "engine/data/Expect.h"
#include "engine/data/Log.h"
#include "engine/data/Utf8.h"
#include "engine/time/Clocks.h"

// What the category is told and asked; Scheduling.cpp chooses what is done, Reports.cpp takes what came of it.
namespace Corvalen::ZOAssetBundles {

// A copy takes the settings and none of the state. Category and packs stay behind, and the
// operator knows the other worker by its address, so the copy has to be initialized for itself.
ZOAssetBundlesWorker::ZOAssetBundlesWorker(const ZOAssetBundlesWorker& other)
    : ImportanceLevel(other.ImportanceLevel),
      testEmulationParameters(other.testEmulationParameters),
      defaultBehaviours(other.defaultBehaviours) {}

void ZOAssetBundlesWorker::Initialize(const std::string& absolutePath, const SetupWebOperationCriteria& criteria) {
    // An empty category is the mark of a worker that hasn't begun; DeclareBundle relies on it too.
    Expect(category.empty(), "a category of content packs begins once");
    ZOAssetBundlesOperator* packs = ZOAssetBundlesOperator::Instance();
    Expect(packs, "content packs need a ZOAssetBundlesOperator in a scene");
    // The last part of the path is the name: "content/maps" gives "maps". Without a slash, rfind
    // returns npos, which plus 1 wraps to 0, so the whole path is taken.
    category = absolutePath.substr(absolutePath.rfind('/') + 1);
    webCriteria = criteria;
    beganAt = RealTime::Now();
    hasSomethingToDo = true;
    // Comes last, so that the name and the criteria are set before the operator gets hold of the
    // worker.
    packs->Subscribe(*this, absolutePath);
}

// The operator may be gone before the worker, so its absence is accepted here, while Initialize
// insists on it.
void ZOAssetBundlesWorker::Destroy() {
    if (ZOAssetBundlesOperator* packs = ZOAssetBundlesOperator::Instance()) packs->Unsubscribe(*this);
}

void ZOAssetBundlesWorker::ConfigureDefaultBehaviours(const DefaultBehaviours& behaviours) {
    defaultBehaviours = behaviours;
    // Packs declared earlier get the new defaults too, which replaces what was set for them one by
    // one. Those known merely as dependencies are left out; they get the defaults when
    // DeclareBundle makes them declared ones.
    for (const auto& bundle : bundles.GetAllBundles())
        if (!bundle->dependencyOnly) bundle->usage.ReSetup(behaviours.autoDownload, behaviours.autoLoad);
    hasSomethingToDo = true;
}

// What there is

void ZOAssetBundlesWorker::DeclareBundle(const std::string& name, bool managed) {
    // What is declared before Initialize is dropped, not kept for later.
    if (category.empty()) return;
    const std::string trimmed(Utf8::Trimmed(name));
    AssetBundleState* known = bundles.GetBundle(trimmed);
    if (!known) {
        Declare(trimmed, managed, false);
        return;
    }
    // Management can be added by a later declaration but not taken away: declaring a managed pack
    // again with false leaves it managed.
    if (managed && !known->managed) known->managed = hasSomethingToDo = true;
    // A pack that so far was just needed by another becomes a declared one and gets the default
    // behaviours. One that was declared already returns here, so that declaring it twice doesn't
    // undo what has been set for it since.
    if (!std::exchange(known->dependencyOnly, false)) return;
    known->usage.ReSetup(defaultBehaviours.autoDownload, defaultBehaviours.autoLoad);
    hasSomethingToDo = true;
}
void ZOAssetBundlesWorker::DeclareBundles(const Names& names, bool managed) {
    for (const std::string& name : names) DeclareBundle(name, managed);
}

void ZOAssetBundlesWorker::Declare(const std::string& name, bool managed, bool dependencyOnly) {
    if (!Pack::IsName(name)) {
        // An empty name is passed over in silence; another unfit one is worth a warning.
        if (!name.empty()) Log::Warning("No content pack of {} can be named \"{}\".", category, name);
        return;
    }
    AssetBundleState* bundle = bundles.AddBundle(name, managed, dependencyOnly);
    if (!bundle) return;
    if (!dependencyOnly) bundle->usage.ReSetup(defaultBehaviours.autoDownload, defaultBehaviours.autoLoad);
    // RefreshState uses the manifest without checking for null, so until it is ready a pack is
    // merely listed.
    if (!manifestReady) return;
    RefreshState(*bundle);
    hasSomethingToDo = true;
}

// Does nothing while stateComputed is set; whoever wants a pack looked at again has to clear that
// first. The dependents lists it writes belong to the needed packs, not to this one.
void ZOAssetBundlesWorker::RefreshState(AssetBundleState& bundle) {
    if (bundle.stateComputed) return;
    const ZOAssetBundlesOperator& packs = *ZOAssetBundlesOperator::Instance();
    bundle.storingErrors = bundle.loadingErrors = bundle.cacheRefreshErrors = {};
    bundle.loadingCompromizedBecauseOfStoring = bundle.gaveWay = false;
    bundle.storingState = packs.IsInCache(category, bundle.bundleName) ? StoringState::InCache : StoringState::NotPresent;
    bundle.loadedData = packs.GetLoaded(category, bundle.bundleName);
    // What the operator has in memory decides. A pack that waits for unloading goes on waiting as
    // long as its data is there; any other state becomes InRam with data and NotLoaded without.
    if (!bundle.loadedData)
        bundle.loadingState = LoadingState::NotLoaded;
    else if (bundle.loadingState != LoadingState::WaitForUnloading)
        bundle.loadingState = LoadingState::InRam;
    bundle.stateComputed = true;  // before its dependencies: they may form a circle

    // The old links are cut from both sides. Otherwise a pack that the manifest no longer names as
    // a dependency would still count this one among its dependents.
    for (AssetBundleState* needed : std::exchange(bundle.dependencies, {})) {  // a new manifest may name others
        std::erase(needed->usage.cacheDependentBundles, &bundle);
        std::erase(needed->usage.ramDependentBundles, &bundle);
    }
    const CategoryManifest::Entry* entry = packs.GetManifest(category)->Find(bundle.bundleName);
    // A pack the manifest doesn't know keeps its cache and memory state but ends up without
    // dependencies.
    if (!entry) return;
    // The needed packs are entered before they are linked. With the manifest ready, Declare
    // refreshes each newly added one as well, so the chain is followed down: if a needs b and b
    // needs c, refreshing a brings in b, and b brings in c.
    for (const std::string& needed : entry->dependencies) Declare(needed, false, true);
    bundles.AddDependencies(bundle, entry->dependencies);
    // The search keeps a pack from standing twice in a list, for instance when a dependency is
    // named twice.
    const auto addTo = [&bundle](std::vector<AssetBundleState*>& dependents) {
        if (std::ranges::find(dependents, &bundle) == dependents.end()) dependents.push_back(&bundle);
    };
    // A dependent counts just where it is itself: if a is in the cache but not in memory, the b it
    // needs gets a among its cache dependents and not among its memory dependents.
    for (AssetBundleState* needed : bundle.dependencies) {
        if (bundle.storingState == StoringState::InCache) addTo(needed->usage.cacheDependentBundles);
        if (bundle.loadingState == LoadingState::InRam) addTo(needed->usage.ramDependentBundles);
    }
}

void ZOAssetBundlesWorker::SetBundlePriority(const std::string& name, PriorityLayer layer, int grade, bool promoteOnly,
                                             bool silentDeclare) {
    if (silentDeclare && !BundleExists(name)) DeclareBundle(name);
    // Looked up again, because declaring may have been refused, by a bad name or by a worker that
    // hasn't begun. An unknown name is then ignored.
    if (AssetBundleState* bundle = bundles.GetBundle(name)) bundle->priority.Set(layer, grade, promoteOnly);
}
void ZOAssetBundlesWorker::SetBundlesPriority(const Names& names, PriorityLayer layer, int grade, bool promoteOnly, bool silentDeclare) {
    for (const std::string& name : names) SetBundlePriority(name, layer, grade, promoteOnly, silentDeclare);
}
void ZOAssetBundlesWorker::SetAllBundlesPriority(PriorityLayer layer, int grade, bool promoteOnly) {
    for (const auto& bundle : bundles.GetAllBundles()) bundle->priority.Set(layer, grade, promoteOnly);
}
void ZOAssetBundlesWorker::SetBundlePriorityLists(const Names& high, const Names& standard) {
    // All packs sink to Low first, so that one on neither list loses the layer it had. The high
    // list is applied after the standard one, so a name on both ends up High.
    SetAllBundlesPriority(PriorityLayer::Low);
    SetBundlesPriority(standard, PriorityLayer::Standard, -1, true);
    SetBundlesPriority(high, PriorityLayer::High, -1, true);
}

// Gives a pack another chance after failures. Its dependencies are cleared along with it, since a
// failure of one of them would hold it back just as well.
void ZOAssetBundlesWorker::ClearErrors(Operation kind, AssetBundleState& bundle) {
    std::vector<AssetBundleState*> all = BundleDataHolder::GetAllDependencies(bundle);
    all.push_back(&bundle);
    for (AssetBundleState* one : all) {
        // Where loading was given up because of storing, both kinds of errors go, whichever was
        // asked for: a load request then also clears storingErrors and gaveWay. Without the mark,
        // a load request leaves the storing errors alone.
        const bool both = std::exchange(one->loadingCompromizedBecauseOfStoring, false);
        if (both || kind == Operation::Load) one->loadingErrors = one->cacheRefreshErrors = {};
        if (both || kind == Operation::Download) {
            one->storingErrors = {};
            one->gaveWay = false;
        }
    }
}

void ZOAssetBundlesWorker::SetBundleAsDownloadable(const std::string& name, bool downloadable) {
    AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle) return;
    // Allowing the download again forgets earlier failures; forbidding it also stops one that is
    // under way, since the flag by itself doesn't reach the operator.
    if (downloadable)
        ClearErrors(Operation::Download, *bundle);
    else
        ZOAssetBundlesOperator::Instance()->Abort(LowLevelOperationType::BundleDownload, category, name);
    bundle->usage.SetShouldBeDownloaded(downloadable);
    hasSomethingToDo = true;
}
void ZOAssetBundlesWorker::SetBundlesAsDownloadable(const Names& names, bool downloadable) {
    for (const std::string& name : names) SetBundleAsDownloadable(name, downloadable);
}

// Stops the running download but leaves the wish for the pack as it was, unlike
// SetBundleAsDownloadable with false. A running load isn't touched.
void ZOAssetBundlesWorker::ResetCurrentDownload() {
    if (ongoing.isRunning && ongoing.kind == Operation::Download)
        ZOAssetBundlesOperator::Instance()->Abort(LowLevelOperationType::BundleDownload, category, ongoing.operational->bundleName);
}

void ZOAssetBundlesWorker::RequestClearBundle(const std::string& name, bool clearAllDependentBundle) {
    AssetBundleState* first = bundles.GetBundle(name);
    if (!first) return;
    std::vector<AssetBundleState*> asked = {first};
    // The list grows while it is walked, hence the index: push_back may move the elements, which
    // would break an iterator. If map needs a and a needs b, clearing b with dependents takes b,
    // then a, then map. The search before adding keeps a circle from running forever.
    for (size_t i = 0; i < asked.size(); ++i) {
        AssetBundleState& bundle = *asked[i];
        // The wish to have the pack is withdrawn together with the order to delete it; with both
        // standing, it would be wanted again as soon as it was gone.
        bundle.usage.SetShouldBeDownloaded(false);
        bundle.usage.SetShouldBeDeleted(true);
        ZOAssetBundlesOperator::Instance()->Abort(LowLevelOperationType::BundleDownload, category, bundle.bundleName);
        if (!clearAllDependentBundle) break;
        for (AssetBundleState* dependent : bundle.usage.cacheDependentBundles)
            if (std::ranges::find(asked, dependent) == asked.end()) asked.push_back(dependent);
    }
    hasSomethingToDo = true;
}

void ZOAssetBundlesWorker::RequestClearBundles(const Names& names, bool clearAllDependentBundle) {
    for (const std::string& name : names) RequestClearBundle(name, clearAllDependentBundle);
}

void ZOAssetBundlesWorker::RequestLoadBundle(const std::string& name, IBundleRequestor* requestor) {
    AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle) return;
    // Done before the requestor is looked at, so asking again for a pack that failed works as a
    // retry even when AddRequestor returns false.
    ClearErrors(Operation::Load, *bundle);
    hasSomethingToDo = true;
    if (!bundle->usage.AddRequestor(requestor)) return;
    // An unload under way is called off, because the pack is wanted again. If the pack is in
    // memory, the requestor is called before this method returns, so it must be ready for that
    // when it asks.
    if (bundle->loadingState == LoadingState::Unloading)
        ZOAssetBundlesOperator::Instance()->Abort(LowLevelOperationType::BundleUnload, category, name);
    else if (bundle->loadingState == LoadingState::InRam)
        requestor->OnRequestedBundleLoaded(name, bundle->loadedData);
}
void ZOAssetBundlesWorker::RequestLoadBundles(const Names& names, IBundleRequestor* requestor) {
    for (const std::string& name : names) RequestLoadBundle(name, requestor);
}
void ZOAssetBundlesWorker::RequestUnloadBundle(const std::string& name, IBundleRequestor* requestor) {
    AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle) return;
    // The requestor is taken off before Release, so that the pack is looked at without it. Other
    // requestors and the default wish stay in force.
    bundle->usage.RemoveRequestor(requestor);
    Release(*bundle, true);
    hasSomethingToDo = true;
}
void ZOAssetBundlesWorker::RequestUnloadBundles(const Names& names, IBundleRequestor* requestor) {
    for (const std::string& name : names) RequestUnloadBundle(name, requestor);
}
void ZOAssetBundlesWorker::RequestForcedUnloadBundle(const std::string& name) {
    AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle) return;
    // Drops each claim on the pack itself, the default one and those of all requestors, whoever
    // they are. Packs in memory that depend on it are not changed here.
    bundle->usage.SetShouldBeInRamByDefault(false);
    bundle->usage.ClearRequestors();
    Release(*bundle, true);
    hasSomethingToDo = true;
}
void ZOAssetBundlesWorker::RequestForcedUnloadBundles(const Names& names) {
    for (const std::string& name : names) RequestForcedUnloadBundle(name);
}
void ZOAssetBundlesWorker::SetLoadBundleByDefault(const std::string& name, bool shouldBeLoaded) {
    AssetBundleState* bundle = bundles.GetBundle(name);
    if (!bundle) return;
    // The default wish stands beside the requestors: taking it back doesn't remove any of them.
    bundle->usage.SetShouldBeInRamByDefault(shouldBeLoaded);
    if (shouldBeLoaded)
        ClearErrors(Operation::Load, *bundle);
    else
        Release(*bundle, true);
    hasSomethingToDo = true;
}

void ZOAssetBundlesWorker::SetLoadBundlesByDefault(const Names& names, bool shouldBeLoaded) {
    for (const std::string& name : names) SetLoadBundleByDefault(name, shouldBeLoaded);
}

void ZOAssetBundlesWorker::EnableOnDemandUnloads(bool value) {
    onDemandUnloads = value ? OnDemandUnloads::Allowed : OnDemandUnloads::Forbidden;
    // Allowing unloads may set waiting packs free, so there is work; forbidding them makes none,
    // but |= keeps what was already pending. The modes share one field, so the latest call wins,
    // also over a permission given for one time.
    hasSomethingToDo |= value;
}
void ZOAssetBundlesWorker::EnableUnloadsOnDemandOnce() {
    onDemandUnloads = OnDemandUnloads::Once;
    hasSomethingToDo = true;
}

void ZOAssetBundlesWorker::FreeMemoryImmediate() {
    // A pack that leaves may release the ones it needs, and those may stand earlier in the list,
    // so passes are repeated until one frees nothing. With b listed before a, and a needing b, the
    // first pass can free a, the second b, and the third ends the loop.
    for (bool isAnyGone = true; isAnyGone;) {
        isAnyGone = false;
        for (const auto& bundle : bundles.GetAllBundles()) {
            if (bundle->loadingState != LoadingState::WaitForUnloading) continue;
            // A pack the operator is working on is skipped, not waited for, so some may still be
            // in memory afterwards.
            if (!ZOAssetBundlesOperator::Instance()->ForceSafeUnloadBundle(category, bundle->bundleName)) continue;
            // The operator doesn't report a forced unload, so the worker has to note it here and
            // release the dependencies itself.
            RegisterUnloaded(*bundle);
            for (AssetBundleState* needed : bundle->dependencies) Release(*needed, false);
            isAnyGone = true;
        }
    }
}

// Queries

ZOAssetBundlesWorker::Names ZOAssetBundlesWorker::NamesOf(const std::function<bool(const AssetBundleState&)>& isWanted) const {
    Names names;
    for (const auto& bundle : bundles.GetAllBundles())
        if (isWanted(*bundle)) names.push_back(bundle->bundleName);
    return names;
}

ZOAssetBundlesWorker::Names ZOAssetBundlesWorker::GetDeclaredBundles() const {
    return NamesOf([](const AssetBundleState&) { return true; });
}
// Goes by each pack's own state. A pack can be listed here while IsBundleInCache denies it,
// because one of its dependencies is missing.
ZOAssetBundlesWorker::Names ZOAssetBundlesWorker::GetCachedBundles() const {
    return NamesOf([](const AssetBundleState& bundle) { return bundle.storingState == StoringState::InCache; });
}
// Packs that wait for unloading are left out, although their data is still in memory.
ZOAssetBundlesWorker::Names ZOAssetBundlesWorker::GetInRamBundles() const {
    return NamesOf([](const AssetBundleState& bundle) { return bundle.loadingState == LoadingState::InRam; });
}
ZOAssetBundlesWorker::Names ZOAssetBundlesWorker::GetBundlesByPriority(PriorityLayer layer) const {
    return NamesOf([layer](const AssetBundleState& bundle) { return bundle.priority.layer == layer; });
}
ZOAssetBundlesWorker::Names ZOAssetBundlesWorker::GetFilteredBundles(unsigned states, unsigned declarations,
                                                                     std::optional<PriorityLayer> layer) const {
    return NamesOf([&](const AssetBundleState& bundle) {
        // A pack has one flag out of each of four pairs, and the masks must admit all four.
        // Something in the cache but not loaded needs both InCache and NotInRam in states; a mask
        // with neither flag of a pair finds nothing. To ignore a pair, pass both its flags.
        const unsigned isStored = bundle.storingState == StoringState::InCache ? BundleStateFilter::InCache : BundleStateFilter::NotInCache,
                       isLoaded = bundle.loadingState == LoadingState::InRam ? BundleStateFilter::InRam : BundleStateFilter::NotInRam,
                       isManaged = bundle.managed ? BundleDeclarationFilter::Managed : BundleDeclarationFilter::Unmanaged,
                       isDeclared = bundle.dependencyOnly ? BundleDeclarationFilter::Dependency : BundleDeclarationFilter::Declared;
        return (states & isStored) && (states & isLoaded) && (declarations & isManaged) && (declarations & isDeclared) &&
               (!layer || bundle.priority.layer == *layer);
    });
}

ZOAssetBundlesWorker::Names ZOAssetBundlesWorker::GetBundleDependencies(const std::string& name, bool directOnly) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    Names names;
    // An unknown name gives the same empty list as a pack that needs nothing.
    if (!bundle) return names;
    for (const AssetBundleState* needed : directOnly ? bundle->dependencies : BundleDataHolder::GetAllDependencies(*bundle))
        names.push_back(needed->bundleName);
    return names;
}

bool ZOAssetBundlesWorker::IsBundleInCache(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    const auto isThere = [](const AssetBundleState* one) { return one->storingState == StoringState::InCache; };
    // A pack counts as there when its dependencies, direct and indirect, are there too, as it
    // can't be used without them.
    return bundle && isThere(bundle) && std::ranges::all_of(BundleDataHolder::GetAllDependencies(*bundle), isThere);
}
bool ZOAssetBundlesWorker::IsBundleInRam(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    const auto isThere = [](const AssetBundleState* one) { return one->loadingState == LoadingState::InRam; };
    return bundle && isThere(bundle) && std::ranges::all_of(BundleDataHolder::GetAllDependencies(*bundle), isThere);
}
bool ZOAssetBundlesWorker::AreAllBundlesInCache(const Names& names) const {
    // An empty list gives false; all_of by itself would call it true. An unknown name makes the
    // answer false as well.
    return !names.empty() && std::ranges::all_of(names, [this](const std::string& name) { return IsBundleInCache(name); });
}
bool ZOAssetBundlesWorker::AreAllBundlesInRam(const Names& names) const {
    return !names.empty() && std::ranges::all_of(names, [this](const std::string& name) { return IsBundleInRam(name); });
}
bool ZOAssetBundlesWorker::IsBundleDownloading(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    // Tells of the pack's own download; while one of its dependencies is being fetched this can be
    // false.
    return bundle && bundle->storingState == StoringState::Downloading;
}

std::shared_ptr<const Pack> ZOAssetBundlesWorker::GetBundleLoadedData(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    // The caller shares ownership, so the data object lives as long as the pointer is held, even
    // if the pack is unloaded meanwhile. A pack waiting for unloading is no longer handed out.
    return bundle && bundle->loadingState == LoadingState::InRam ? bundle->loadedData : nullptr;
}

float ZOAssetBundlesWorker::Progress(const std::string& name, bool isDone, LowLevelOperationType running) const {
    // The end is read from the worker's own state, so a finished pack shows 1 without an operation
    // to ask about.
    return isDone ? 1 : ZOAssetBundlesOperator::Instance()->GetOperationProgress(running, category, name);
}
float ZOAssetBundlesWorker::GetDownloadProgress(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    return bundle ? Progress(name, bundle->storingState == StoringState::InCache, LowLevelOperationType::BundleDownload) : 0;
}
float ZOAssetBundlesWorker::GetLoadProgress(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    return bundle ? Progress(name, bundle->loadingState == LoadingState::InRam, LowLevelOperationType::BundleLoad) : 0;
}
float ZOAssetBundlesWorker::GetUnloadProgress(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    // A pack that was never loaded counts as gone, so its unload progress is 1. An unknown name
    // gives 0.
    const auto isGone = [](LoadingState state) { return state == LoadingState::NotLoaded || state == LoadingState::Undefined; };
    return bundle ? Progress(name, isGone(bundle->loadingState), LowLevelOperationType::BundleUnload) : 0;
}
float ZOAssetBundlesWorker::GetDeleteProgress(const std::string& name) const {
    const AssetBundleState* bundle = bundles.GetBundle(name);
    // There are no steps between: 0 until the pack is absent, then 1, also for one that was never
    // fetched.
    return bundle && bundle->storingState == StoringState::NotPresent ? 1 : 0;
}

float ZOAssetBundlesWorker::Mean(const Names& names, float (ZOAssetBundlesWorker::*of)(const std::string&) const) const {
    float sum = 0;
    int counted = 0;
    for (const std::string& name : names) {
        // Unknown names are left out, not counted as 0: packs at 1 and 0.5 with one unknown name
        // give 1.5 / 2 = 0.75. Each pack weighs the same, whatever its size. If none is known, the
        // result is 0 and no division takes place.
        if (!BundleExists(name)) continue;
        sum += (this->*of)(name);
        ++counted;
    }
    return counted ? sum / static_cast<float>(counted) : 0;
}
float ZOAssetBundlesWorker::GetDownloadProgress(const Names& names) const {
    return Mean(names, &ZOAssetBundlesWorker::GetDownloadProgress);
}
float ZOAssetBundlesWorker::GetLoadProgress(const Names& names) const {
    return Mean(names, &ZOAssetBundlesWorker::GetLoadProgress);
}
float ZOAssetBundlesWorker::GetUnloadProgress(const Names& names) const {
    return Mean(names, &ZOAssetBundlesWorker::GetUnloadProgress);
}
float ZOAssetBundlesWorker::GetDeleteProgress(const Names& names) const {
    return Mean(names, &ZOAssetBundlesWorker::GetDeleteProgress);
}

PriorityLayer ZOAssetBundlesWorker::GetCurrentPriorityLayer() const {
    if (isInitializingManifests) return PriorityLayer::High;
    return IsWorking() && ongoing.kind ? ongoing.priority.layer : PriorityLayer::Low;
}

PriorityLayer ZOAssetBundlesWorker::GetMaxPriorityLayer() const {
    if (isInitializingManifests) return PriorityLayer::High;
    if (!IsWorking()) return PriorityLayer::Low;
    // Starts from what is running, then looks for wanted packs still missing that rank higher.
    // With a Standard download running and a High pack waiting, the answer is High.
    PriorityLayer most = ongoing.isRunning ? ongoing.priority.layer : PriorityLayer::Low;
    for (const auto& bundle : bundles.GetAllBundles()) {
        const bool needsDownload = bundle->usage.ShouldBeDownloaded() && bundle->storingState != StoringState::InCache;
        const bool needsLoad = bundle->usage.ShouldBeInRam() && bundle->loadingState != LoadingState::InRam;
        // A pack given up in either way no longer counts, for its download or its load; otherwise
        // one failure could keep the layer high with nothing left to come.
        const bool isGivenUp = bundle->storingErrors.IsCompromised() || bundle->loadingErrors.IsCompromised();
        if ((needsDownload || needsLoad) && !isGivenUp) most = std::max(most, bundle->VisiblePriority().layer);
    }
    return most;
}

bool ZOAssetBundlesWorker::HasCompromisedDownloads() const {
    return std::ranges::any_of(bundles.GetAllBundles(), [](const auto& bundle) {
        // Errors on a pack that is in the cache after all don't count.
        return bundle->storingState != StoringState::InCache && bundle->storingErrors.IsCompromised();
    });
}
bool ZOAssetBundlesWorker::HasCompromisedLoads() const {
    return std::ranges::any_of(bundles.GetAllBundles(), [](const auto& bundle) {
        // A pack waiting for unloading is still in memory, so its old loading errors don't count
        // either.
        const bool isThere = bundle->loadingState == LoadingState::InRam || bundle->loadingState == LoadingState::WaitForUnloading;
        return !isThere && bundle->loadingErrors.IsCompromised();
    });
}

}  // namespace Corvalen::ZOAssetBundles
