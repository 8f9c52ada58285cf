// What the net room's clients have in common: a connection of libcurl, moved on once a frame with all others.
#pragma once

#include <curl/curl.h>

#include <memory>

namespace Brastel {

struct Origin;

// Goes on with all of them without frames, for at most so many seconds.
void FinishTransfers(double seconds);

class Transfer {
public:
    Transfer();
    virtual ~Transfer();  // gives it up
    Transfer(const Transfer&) = delete;

protected:
    friend struct Transfers;

    template <class Value>
    void Set(CURLoption option, Value value) {
        curl_easy_setopt(handle, option, value);
    }
    // Whether this server's key is known; then no other one is taken.
    bool UsePinnedKey(const Origin& server);
    void Start();
    void Release();
    void Withdraw();                        // what hasn't arrived yet never does
    virtual void End(CURLcode result) = 0;  // on the main thread, once
    std::string Reason(CURLcode result) const { return *reason ? reason : curl_easy_strerror(result); }

    CURL* handle;

private:
    std::shared_ptr<CURLM> transfers;  // set while it is under way
    char reason[CURL_ERROR_SIZE] = "";
};

}
