/*
 * Runs one HTTP request through curl and keeps its outcome for whoever asks. HttpTransfer sets its
 * options and starts in the constructor; while it runs, CheckPeer decides whether the request may
 * go out, TakeBody gathers the answer, and End turns curl's result into a state. With a file asked
 * for, success waits until WriteFile is done in the background. HttpCall only points to the
 * transfer, and without one it answers as a failed connection.
 */
#include "engine/net/HttpCall.h"

#include "engine/base/Error.h"
#include "engine/data/Text.h"
#include "engine/files/Files.h"
#include "engine/net/Origin.h"
#include "engine/net/Transfer.h"

namespace Brastel {

class HttpTransfer : public Transfer, public std::enable_shared_from_this<HttpTransfer> {
public:
    explicit HttpTransfer(HttpRequest request);
    // curl doesn't copy the list but reads it while the transfer runs, so it is kept until the
    // end.
    ~HttpTransfer() override { curl_slist_free_all(headers); }

    using Transfer::Withdraw;

    HttpState state = HttpState::IN_PROGRESS;
    int status = 0;
    Bytes body;
    std::string problem;

private:
    void SetOptions(const Origin& server);
    void AddHeader(const std::string& name, const std::string& value);
    void End(CURLcode result) override;
    void Fail(HttpState how, std::string why);
    void WriteFile();

    static size_t TakeBody(char* data, size_t, size_t size, HttpTransfer* self);
    static int CheckPeer(HttpTransfer* self, char* address, char*, int, int);

    HttpRequest request;
    curl_slist* headers = nullptr;
    bool isTooLarge = false;
};

HttpTransfer::HttpTransfer(HttpRequest asked) : request(std::move(asked)) {
    try {
        SetOptions(ParseOrigin(request.url, "http"));
        for (const auto& [name, value] : request.headers) AddHeader(name, value);
        if (request.body) AddHeader("Expect", "");  // else large bodies wait a second for leave to be sent
        Set(CURLOPT_HTTPHEADER, headers);
        Start();
    } catch (const ArgumentError& error) {
        // A header that AddHeader refuses ends the call before Start, so the caller finds a state
        // and a reason instead of an exception.
        Fail(HttpState::CONNECTION_ERROR, error.what());
    }
}

void HttpTransfer::SetOptions(const Origin& server) {
    Set(CURLOPT_URL, request.url.c_str());
    Set(CURLOPT_USERAGENT, "Brastel");
    Set(CURLOPT_ACCEPT_ENCODING, "");  // whatever can be unpacked
    Set(CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
    Set(CURLOPT_WRITEFUNCTION, TakeBody);
    Set(CURLOPT_WRITEDATA, this);
    if (request.body) {
        // The size is told, so a body may be empty or hold zero bytes. curl reads it in place:
        // request.body must not change while the transfer runs.
        Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body->size()));
        Set(CURLOPT_POSTFIELDS, request.body->c_str());
    }
    // The key of a server says nothing about those to which it redirects.
    Set(CURLOPT_FOLLOWLOCATION, long(!UsePinnedKey(server)));
    Set(CURLOPT_MAXREDIRS, 10L);
    Set(CURLOPT_REDIR_PROTOCOLS_STR, server.isSecure ? "https" : "http,https");
    Set(CURLOPT_PREREQFUNCTION, CheckPeer);
    Set(CURLOPT_PREREQDATA, this);
    if (!server.isSecure) Set(CURLOPT_PROXY, "");  // it leads to this machine
}

// An empty value gives "Expect:", at which curl leaves out its own header of that name.
void HttpTransfer::AddHeader(const std::string& name, const std::string& value) {
    // A line break would let a value write headers of its own.
    std::string line = name + (value.empty() ? ":" : ": " + value);
    if (line.find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos) {
        throw ArgumentError("the header " + name + " has more than one line");
    }
    headers = curl_slist_append(headers, line.c_str());
}

size_t HttpTransfer::TakeBody(char* data, size_t, size_t size, HttpTransfer* self) {
    // Subtracts, as a sum could overflow; body never outgrows maxSize, so the difference can't
    // fall below 0. With maxSize 100 and 90 there, 10 more fit and 11 end the transfer.
    self->isTooLarge = size > self->request.maxSize - self->body.size();
    if (self->isTooLarge) return 0;  // ends the transfer
    self->body.insert(self->body.end(), data, data + size);
    return size;
}

// Redirects may lead anywhere; this is where they have led.
int HttpTransfer::CheckPeer(HttpTransfer* self, char* address, char*, int, int) {
    const char* url = nullptr;
    curl_easy_getinfo(self->handle, CURLINFO_EFFECTIVE_URL, &url);
    bool isSecure = url && ToLower(url).starts_with("https:");
    return isSecure || IsThisMachine(address) ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
}

void HttpTransfer::End(CURLcode result) {
    long code = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &code);
    status = int(code);
    Release();
    // Comes first because curl itself reports only a failed write when TakeBody returns 0.
    if (isTooLarge) {
        Fail(
            HttpState::DATA_ERROR, "the answer is larger than " + std::to_string(request.maxSize) + " bytes");
    } else if (result == CURLE_BAD_CONTENT_ENCODING) {
        Fail(HttpState::DATA_ERROR, "the answer can't be unpacked");
    } else if (result != CURLE_OK) {
        Fail(HttpState::CONNECTION_ERROR, Reason(result));
    } else if (status >= 400) {
        // Stands before the file: a 404 keeps its body in memory, and the file isn't touched.
        Fail(HttpState::HTTP_ERROR, "status " + std::to_string(status));
    } else if (!request.file.empty()) {
        WriteFile();
    } else {
        state = HttpState::SUCCESS;
    }
}

void HttpTransfer::Fail(HttpState how, std::string why) {
    state = how;
    problem = std::move(why);
    if (how != HttpState::HTTP_ERROR) body.clear();
}

void HttpTransfer::WriteFile() {
    // The write shares ownership of the data, so it doesn't need the call any more; if that is
    // given up meanwhile, only the outcome is dropped. Until the write is done, the state stays
    // IN_PROGRESS.
    auto data = std::make_shared<Bytes>(std::move(body));
    auto write = [data, path = request.file] { Files::Write(path, *data); };
    Files::RunInBackground(write, [weak = weak_from_this()](std::exception_ptr error) {
        std::shared_ptr<HttpTransfer> self = weak.lock();
        if (!self) return;
        try {
            if (error) std::rethrow_exception(error);
            self->state = HttpState::SUCCESS;
        } catch (const std::exception& failure) {
            self->Fail(HttpState::DATA_ERROR, failure.what());
        }
    });
}

HttpCall::HttpCall(HttpRequest request) : transfer(std::make_shared<HttpTransfer>(std::move(request))) {}
HttpCall::HttpCall(HttpCall&&) noexcept = default;
HttpCall& HttpCall::operator=(HttpCall&&) noexcept = default;
HttpCall::~HttpCall() = default;

void HttpCall::Withdraw() {
    if (transfer) transfer->Withdraw();
    transfer = nullptr;
}

void HttpCall::FinishAll(double seconds) { FinishTransfers(seconds); }

HttpState HttpCall::State() const { return transfer ? transfer->state : HttpState::CONNECTION_ERROR; }
int HttpCall::Status() const { return transfer ? transfer->status : 0; }

const Bytes& HttpCall::Body() const {
    static const Bytes NONE;
    // While the transfer runs the body still grows and its bytes may move, so nobody gets to see
    // it.
    return transfer && HasEnded() ? transfer->body : NONE;
}

const std::string& HttpCall::Problem() const {
    static const std::string NONE;
    return transfer ? transfer->problem : NONE;
}

}
