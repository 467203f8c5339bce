#pragma once

#include <functional>
#include <map>

#include "engine/data/Expect.h"
#include "engine/objects/Component.h"

/// What a state machine does while it is in one state.
class IState {
public:
    virtual ~IState() = default;
    virtual void OnStateEnter() = 0;
    virtual void OnStateUpdate() = 0;
    virtual void OnStateExit() = 0;
};

/// A component that runs one state every frame. Subclasses keep their states in fields.
class FSM : public Component {
public:
    /// Leaves the current state and enters the next one, also when it is the same; null for no state.
    void SwitchState(IState* nextState);
    void OnFrame() override;

protected:
    IState* CurrentState() const { return *currentState; }

private:
    NotCloned<IState*> currentState;  // lies within this component: a clone starts without one
};

/// A state that knows its owner: `StateWait stateWait{this};`
template <typename T>
class FSMState : public IState {
public:
    explicit FSMState(T* owner) : owner(owner) {}
    void OnStateEnter() override {}
    void OnStateUpdate() override {}
    void OnStateExit() override {}

protected:
    Ref<T> owner;  // follows when the owner is cloned
};

namespace KDT::Core {

/// What one state of an FSMObject does; any of it may be missing.
template <typename T, typename K>
struct FSMState {
    using Function = std::function<void(T&)>;
    K key{};
    Function onEnter, onExec, onFixedExec, onExit;
};

/// A state machine inside its owner, with functions of the owner for each state. The owner calls Update and UpdateFixed.
template <typename T, typename K>
class FSMObject {
public:
    using Function = typename FSMState<T, K>::Function;

    T* Target = nullptr;

    K State() const { return state.key; }
    K PrevState() const { return prevState.key; }

    /// Leaves the current state and enters this one, also when it is the same. A key without a state gives the empty default state.
    void SetState(const K& key) {
        Expect(!states.empty(), "a state machine was switched before it had states");
        prevState = state;
        Call(prevState.onExit);
        auto found = states.find(key);
        state = found == states.end() ? FSMState<T, K>{} : found->second;
        Call(state.onEnter);
    }

    void AddState(const K& key, Function onEnter, Function onExec, Function onFixedExec, Function onExit) {
        bool isNew = states.try_emplace(key, FSMState<T, K>{key, onEnter, onExec, onFixedExec, onExit}).second;
        Expect(isNew, "a state was added twice");
    }
    void RemoveState(const K& key) { states.erase(key); }

    void Update() { Call(state.onExec); }
    void UpdateFixed() { Call(state.onFixedExec); }

private:
    /// Takes a copy: what it calls may switch on at once.
    void Call(Function function) {
        if (function) function(*Target);
    }

    std::map<K, FSMState<T, K>> states;
    FSMState<T, K> state, prevState;
};

}  // namespace KDT::Core
