#include "net/TaskExecutorScript.h"

REGISTER(TaskExecutorScript) {}
