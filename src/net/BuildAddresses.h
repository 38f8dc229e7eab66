#pragma once

#include <string>

// The base addresses of the three services, without a slash at the end.
struct ServiceAddresses {
    std::string gameServer;
    std::string countryService;
    std::string updateService;
};

// Those of the build, unless they were replaced.
const ServiceAddresses& serviceAddresses();

// For the desktop program and for tests, before the application starts and after the settings store has its
// folder. Another game server that an earlier run has confirmed is forgotten.
void setServiceAddresses(ServiceAddresses addresses);
