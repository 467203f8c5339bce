// What the object core promises. Every figure is a ratio against plain code that is measured in the same run.

#include <cstdlib>
#include <functional>
#include <memory>
#include <new>

#include "Ratio.h"
#include "engine/objects/World.h"
#include "engine/time/Clocks.h"

// Raised by the replaced operator new below; main takes its value before and after one raise of an
// event, and the difference is what that raise took from the heap.
static int allocations = 0;

// Replacing the global operator new sends ordinary allocations here, those of the standard
// containers included. The array form calls this one by default, so the blocks of AllocateTheSame
// come through here as well.
void* operator new(size_t size) {
    allocations++;
    if (void* block = std::malloc(size)) return block;
    throw std::bad_alloc();
}
// Blocks come from malloc, so both forms of delete must hand them to free; the sized form has no
// use for the size.
void operator delete(void* block) noexcept {
    std::free(block);
}
void operator delete(void* block, size_t) noexcept {
    std::free(block);
}

namespace {

constexpr int many = 10'000;

class Counting : public Component {
public:
    int64_t count = 0;
    void OnFrame() override { count++; }
    void Count(int amount) { count += amount; }
};

class Waiting : public Component {
public:
    int64_t count = 0;
    // A billion seconds is over thirty years, while a measured frame lasts 0.001 s, so the routine
    // stays suspended during the measurement.
    Routine ForALongTime() { co_await Seconds(1e9f); }
    // Has no end of its own: it suspends, counts once when resumed and suspends again, until it is
    // stopped from outside.
    Routine EveryFrame() {
        for (;;) {
            co_await NextFrame();
            count++;
        }
    }
};

/// Three components as they are met: a few numbers, a name, a reference.
struct Small : Component {
    float values[4] = {};
};
struct Medium : Component {
    float values[16] = {};
    std::string text = "short";
};
struct Referring : Component {
    Ref<SceneObject> parent;
};

// The baseline: one virtual call for each component and nothing else. Waiting doesn't override
// OnFrame, so for those components the inherited version is called.
void CallPlainly(const std::vector<Component*>& components) {
    for (Component* component : components) component->OnFrame();
}

SceneObject& BuildTemplate() {
    SceneObject& root = SceneObject::Create("template");
    root.SetActive(false);
    for (int i = 0; i < 100; i++) {
        // The root is the first of the 100 objects and the other 99 are its children, which makes
        // 300 components in all.
        SceneObject& object = i == 0 ? root : SceneObject::Create("part", &root);
        object.Add<Small>();
        object.Add<Medium>();
        object.Add<Referring>();
    }
    return root;
}

// One block for each object and each of its three components: 100 times 4 is 400. Reserving that
// many keeps the vector from growing during the measurement, and the blocks are freed on return,
// as the clone is destroyed within its own measurement.
void AllocateTheSame() {
    std::vector<std::unique_ptr<char[]>> blocks;
    blocks.reserve(400);
    for (int i = 0; i < 100; i++)
        for (size_t size : {sizeof(SceneObject), sizeof(Small), sizeof(Medium), sizeof(Referring)}) {
            blocks.emplace_back(new char[size]);
            blocks.back()[0] = 1;
        }
}

}  // namespace

int main() {
    ManualClocks clocks;
    Ratios ratios;
    {
        World world;
        std::vector<Component*> components;
        for (int i = 0; i < many; i++) components.push_back(&SceneObject::Create("a").Add<Counting>());
        // An untimed frame first, so that whatever new components need once stays out of the
        // ratio.
        world.RunFrame(0.001f);
        double plain = ratios.Time([&] { CallPlainly(components); });
        ratios.AtMost("10,000 frame calls / plain virtual calls", ratios.Time([&] { world.RunFrame(0.001f); }) / plain, 3);
    }
    {
        World world;
        std::vector<Component*> components;
        for (int i = 0; i < many; i++) {
            Waiting& waiting = SceneObject::Create("a").Add<Waiting>();
            waiting.Start(waiting.ForALongTime());
            components.push_back(&waiting);
        }
        double plain = ratios.Time([&] { CallPlainly(components); });
        ratios.AtMost("10,000 waiting routines / plain virtual calls", ratios.Time([&] { world.RunFrame(0.001f); }) / plain, 3);
        for (Component* component : components) {
            // The long wait is stopped first, so that each component runs just the routine that
            // resumes every frame.
            component->StopAllRoutines();
            component->Start(static_cast<Waiting*>(component)->EveryFrame());
        }
        ratios.AtMost("10,000 routines that run every frame / plain virtual calls", ratios.Time([&] { world.RunFrame(0.001f); }) / plain,
                      12);
    }
    {
        World world;
        SceneObject& source = BuildTemplate();
        double plain = ratios.Time(AllocateTheSame);
        double clone = ratios.Time([&] {
            // Destroying the clone in the same sample keeps copies from piling up, so later
            // samples work on a world of the same size.
            SceneObject::Clone(source).DestroyNow();
            world.RunFrame(0.001f);
        });
        ratios.AtMost("cloning 100 objects with 3 components / allocating as many blocks", clone / plain, 5);
    }
    {
        World world;
        Event<int> event;
        for (int i = 0; i < 100; i++) event.Add(&SceneObject::Create("a").Add<Counting>(), &Counting::Count);
        // This raise isn't counted: anything set up on first use happens here, before the counter
        // is read.
        event.Raise(1);
        int before = allocations;
        event.Raise(1);
        ratios.AtMost("allocations while an event with 100 receivers is raised", allocations - before, 0);
    }
    {
        World world;
        double frame = ratios.Time([&] { world.RunFrame(1.0f / 60); });
        // A thousandth of a 60 Hz frame is about 16.7 microseconds.
        ratios.AtMost("an empty frame / a thousandth of its length", frame / (1.0 / 60 / 1000), 1);
    }
    return ratios.Result();
}
