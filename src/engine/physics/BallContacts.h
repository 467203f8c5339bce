#pragma once

// For the .cpp files of this folder only.

#include "engine/physics/ColliderShape.h"

/// Finds where a ball touches a mesh. The library would take each triangle by itself, so that balls trip over edges that lie flat in the
/// ground.
class BallOnMesh final : public btCollisionAlgorithm {
public:
    struct Maker final : btCollisionAlgorithmCreateFunc {
        btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& with, const btCollisionObjectWrapper* first,
                                                       const btCollisionObjectWrapper* second) override;
    };

    BallOnMesh(btCollisionAlgorithmConstructionInfo& with, const btCollisionObject* first, const btCollisionObject* second);
    ~BallOnMesh() override;

    void processCollision(const btCollisionObjectWrapper* first, const btCollisionObjectWrapper* second, const btDispatcherInfo& info,
                          btManifoldResult*) override;
    btScalar calculateTimeOfImpact(btCollisionObject*, btCollisionObject*, const btDispatcherInfo&, btManifoldResult*) override {
        return 1;
    }
    void getAllContactManifolds(btManifoldArray& all) override { all.push_back(contacts); }

private:
    btPersistentManifold* contacts;
    bool isOwner;
};

/// The same between different things: where the planks of a bridge end level with the ground, a ball must not feel the bank below them.
void MuteHiddenContacts(btDispatcher& dispatcher);
