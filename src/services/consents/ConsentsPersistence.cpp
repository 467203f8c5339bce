#include "services/consents/ConsentsPersistence.h"

#include <algorithm>

#include "engine/storage/Settings.h"

namespace Orv_Consents {

void ConsentsPersistence::StartSession(std::string newUserId) {
    userId = std::move(newUserId);
    if ((*this)[PolicySeen] > 0) CountUp(SessionsSincePolicy);
    if ((*this)[PreIdfaSeen] > 0) CountUp(SessionsSincePreIdfa);
}

void ConsentsPersistence::CountRefusal() {
    Set(PolicySeen, std::max(1, (*this)[PolicySeen]));
    Set(SessionsSincePolicy, 0);
}

int ConsentsPersistence::operator[](const Counter& counter) const {
    return Settings::Player().GetInt(counter.key + userId, counter.initially);
}

void ConsentsPersistence::Set(const Counter& counter, int value) {
    Settings::Player().SetInt(counter.key + userId, value);
}

}  // namespace Orv_Consents
