/*
 * Loads a private key from PEM and deciphers text block by block with it through OpenSSL. Copies
 * of an RsaKey share one key, which is freed with the last of them.
 */
#include "gorvan_sdk/GorVanClass/Analytics/Log/RsaKey.h"

#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/rsa.h>

#include <vector>

namespace kivlog {

// Failures are taken off this thread's error queue, where a later TLS call would mistake them for its own.

RsaKey::RsaKey(std::string_view pem) {
    // Without this callback OpenSSL would ask for a pass phrase on the terminal; -1 makes an
    // enciphered key fail instead.
    const auto noPassPhrase = [](char*, int, int, void*) { return -1; };
    const std::shared_ptr<BIO> text(BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size())), BIO_free);
    if (text)
        _key.reset(PEM_read_bio_PrivateKey(text.get(), nullptr, noPassPhrase, nullptr), EVP_PKEY_free);
    ERR_clear_error();
}

std::string RsaKey::decrypt(std::string_view cipher) const {
    const std::shared_ptr<EVP_PKEY_CTX> context(EVP_PKEY_CTX_new(_key.get(), nullptr), EVP_PKEY_CTX_free);
    bool isSound = context && EVP_PKEY_decrypt_init(context.get()) > 0 &&
                   EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING) > 0;

    std::string plain;
    std::vector<unsigned char> opened(EVP_PKEY_get_size(_key.get()));
    // With a 2048-bit key a step is 256 bytes, so 512 bytes of cipher take two operations.
    for (std::size_t at = 0; isSound && at < cipher.size(); at += opened.size()) {
        const std::string_view block = cipher.substr(at, opened.size());
        // Holds the room in opened before the call and the bytes written after it, so each block
        // sets it anew.
        std::size_t length = opened.size();
        isSound = EVP_PKEY_decrypt(context.get(), opened.data(), &length,
                                   reinterpret_cast<const unsigned char*>(block.data()), block.size()) > 0;
        if (isSound)
            plain.append(opened.begin(), opened.begin() + length);
    }
    ERR_clear_error();
    return isSound ? plain : std::string();
}

} // namespace kivlog
