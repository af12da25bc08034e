#pragma once

#include <memory>
#include <string>

struct evp_pkey_st;

namespace kivlog {

/// A private RSA key.
class RsaKey {
public:
    /// From PEM without a pass phrase; false when that holds no key.
    explicit RsaKey(std::string_view pem);
    explicit operator bool() const { return _key != nullptr; }

    /// Blocks of the key's size with PKCS#1 v1.5 padding. Empty when one of them fails.
    std::string decrypt(std::string_view cipher) const;

private:
    std::shared_ptr<evp_pkey_st> _key;
};

} // namespace kivlog
