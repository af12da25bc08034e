#pragma once

#include "engine/files/FileUtils.h"

#include <openssl/pem.h>

#include <memory>

namespace support {

/// A fresh certificate for a server of the test's own. Nobody believes it before `trust`.
struct SelfSigned {
    std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key{EVP_EC_gen("P-256"), EVP_PKEY_free};
    std::unique_ptr<X509, decltype(&X509_free)> certificate{X509_new(), X509_free};

    explicit SelfSigned(const char* host) {
        X509* x = certificate.get();
        X509_gmtime_adj(X509_getm_notBefore(x), -60);
        X509_gmtime_adj(X509_getm_notAfter(x), 3600);
        X509_set_pubkey(x, key.get());
        X509_NAME_add_entry_by_txt(X509_get_subject_name(x), "CN", MBSTRING_ASC,
                                   reinterpret_cast<const unsigned char*>(host), -1, -1, 0);
        X509_set_issuer_name(x, X509_get_subject_name(x));
        X509_sign(x, key.get(), EVP_sha256());
    }

    /// The path of a new file with the certificate and its key.
    std::string write() const {
        const auto path = engine::FileUtils::getInstance()->makeTemporaryFolder() + "/certificate.pem";
        std::FILE* file = std::fopen(path.c_str(), "w");
        PEM_write_X509(file, certificate.get());
        PEM_write_PrivateKey(file, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
        std::fclose(file);
        return path;
    }

    void trust() const { setenv("SSL_CERT_FILE", write().c_str(), true); }
};

} // namespace support
