#include "engine/data/cryptography.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <stdexcept>

#include "engine/data/text_forms.h"

namespace {

// Going on without what was asked for would be worse than ending here.
void ensure(int done) {
    if (done != 1) throw std::runtime_error("the cryptographic library refuses to work");
}

}  // namespace

std::string sha256(BytesView bytes) {
    Sha256 digest;
    digest.add(bytes);
    return digest.hex();
}

Sha256::Sha256() : _state(EVP_MD_CTX_new(), EVP_MD_CTX_free) {
    ensure(EVP_DigestInit_ex(_state.get(), EVP_sha256(), nullptr));
}

void Sha256::add(BytesView piece) { ensure(EVP_DigestUpdate(_state.get(), piece.data(), piece.size())); }

std::string Sha256::hex() const {
    const Sha256 copy;  // asking for the digest ends it
    Bytes result(32);
    ensure(EVP_MD_CTX_copy_ex(copy._state.get(), _state.get()));
    ensure(EVP_DigestFinal_ex(copy._state.get(), result.data(), nullptr));
    return to_hex(result);
}

Bytes random_bytes(size_t count) {
    Bytes bytes(count);
    ensure(RAND_bytes(bytes.data(), static_cast<int>(count)));
    return bytes;
}

Bytes seal_aes_256_gcm(BytesView key, BytesView nonce, BytesView text) {
    constexpr size_t PROOF = 16;
    if (key.size() != 32 || nonce.size() != 12) throw std::invalid_argument("a key has 32 bytes and a nonce 12");
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> state(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    Bytes sealed(text.size() + PROOF);
    u8* const proof = sealed.data() + text.size();
    int size = 0;
    ensure(EVP_EncryptInit_ex(state.get(), EVP_aes_256_gcm(), nullptr, key.data(), nonce.data()));
    ensure(EVP_EncryptUpdate(state.get(), sealed.data(), &size, text.data(), static_cast<int>(text.size())));
    ensure(EVP_EncryptFinal_ex(state.get(), proof, &size));
    ensure(EVP_CIPHER_CTX_ctrl(state.get(), EVP_CTRL_AEAD_GET_TAG, PROOF, proof));
    return sealed;
}
