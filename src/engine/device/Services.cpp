#include "engine/device/Services.h"

#include <unordered_map>

#include "engine/objects/World.h"
#include "engine/time/Clocks.h"

namespace {

std::unordered_map<std::type_index, std::unique_ptr<OutsideService>>& All() {
    static std::unordered_map<std::type_index, std::unique_ptr<OutsideService>> all;
    return all;
}

}  // namespace

OutsideService& Services::Find(std::type_index type, std::unique_ptr<OutsideService> (*make)()) {
    std::unique_ptr<OutsideService>& service = All()[type];
    if (!service) service = make();
    return *service;
}

void Services::Put(std::type_index type, std::unique_ptr<OutsideService> service) {
    All()[type] = std::move(service);
}
void Services::Reset() {
    All().clear();
}

void Services::Answer(std::function<void()> call, float delay) {
    if (delay <= 0) return MainThread::Post(std::move(call));
    MainThread::Post([call = std::move(call), due = RealTime::Now() + delay] { Answer(call, static_cast<float>(due - RealTime::Now())); });
}
