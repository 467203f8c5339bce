#include "core/scene/FSM.h"

void FSM::SwitchState(IState* nextState) {
    if (*currentState) (*currentState)->OnStateExit();
    currentState = nextState;
    if (*currentState) (*currentState)->OnStateEnter();
}

void FSM::OnFrame() {
    if (*currentState) (*currentState)->OnStateUpdate();
}
