/*
 * Decides whether a row applies to a version index, testing the lower bound before the upper one.
 */
#include "config/document/Sheet.h"

bool IsForThisVersion(const ConfigurationRow& row, Gate gate, int clientVersionId) {
    if (gate == Gate::None) return true;
    if (row.GetInt("minClientVersion") > clientVersionId) return false;
    if (gate == Gate::Least) return true;
    // A missing cell gives 0, which means no end for Range, while Strict compares it like any
    // other number.
    const int last = row.GetInt("maxClientVersion");
    return last >= clientVersionId || (gate == Gate::Range && last <= 0);
}
