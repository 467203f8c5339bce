#pragma once

#include <map>

#include "engine/data/Enumeration.h"

/// Which back-end of an outside service the game talks to. Players always meet the live ones; developers may choose, and the device
/// remembers it.
class ServicesEnvironments {
public:
    enum class Service { ADS, GDPR, Firebase };
    enum class ServiceEnvironment { Live, Development };

    /// This is the developers' program.
    static bool IsForSureNotLive() { return isForSureNotLive; }
    static ServiceEnvironment GetEnvironment(Service service);
    static bool IsLive(Service service) { return GetEnvironment(service) == ServiceEnvironment::Live; }
    /// Counts from the next question on.
    static void SetEnvironmentForService(Service service, ServiceEnvironment newEnvironment);
    static const std::map<Service, ServiceEnvironment>& GetAllServicesStatus() { return environments; }

    /// For the developers' program, once, before the game starts: reads what was chosen. Without a choice it's the development back-end.
    static void LetDevelopersChoose();

private:
    static inline bool isForSureNotLive = false;
    static inline std::map<Service, ServiceEnvironment> environments;
};
VALUE_NAMES(ServicesEnvironments::Service, ADS, GDPR, Firebase)
VALUE_NAMES(ServicesEnvironments::ServiceEnvironment, Live, Development)
