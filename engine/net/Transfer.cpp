#include "engine/net/Transfer.h"

#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <stdexcept>

#include "engine/net/PinnedKeys.h"
#include "engine/object/Runtime.h"

namespace Brastel {

// Connections stay open for the next request to the same server.
struct Transfers {
    Transfers() : all(curl_multi_init(), curl_multi_cleanup) {
        Runtime::Current().AddPhaseWork(FramePhase::CALLBACKS, [this] { Poll(); });
    }

    int Poll() {
        int count, underWay;
        curl_multi_perform(all.get(), &underWay);
        while (CURLMsg* message = curl_multi_info_read(all.get(), &count)) {
            Transfer* transfer;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            transfer->End(message->data.result);
        }
        return underWay;
    }

    std::shared_ptr<CURLM> all;  // shared with transfers that outlive the runtime
};

namespace {

bool isWithdrawing = false;  // not a transfer's own: sockets outlive theirs

// Without lingering the system forgets what it hasn't delivered yet.
int CloseSocket(void*, curl_socket_t socket) {
    constexpr linger NONE{.l_onoff = 1, .l_linger = 0};
    if (isWithdrawing) setsockopt(socket, SOL_SOCKET, SO_LINGER, &NONE, sizeof NONE);
    return close(socket);
}

}

void FinishTransfers(double seconds) {
    auto& transfers = Runtime::Current().Service<Transfers>();
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (transfers.Poll() > 0 && std::chrono::steady_clock::now() < end) {
        curl_multi_poll(transfers.all.get(), nullptr, 0, 20, nullptr);
    }
}

Transfer::Transfer() {
    static const CURLcode STARTED = curl_global_init(CURL_GLOBAL_DEFAULT);
    handle = STARTED == CURLE_OK ? curl_easy_init() : nullptr;
    if (!handle) throw std::runtime_error("the HTTP library doesn't start");
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_ERRORBUFFER, reason);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_CLOSESOCKETFUNCTION, CloseSocket);
    Set(CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_2));
    // Certificates are looked up one by one in their folder where there is one. The file that holds them all
    // would be parsed for each connection, which costs a frame or two.
    const char* folder = nullptr;
    curl_easy_getinfo(handle, CURLINFO_CAPATH, &folder);
    if (folder) Set(CURLOPT_CAINFO, static_cast<const char*>(nullptr));
}

Transfer::~Transfer() { Release(); }

bool Transfer::UsePinnedKey(const Origin& server) {
    const std::string* key = FindPinnedKey(server);
    if (!key) return false;
    Set(CURLOPT_PINNEDPUBLICKEY, key->c_str());
    Set(CURLOPT_SSL_VERIFYPEER, 0L);
    Set(CURLOPT_SSL_VERIFYHOST, 0L);
    return true;
}

void Transfer::Start() {
    transfers = Runtime::Current().Service<Transfers>().all;
    curl_multi_add_handle(transfers.get(), handle);
}

void Transfer::Release() {
    if (transfers) curl_multi_remove_handle(transfers.get(), handle);
    curl_easy_cleanup(handle);
    handle = nullptr;
    transfers = nullptr;
}

void Transfer::Withdraw() {
    isWithdrawing = true;
    Release();
    isWithdrawing = false;
}

}
