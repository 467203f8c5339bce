#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "core/utils/GameUtils.h"
#include "engine/objects/SceneObject.h"

/// Reusable copies of one template object, below one parent. Items that were destroyed elsewhere drop out by themselves.
template <typename T>
class QueuePool {
public:
    QueuePool(const T& newTemplate, SceneObject* parent, int count) : myTemplate(const_cast<T*>(&newTemplate)), myParent(parent) {
        for (int i = 0; i < count; ++i) CreateNewItemInstance();
    }

    /// A free item, or a new one; active.
    T& GetItemFromPool() {
        while (true) {
            if (poolQueue.empty()) CreateNewItemInstance();
            Ref<T> item = poolQueue.front();
            poolQueue.pop_front();
            if (!item) continue;
            item->Object().SetActive(true);
            return *item;
        }
    }

    /// The item must come from this pool and be in use.
    void ReleaseItem(T& item) {
        item.Object().SetActive(false);
        poolQueue.push_back(Ref<T>(&item));
    }

    void ReleaseAllItems() {
        DropDestroyed();
        poolQueue.clear();
        for (const Ref<T>& item : std::vector(poolList))
            if (item) ReleaseItem(*item);
    }

    /// Destroys the free items; those in use stay.
    void Clear() {
        for (const Ref<T>& item : std::exchange(poolQueue, {})) {
            std::erase(poolList, item);
            if (!item) continue;
            TransformExtension::DestroyChildrenRecursive(item->Object(), true);
            item->Object().Destroy();
        }
    }

    /// Every item, free or in use, in the order in which they were made.
    void ForEach(const std::function<void(T&)>& callback) {
        DropDestroyed();
        if (!callback) return;
        for (const Ref<T>& item : std::vector(poolList))
            if (item) callback(*item);
    }

private:
    void CreateNewItemInstance() {
        T& item = SceneObject::Clone(*myTemplate, myParent.Get(), Keep::Local);
        item.Object().SetActive(false);
        poolList.push_back(Ref<T>(&item));
        poolQueue.push_back(Ref<T>(&item));
    }
    void DropDestroyed() {
        std::erase_if(poolList, [](const Ref<T>& item) { return !item; });
    }

    std::vector<Ref<T>> poolList;
    std::deque<Ref<T>> poolQueue;
    Ref<T> myTemplate;
    Ref<SceneObject> myParent;
};
