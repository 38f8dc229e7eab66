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

// For the desktop program and for tests, before the application starts.
void setServiceAddresses(ServiceAddresses addresses);
