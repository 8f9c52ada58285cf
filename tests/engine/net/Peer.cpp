/*
 * Runs a small blocking server on the loopback address, so that a test can decide byte by byte
 * what a client gets to see. The constructor opens the port and starts a thread, which accepts one
 * connection after another, wraps it in a plain or an encrypted Talk, and passes that to the
 * test's function. The destructor wakes the thread from whatever call it is blocked in and joins
 * it before the listening socket is closed.
 */
#include "tests/engine/net/Peer.h"

#include <netinet/in.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>
#include <sys/socket.h>
#include <unistd.h>

#include <memory>

namespace Brastel {

namespace {

class PlainTalk : public Peer::Talk {
public:
    explicit PlainTalk(int socket) : socket(socket) {}

    void Write(std::string_view data) override {
        while (!data.empty()) {
            // send may take only part of the data, hence the loop. MSG_NOSIGNAL turns a vanished
            // client into an error result; otherwise SIGPIPE would end the test process.
            ssize_t count = send(socket, data.data(), data.size(), MSG_NOSIGNAL);
            if (count <= 0) return;
            data.remove_prefix(size_t(count));
        }
    }
    std::string Read(size_t count) override {
        std::string data(count, '\0');
        size_t filled = 0;
        // Starts with got = 1 merely to enter the loop. An error gives -1, which max turns into 0
        // so that it cannot wrap when added to the unsigned count.
        for (ssize_t got = 1; filled < count && got > 0; filled += size_t(std::max<ssize_t>(got, 0))) {
            got = recv(socket, data.data() + filled, count - filled, 0);
        }
        data.resize(filled);
        return data;
    }

private:
    int socket;
};

// Makes a fresh key and a certificate signed with that same key, valid from an hour ago to an hour
// ahead. The context holds its own references, so both local pointers may be released here.
struct Encryption {
    Encryption() : context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free) {
        std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
        std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        X509_set_pubkey(certificate.get(), key.get());
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        SSL_CTX_use_certificate(context.get(), certificate.get());
        SSL_CTX_use_PrivateKey(context.get(), key.get());
    }
    std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context;
};

class EncryptedTalk : public Peer::Talk {
public:
    EncryptedTalk(SSL_CTX* context, int socket) : stream(SSL_new(context), SSL_free) {
        SSL_set_fd(stream.get(), socket);
        // The handshake runs in the constructor and its result is not looked at: a client may
        // refuse the certificate, and reads then come back empty.
        SSL_accept(stream.get());
    }
    void Write(std::string_view data) override { SSL_write(stream.get(), data.data(), int(data.size())); }
    std::string Read(size_t count) override {
        std::string data(count, '\0');
        data.resize(size_t(std::max(SSL_read(stream.get(), data.data(), int(count)), 0)));
        return data;
    }

private:
    std::unique_ptr<SSL, decltype(&SSL_free)> stream;
};

}

// Reads one byte at a time so that nothing after `end` is consumed; a frame that follows a
// handshake stays for the next Read. If the connection ends first, the text so far is returned.
std::string Peer::Talk::ReadUntil(std::string_view end) {
    std::string text;
    while (!text.ends_with(end)) {
        std::string next = Read(1);
        if (next.empty()) break;
        text += next;
    }
    return text;
}

Peer::Peer(std::function<void(Talk&)> talk, bool isEncrypted) : acceptor(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof place;
    bind(acceptor, reinterpret_cast<sockaddr*>(&place), size);
    // Listening starts before the thread does, so clients can connect as soon as the constructor
    // returns. The port in `place` was zero, which lets the system choose one, and getsockname
    // reads it back.
    listen(acceptor, 8);
    getsockname(acceptor, reinterpret_cast<sockaddr*>(&place), &size);
    port = ntohs(place.sin_port);
    thread = std::jthread([this, acceptor = acceptor, talk = std::move(talk), isEncrypted] {
        Encryption encryption;
        for (int socket; (socket = accept(acceptor, nullptr, nullptr)) >= 0; close(socket)) {
            current = socket;
            // `current` is stored before `isEnding` is read, and the destructor does the two in
            // the opposite order. Whichever side comes first, one of them shuts this socket down,
            // so the join cannot hang on it.
            if (isEnding) shutdown(socket, SHUT_RDWR);
            std::unique_ptr<Talk> made;
            if (isEncrypted) made = std::make_unique<EncryptedTalk>(encryption.context.get(), socket);
            if (!isEncrypted) made = std::make_unique<PlainTalk>(socket);
            talk(*made);
        }
    });
}

Peer::~Peer() {
    isEnding = true;
    shutdown(acceptor, SHUT_RDWR);
    shutdown(current, SHUT_RDWR);  // a client may have said nothing yet
    thread.join();
    // Closed only after the join, since the thread uses this descriptor until its accept fails.
    close(acceptor);
}

std::string Peer::Address(const std::string& scheme) const {
    return scheme + "://127.0.0.1:" + std::to_string(port);
}

}
