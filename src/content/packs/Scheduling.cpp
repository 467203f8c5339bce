/*
 * Chooses and begins the next operation of a category, one at a time. Work goes through the kinds
 * of operation in order; for each, EvaluateNextOperation takes the best eligible pack, and
 * WalkDependencies goes down from it to the pack that has to be handled first. BeginOperation then
 * fills ongoing and starts the work, and while isRunning is set Work begins nothing else. When a
 * walk is blocked, UndoWalk takes back its marks and the next best pack is tried. With no
 * candidate left, hasSomethingToDo is cleared and the worker rests.
 */
#include <algorithm>
#include <utility>

#include "content/packs/ZOAssetBundlesOperator.h"
#include "content/packs/ZOAssetBundlesWorker.h"
#include "engine/device/Device.h"
#include "engine/time/Clocks.h"

// How a category chooses what is done next.
namespace Corvalen::ZOAssetBundles {

namespace {

constexpr double pauseAfterErrors = 2, betweenLooksAtMemory = 1;  // seconds

bool Contains(const std::vector<AssetBundleState*>& list, const AssetBundleState* bundle) {
    return std::ranges::find(list, bundle) != list.end();
}
void AddOnce(std::vector<AssetBundleState*>& list, AssetBundleState* bundle) {
    if (!Contains(list, bundle)) list.push_back(bundle);
}

/// Both have a time, and the first one has the earlier.
bool IsEarlier(double first, double second) {
    // A missing time is -1, and no positive first is below that, so the answer is false whenever
    // either is missing.
    return first > 0 && first < second;
}

}  // namespace

void ZOAssetBundlesWorker::Work() {
    if (pause) return;
    // The two timers come before the check of hasSomethingToDo, because they can set it while the
    // worker rests.
    if (secondChanceAt > 0 && RealTime::Now() >= secondChanceAt) GiveSecondChance();
    if (lookAtMemoryAt > 0 && RealTime::Now() >= lookAtMemoryAt) {
        lookAtMemoryAt = RealTime::Now() + betweenLooksAtMemory;
        hasSomethingToDo |= MayUnload();
    }
    if (!hasSomethingToDo || ongoing.isRunning || !manifestReady) return;
    if (!debugCanWork && !std::exchange(debugWorkThisFrame, false)) return;
    if (AssetBundleState* damaged = std::exchange(refreshCacheBundle, nullptr)) {
        if (damaged->usage.ShouldBeDeleted()) EvaluateNextOperation(Operation::Delete, damaged);
        return;
    }
    using enum Operation;
    static constexpr Operation usual[] = {ResolvePendingUnload, Unload, Load, Delete, Download};
    static constexpr Operation afterUnload[] = {Load, Delete, Download, Unload, ResolvePendingUnload};  // what was wanted instead may wait
    bool isAnyWaiting = false;
    for (const Operation kind : ongoing.kind == ResolvePendingUnload ? afterUnload : usual) {
        if (kind == ResolvePendingUnload && !MayUnload()) continue;
        const CandidateEvaluationResult result = EvaluateNextOperation(kind);
        if (result == CandidateEvaluationResult::Found) return;
        // Blocked packs and those in their pause after errors count as waiting: hasSomethingToDo
        // stays true and the next call looks again.
        isAnyWaiting |= result != CandidateEvaluationResult::NotFound;
    }
    if (isAnyWaiting) return;
    hasSomethingToDo = false;
    // A single permission lasts until the work is done, so it covers more than the first pack that
    // was waiting.
    if (onDemandUnloads == OnDemandUnloads::Once) onDemandUnloads = OnDemandUnloads::Forbidden;
    // Packs that wait for unloading would be forgotten while the worker rests, so memory is looked
    // at about once a second until its use rises above the budget.
    const bool waitsForMemory = defaultBehaviours.ramHandlingCriteria.unloadingCriteria == UnloadingCriteria::IfExceedMemoryBudget &&
                                BestCandidate(Operation::ResolvePendingUnload, {});
    lookAtMemoryAt = waitsForMemory ? RealTime::Now() + betweenLooksAtMemory : 0;
    OnCurrentWorkDone();
}

bool ZOAssetBundlesWorker::MayUnload() const {
    const RAMHandlingCriteria& criteria = defaultBehaviours.ramHandlingCriteria;
    switch (criteria.unloadingCriteria) {
        case UnloadingCriteria::Always: return true;
        // The shift turns bytes into whole MiB and drops the rest: with a budget of 512, unloading
        // begins at 513 MiB, not at 512 MiB and one byte.
        case UnloadingCriteria::IfExceedMemoryBudget: return Device::UsedMemory() >> 20 > static_cast<uint64_t>(criteria.memoryBudget);
        case UnloadingCriteria::OnDemand: return onDemandUnloads != OnDemandUnloads::Forbidden;
        case UnloadingCriteria::Never: return false;
    }
    return false;
}

// Each blocked round puts at least the elected pack into the excluded ones, so the loop comes to
// an end. A given pack is tried once and without IsEligible, so the caller answers for it.
// Excluded means that there were candidates but they were blocked.
ZOAssetBundlesWorker::CandidateEvaluationResult ZOAssetBundlesWorker::EvaluateNextOperation(Operation kind, AssetBundleState* given) {
    Chain excluded;
    while (AssetBundleState* elected = given ? given : BestCandidate(kind, excluded)) {
        Chain chain;
        AssetBundleState* blocking = nullptr;
        if (AssetBundleState* operational = WalkDependencies(kind, *elected, excluded, chain, blocking))
            return BeginOperation(kind, *elected, *operational);
        UndoWalk(kind, *elected, *blocking, chain);
        excluded.insert(excluded.end(), chain.begin(), chain.end());
        if (given) break;
    }
    return excluded.empty() ? CandidateEvaluationResult::NotFound : CandidateEvaluationResult::Excluded;
}

AssetBundleState* ZOAssetBundlesWorker::BestCandidate(Operation kind, const Chain& excluded) const {
    AssetBundleState* best = nullptr;
    for (const auto& bundle : bundles.GetAllBundles())
        if (IsEligible(kind, *bundle) && !Contains(excluded, bundle.get()) && (!best || IsBetter(kind, *bundle, *best)))
            best = bundle.get();
    return best;
}

// Goes down one dependency at a time until nothing below is left to do. If A needs B, B needs C
// and none is downloaded, the chain becomes A, B, C and C is returned; once C is in the cache, the
// next walk ends at B, then at A. On null, blocking names the dependency that is neither ready nor
// can be worked on now.
AssetBundleState* ZOAssetBundlesWorker::WalkDependencies(Operation kind, AssetBundleState& elected, const Chain& excluded, Chain& chain,
                                                         AssetBundleState*& blocking) {
    AssetBundleState* current = &elected;
    for (;;) {
        chain.push_back(current);
        if (kind != Operation::Download && kind != Operation::Load) return current;
        const bool isLoaded = current->loadedData && current->loadingState != LoadingState::WaitForUnloading;
        // The marks are set on all dependencies before the first is tested, since IsEligible and
        // IsFeasible ask the usage that they belong to.
        for (AssetBundleState* needed : current->dependencies) {
            if (kind == Operation::Download)
                AddOnce(needed->usage.cacheDependentBundles, current);
            else if (!isLoaded)
                AddOnce(needed->usage.ramDependentBundles, current);
        }
        AssetBundleState* next = nullptr;
        for (AssetBundleState* needed : current->dependencies) {
            // Packs that need each other would otherwise be walked in a circle without end.
            if (Contains(chain, needed)) continue;
            if (Contains(excluded, needed) || !IsFeasible(kind, *needed)) {
                blocking = needed;
                return nullptr;
            }
            if (!IsEligible(kind, *needed)) continue;
            next = needed;
            break;
        }
        if (!next) return current;
        current = next;
    }
}

// If the blocking pack is given up, so is each pack of the chain, as each needs the next.
// Otherwise it is lent the elected pack's priority, to get its turn sooner. The marks go in either
// case, but for a load, packs that have their data keep theirs.
void ZOAssetBundlesWorker::UndoWalk(Operation kind, const AssetBundleState& elected, AssetBundleState& blocking, const Chain& chain) {
    const auto errorsOf = [kind](AssetBundleState& bundle) -> CumulativeErrors& {
        return kind == Operation::Load ? bundle.loadingErrors : bundle.storingErrors;
    };
    const bool isGivenUp = errorsOf(blocking).IsCompromised();
    if (!isGivenUp) blocking.usage.AddPriorityModifier(elected.priority);
    for (size_t i = chain.size(); i-- > 0;) {
        AssetBundleState& bundle = *chain[i];
        if (kind == Operation::Download)
            RemoveCacheUsageFromDependencies(bundle);
        else if (!bundle.loadedData)
            RemoveRamUsageFromDependencies(bundle, false);
        if (isGivenUp) errorsOf(bundle).Compromise();
    }
}

ZOAssetBundlesWorker::CandidateEvaluationResult ZOAssetBundlesWorker::BeginOperation(Operation kind, AssetBundleState& elected,
                                                                                     AssetBundleState& operational) {
    // The elected pack's errors count, even if a dependency is worked on. Within 2 seconds of the
    // last such try nothing begins; the marks of the walk stay, and AddOnce keeps the next walk
    // from doubling them.
    const bool hasErrors = (kind == Operation::Download && elected.storingErrors.HasConsecutiveErrors()) ||
                           (kind == Operation::Load && elected.loadingErrors.HasConsecutiveErrors());
    if (hasErrors) {
        if (FrameTime::Now() - lastOperationWithErrorsDoneAt < pauseAfterErrors) return CandidateEvaluationResult::FoundWithErrors;
        lastOperationWithErrorsDoneAt = FrameTime::Now();
    }
    // This has to be filled in before Execute: the operator's report is checked against it, and
    // Unload clears isRunning there.
    ongoing.isRunning = true;
    ongoing.kind = kind;
    ongoing.elected = &elected;
    ongoing.operational = &operational;
    ongoing.priority = std::max(elected.VisiblePriority(), operational.VisiblePriority());
    if (kind == Operation::Download || kind == Operation::Delete) {
        operational.usage.firstCacheChangeRequestTime = -1;
        operational.usage.priorityModifier.reset();
    } else {
        operational.usage.firstRequestorChangeTime = -1;
    }
    Execute(kind, operational);
    return CandidateEvaluationResult::Found;
}

void ZOAssetBundlesWorker::Execute(Operation kind, AssetBundleState& bundle) {
    ZOAssetBundlesOperator& packs = *ZOAssetBundlesOperator::Instance();
    switch (kind) {
        case Operation::Download:
            bundle.storingState = StoringState::Downloading;
            return packs.DownloadBundle(category, bundle.bundleName, testEmulationParameters.NetworkDelay());
        case Operation::Load:
            bundle.loadingState = LoadingState::Loading;
            return packs.LoadBundle(category, bundle.bundleName, testEmulationParameters.DiskDelay());
        // The operator is given no work here, so no report would come to clear isRunning; Release
        // marks the pack and tells of it at once.
        case Operation::Unload: ongoing.isRunning = false; return Release(bundle, false);
        case Operation::Delete: bundle.storingState = StoringState::Clearing; return packs.RemoveBundle(category, bundle.bundleName);
        case Operation::ResolvePendingUnload:
            bundle.loadingState = LoadingState::Unloading;
            return packs.UnloadBundle(category, bundle.bundleName);
    }
}

bool ZOAssetBundlesWorker::IsEligible(Operation kind, const AssetBundleState& bundle) {
    const bool isInCache = bundle.storingState == StoringState::InCache;
    switch (kind) {
        case Operation::Download:
            return !bundle.storingErrors.IsCompromised() && bundle.storingState == StoringState::NotPresent &&
                   bundle.usage.ShouldBeDownloaded();
        case Operation::Load:
            // A pack that waits for unloading may be loaded too: it is wanted again before its
            // data went, and a finished load announces it anew.
            return !bundle.loadingErrors.IsCompromised() && bundle.usage.ShouldBeInRam() && isInCache &&
                   (bundle.loadingState == LoadingState::NotLoaded || bundle.loadingState == LoadingState::WaitForUnloading);
        case Operation::Unload: return bundle.loadingState == LoadingState::InRam && !bundle.usage.ShouldBeInRam();
        case Operation::Delete: return isInCache && bundle.usage.ShouldBeDeleted();
        case Operation::ResolvePendingUnload: return bundle.loadingState == LoadingState::WaitForUnloading && !bundle.usage.ShouldBeInRam();
    }
    return false;
}

// Asks whether a dependency leaves the way free. One that is ready passes as well as one that can
// be worked on; for Load, one that is neither in memory nor in the cache blocks.
bool ZOAssetBundlesWorker::IsFeasible(Operation kind, const AssetBundleState& bundle) {
    if (IsEligible(kind, bundle)) return true;
    return kind == Operation::Download ? bundle.storingState == StoringState::InCache
                                       : !bundle.loadingErrors.IsCompromised() && bundle.loadingState == LoadingState::InRam;
}

bool ZOAssetBundlesWorker::IsBetter(Operation kind, const AssetBundleState& bundle, const AssetBundleState& best) {
    if (kind == Operation::ResolvePendingUnload) return false;
    const BundlePriority &mine = bundle.VisiblePriority(), &bests = best.priority;
    if (kind == Operation::Download || kind == Operation::Load) {
        const bool isLoad = kind == Operation::Load;
        const CumulativeErrors &errors = isLoad ? bundle.loadingErrors : bundle.storingErrors,
                               &bestsErrors = isLoad ? best.loadingErrors : best.storingErrors;
        // Consecutive errors weigh more than priority: a troubled pack waits behind those without,
        // and so can't hold them up.
        if (errors.HasConsecutiveErrors() != bestsErrors.HasConsecutiveErrors()) return bestsErrors.HasConsecutiveErrors();
        if (mine == bests && !errors.HasErrors() && bestsErrors.HasErrors()) return true;
    }
    if (mine != bests) return mine > bests;
    // With all else equal, a request made at 12.0 goes before one at 15.5; if either time is
    // missing, the pack found first stays.
    return kind == Operation::Download || kind == Operation::Delete
               ? IsEarlier(bundle.usage.firstCacheChangeRequestTime, best.usage.firstCacheChangeRequestTime)
               : IsEarlier(bundle.usage.firstRequestorChangeTime, best.usage.firstRequestorChangeTime);
}

}  // namespace Corvalen::ZOAssetBundles
