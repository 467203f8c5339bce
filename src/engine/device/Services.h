#pragma once

#include <functional>
#include <memory>
#include <typeindex>

#include "engine/data/Expect.h"

/// Something outside the game that the phone or a partner offers: signing in, ads, consents, ratings.
/// Every service answers on the main thread, one frame after it was asked or later, never inside the call.
class OutsideService {
public:
    OutsideService() = default;
    OutsideService(const OutsideService&) = delete;
    virtual ~OutsideService() = default;
};

/// Where the game finds the outside services.
///
/// On a desktop each of them is a stand-in, which answers as its public fields say. Tests and developers set them through
/// `Services::Script<SocialNetworkStandIn>().userId = "7"`.
class Services {
public:
    template <typename T>
    static T& Get() {
        const auto make = []() -> std::unique_ptr<OutsideService> { return std::make_unique<typename T::StandIn>(); };
        return static_cast<T&>(Find(typeid(T), make));
    }
    template <typename T>
    static void Replace(std::unique_ptr<T> service) {
        Put(typeid(T), std::move(service));
    }

    /// The stand-in that answers at present, to choose its answers and to read what it was asked.
    template <typename S>
    static S& Script() {
        S* standIn = dynamic_cast<S*>(&Get<typename S::Interface>());
        Expect(standIn != nullptr, "this service isn't answered by its stand-in");
        return *standIn;
    }
    /// Every service is a fresh stand-in again.
    static void Reset();

    /// How services deliver: on the main thread, in the next frame, or so many real seconds later.
    static void Answer(std::function<void()> call, float delay = 0);
    /// The same for one who may not want to hear it.
    template <typename... Parameters, typename... Answers>
    static void Tell(const std::function<void(Parameters...)>& listener, float delay, const Answers&... answers) {
        if (listener) Answer([listener, answers...] { listener(answers...); }, delay);
    }

private:
    static OutsideService& Find(std::type_index type, std::unique_ptr<OutsideService> (*make)());
    static void Put(std::type_index type, std::unique_ptr<OutsideService> service);
};
