/*
 * Keeps the server's TLS identity in one PEM file, which is made when it doesn't exist and read
 * back in any case, so a first start and a later one take the same path. Key and certificate go
 * into the given context. The hash that is returned covers the public key alone, so it stays the
 * same for as long as the file keeps its key.
 */
#include "src/server/net/ServerKey.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509.h>
#include <sys/stat.h>

#include <memory>

#include "engine/base/Error.h"
#include "engine/files/Files.h"
#include "src/server/store/Ids.h"

namespace Brastel {

namespace {

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Certificate = std::unique_ptr<X509, decltype(&X509_free)>;
using Buffer = std::unique_ptr<BIO, decltype(&BIO_free)>;

// Nobody has to sign it: clients compare the key itself.
Certificate MakeCertificate(EVP_PKEY* key) {
    Certificate certificate(X509_new(), X509_free);
    constexpr long YEARS = 100L * 365 * 86400;
    // X.509 counts versions from zero: 2 stands for version 3.
    X509_set_version(certificate.get(), 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), 1);
    // A client whose clock is up to a day behind still finds it valid.
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -86400);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), YEARS);
    X509_set_pubkey(certificate.get(), key);
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(
        name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("brastel-server"), -1, -1, 0);
    // Issuer and subject are one name, as the key signs its own certificate. The signature covers
    // the fields above, so it comes last.
    X509_set_issuer_name(certificate.get(), name);
    X509_sign(certificate.get(), key, EVP_sha256());
    return certificate;
}

std::string Make() {
    const Key key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    if (!key) throw FileError("the system makes no key");
    const Certificate certificate = MakeCertificate(key.get());
    const Buffer buffer(BIO_new(BIO_s_mem()), BIO_free);
    PEM_write_bio_PrivateKey(buffer.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    PEM_write_bio_X509(buffer.get(), certificate.get());
    char* text;
    const long size = BIO_get_mem_data(buffer.get(), &text);
    // Copies the bytes, since they belong to the buffer and go with it.
    return {text, size_t(size)};
}

}

std::string UseServerKey(boost::asio::ssl::context& context, const std::string& folder) {
    const std::string path = folder + "/server.pem";
    if (!Files::Exists(path)) {
        const mode_t others = umask(077);  // nobody else reads it, from its first moment
        Files::Write(path, Make());
        umask(others);
    }
    const std::string pem = Files::ReadText(path);
    // The text holds both blocks, and each call picks the one of its kind.
    context.use_private_key(boost::asio::buffer(pem), boost::asio::ssl::context::pem);
    context.use_certificate(boost::asio::buffer(pem), boost::asio::ssl::context::pem);

    const Buffer buffer(BIO_new_mem_buf(pem.data(), int(pem.size())), BIO_free);
    const Key key(PEM_read_bio_PrivateKey(buffer.get(), nullptr, nullptr, nullptr), EVP_PKEY_free);
    uint8_t* data = nullptr;
    // Given a null pointer, OpenSSL allocates the output itself, hence the free after hashing.
    const int size = i2d_PUBKEY(key.get(), &data);
    const std::string hash = HashToken({reinterpret_cast<const char*>(data), size_t(size)});
    OPENSSL_free(data);
    return hash;
}

}
