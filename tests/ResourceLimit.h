// A limit of the system for this process, as long as it lives. RLIMIT_FSIZE is a full disk.
#pragma once

#include <signal.h>
#include <sys/resource.h>

namespace Brastel {

class ResourceLimit {
public:
    ResourceLimit(int resource, rlim_t value) : resource(resource) {
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(__rlimit_resource_t(resource), &before);
        const rlimit small{value, before.rlim_max};
        setrlimit(__rlimit_resource_t(resource), &small);
    }
    ~ResourceLimit() {
        setrlimit(__rlimit_resource_t(resource), &before);
        signal(SIGXFSZ, SIG_DFL);
    }
    ResourceLimit(const ResourceLimit&) = delete;

private:
    int resource;
    rlimit before{};
};

}
