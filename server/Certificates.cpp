/*
 * Provides the files a TLS server on this machine needs: a self-signed root, a certificate for
 * localhost signed by it, and that certificate's private key. In returns the existing files while
 * they are good for long enough, and otherwise makes and writes a whole new set. The root's
 * private key is never written, so a new server certificate always comes with a new root, and
 * clients that rely on the old root file need the new one.
 */
#include "server/Certificates.h"

#include <fcntl.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>
#include <unistd.h>

#include <filesystem>
#include <memory>
#include <stdexcept>

namespace {

constexpr long Day = 24 * 60 * 60;
constexpr long Lifetime = 365 * Day;

// The freeing function is part of the type, so the deleter holds no data and each alias stays a
// plain owner of one OpenSSL object or file.
template <auto Free>
struct Freeing {
    template <typename T>
    void operator()(T* object) const {
        Free(object);
    }
};
using Key = std::unique_ptr<EVP_PKEY, Freeing<EVP_PKEY_free>>;
using Certificate = std::unique_ptr<X509, Freeing<X509_free>>;
using File = std::unique_ptr<FILE, Freeing<fclose>>;

void Check(bool success, const char* what) {
    if (!success) throw std::runtime_error(std::string("practice server certificates: ") + what);
}

// The value is in the notation of OpenSSL's configuration files. Adding copies the extension, so
// the local one is freed here.
void AddExtension(X509* certificate, X509* issuer, int kind, const char* value) {
    X509V3_CTX context;
    X509V3_set_ctx_nodb(&context);
    X509V3_set_ctx(&context, issuer, certificate, nullptr, nullptr, 0);
    std::unique_ptr<X509_EXTENSION, Freeing<X509_EXTENSION_free>> extension(X509V3_EXT_conf_nid(nullptr, &context, kind, value));
    Check(extension && X509_add_ext(certificate, extension.get(), -1), "extension");
}

// Without an issuer the certificate signs itself, and issuerKey must then be the private half of
// its own key.
Certificate Make(const char* name, EVP_PKEY* key, X509* issuer, EVP_PKEY* issuerKey) {
    Certificate certificate(X509_new());
    X509_set_version(certificate.get(), X509_VERSION_3);
    unsigned char serial[8];
    Check(RAND_bytes(serial, sizeof serial) == 1, "random numbers");
    // Clearing the top bit keeps the serial number positive within its eight bytes: a first byte
    // of 0xff becomes 0x7f.
    serial[0] &= 0x7f;
    std::unique_ptr<BIGNUM, Freeing<BN_free>> number(BN_bin2bn(serial, sizeof serial, nullptr));
    BN_to_ASN1_INTEGER(number.get(), X509_get_serialNumber(certificate.get()));
    // Valid from a day ago, so that a clock that is somewhat behind still accepts it.
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -Day);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), Lifetime);
    X509_set_pubkey(certificate.get(), key);
    X509_NAME* subject = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_UTF8, reinterpret_cast<const unsigned char*>(name), -1, -1, 0);

    X509* signer = issuer ? issuer : certificate.get();
    // For a root this copies its own subject, so the name has to be entered before.
    X509_set_issuer_name(certificate.get(), X509_get_subject_name(signer));
    // The hash is taken from the public key, which must already be set.
    AddExtension(certificate.get(), signer, NID_subject_key_identifier, "hash");
    AddExtension(certificate.get(), signer, NID_basic_constraints, issuer ? "critical,CA:FALSE" : "critical,CA:TRUE");
    AddExtension(certificate.get(), signer, NID_key_usage, issuer ? "critical,digitalSignature" : "critical,keyCertSign");
    if (issuer) {
        AddExtension(certificate.get(), signer, NID_ext_key_usage, "serverAuth");
        AddExtension(certificate.get(), signer, NID_subject_alt_name, "DNS:localhost,IP:127.0.0.1,IP:::1");
    }
    // Comes last because the signature covers everything set above. The call returns the
    // signature's size, or zero on failure.
    Check(X509_sign(certificate.get(), issuerKey, EVP_sha256()) > 0, "signature");
    return certificate;
}

File OpenForWriting(const std::string& path, mode_t mode) {
    // The mode counts only when a file is created, so an old file is removed first and can't pass
    // on wider permissions. O_EXCL then fails if something has taken the path meanwhile.
    unlink(path.c_str());
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL, mode);
    Check(file >= 0, "the data folder can't be written");
    return File(fdopen(file, "w"));
}

// A file that is missing or can't be parsed counts as not good. With a lifetime of 365 days and a
// margin of 30, a certificate is replaced after about 335 days.
bool IsGoodForAWhile(const std::string& path) {
    File file(fopen(path.c_str(), "r"));
    if (!file) return false;
    Certificate certificate(PEM_read_X509(file.get(), nullptr, nullptr, nullptr));
    time_t soon = time(nullptr) + 30 * Day;
    return certificate && X509_cmp_time(X509_get0_notAfter(certificate.get()), &soon) > 0;
}

}  // namespace

Certificates Certificates::In(const std::string& folder) {
    Certificates files{folder + "/root.pem", folder + "/server.pem", folder + "/server.key"};
    if (IsGoodForAWhile(files.root) && IsGoodForAWhile(files.certificate) && std::filesystem::exists(files.key)) return files;

    std::filesystem::create_directories(folder);
    Key rootKey(EVP_EC_gen("P-256")), serverKey(EVP_EC_gen("P-256"));
    Check(rootKey && serverKey, "keys");
    // The root comes first, since the server's certificate takes its issuer's name and signature
    // from it.
    Certificate root = Make("Practice server root", rootKey.get(), nullptr, rootKey.get());
    Certificate server = Make("localhost", serverKey.get(), root.get(), rootKey.get());

    // The key is written without a passphrase, so only its owner may read the file. Each file is
    // closed at the end of its statement.
    Check(PEM_write_PrivateKey(OpenForWriting(files.key, 0600).get(), serverKey.get(), nullptr, nullptr, 0, nullptr, nullptr), "key file");
    Check(PEM_write_X509(OpenForWriting(files.certificate, 0644).get(), server.get()), "certificate file");
    Check(PEM_write_X509(OpenForWriting(files.root, 0644).get(), root.get()), "root file");
    return files;
}
