/*
 * Accepts connections on a free local port and runs the test's function for each one in its own
 * thread, over plain TCP or over TLS. The certificates are made in memory: an authority signs
 * itself and then its server's identity, and test_authority() gives out the one that a client
 * needs for the good server. One thread accepts and fills the lists of peers and threads, so the
 * destructor stops it before it goes through the peers.
 */
#include "tests/kit/local_server.h"

#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <signal.h>
#include <sys/socket.h>

#include <stdexcept>

namespace {

// A key and the certificate that goes with it.
struct Identity {
    std::shared_ptr<EVP_PKEY> key{EVP_EC_gen("P-256"), EVP_PKEY_free};
    std::shared_ptr<X509> certificate{X509_new(), X509_free};

    Identity(const std::string& name, const char* extension, const std::string& value, const Identity* issuer) {
        X509* x509 = certificate.get();
        X509_set_version(x509, X509_VERSION_3);
        ASN1_INTEGER_set(X509_get_serialNumber(x509), issuer ? 2 : 1);
        X509_gmtime_adj(X509_getm_notBefore(x509), -3600);
        X509_gmtime_adj(X509_getm_notAfter(x509), 3600);
        X509_set_pubkey(x509, key.get());
        const auto* text = reinterpret_cast<const unsigned char*>(name.c_str());
        X509_NAME_add_entry_by_txt(X509_get_subject_name(x509), "CN", MBSTRING_UTF8, text, -1, -1, 0);
        // Without an issuer the certificate names itself, so its own subject has to be set before
        // this.
        X509_set_issuer_name(x509, X509_get_subject_name(issuer ? issuer->certificate.get() : x509));
        X509_EXTENSION* more = X509V3_EXT_conf(nullptr, nullptr, extension, value.c_str());
        X509_add_ext(x509, more, -1);
        // X509_add_ext has put a copy into the certificate, so this one is still ours to free.
        X509_EXTENSION_free(more);
        // Signing comes last, as the signature covers all the fields set above.
        X509_sign(x509, issuer ? issuer->key.get() : key.get(), EVP_sha256());
    }
};

struct Authority : Identity {
    explicit Authority(const std::string& name) : Identity(name, "basicConstraints", "critical,CA:TRUE", nullptr) {}
    // The base is complete before this member is made, so "this" already has the key and the name
    // to sign with.
    const Identity server{"server", "subjectAltName", "DNS:game.test", this};
};

const Authority& trusted() {
    static const Authority authority("Test authority");
    return authority;
}

// The SSL object keeps its own reference to the context, which may therefore be released here. The
// 0 chooses the server's side, and the handshake waits for the first read or write, which happens
// in the peer's thread.
Bio with_tls(Bio stream, const Identity& identity) {
    const std::unique_ptr<SSL_CTX, void (*)(SSL_CTX*)> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    SSL_CTX_use_certificate(context.get(), identity.certificate.get());
    SSL_CTX_use_PrivateKey(context.get(), identity.key.get());
    SSL_CTX_set_quiet_shutdown(context.get(), 1);  // the client may be gone
    return Bio(BIO_push(BIO_new_ssl(context.get(), 0), stream.release()));
}

}  // namespace

std::string test_authority() {
    const Bio memory(BIO_new(BIO_s_mem()));
    PEM_write_bio_X509(memory.get(), trusted().certificate.get());
    char* text = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &text);
    // The text belongs to the memory BIO, so it is copied before that goes.
    return std::string(text, size);
}

std::string Peer::read() {
    char part[1 << 16];
    const int size = BIO_read(_stream.get(), part, sizeof part);
    // BIO_read gives 0 or less at the end and on errors; both become an empty string.
    return std::string(part, std::max(size, 0));
}

std::string Peer::read_head() {
    std::string head;
    while (head.find("\r\n\r\n") == head.npos) {
        const std::string part = read();
        // A client that leaves in the middle of a head counts as gone, and the part that came is
        // dropped.
        if (part.empty()) return "";
        head += part;
    }
    return head;
}

bool Peer::write(std::string_view text) {
    return BIO_write(_stream.get(), text.data(), static_cast<int>(text.size())) > 0;
}

// Wakes a read that blocks in another thread. The descriptor stays open until the Peer is
// destroyed, so its number can't pass to another connection meanwhile.
void Peer::hang_up() { shutdown(socket(), SHUT_RDWR); }

void Peer::break_off() {
    const sockaddr nobody = {.sa_family = AF_UNSPEC, .sa_data = {}};
    // Connecting to AF_UNSPEC dissolves a TCP connection with a reset instead of an orderly end.
    connect(socket(), &nobody, sizeof nobody);
}

LocalServer::LocalServer(std::function<void(Peer& peer)> serve, Certificate certificate)
    : _serve(std::move(serve)), _certificate(certificate), _door(BIO_new_accept("127.0.0.1:0")) {
    // The first call only binds and listens; those in accept() wait for clients. Port 0 lets the
    // system choose, so the number is read afterwards.
    if (BIO_do_accept(_door.get()) <= 0) throw std::runtime_error("no port is free");
    port = std::stoi(BIO_get_accept_port(_door.get()));
    _porter = std::jthread([this] { accept(); });
}

LocalServer::~LocalServer() {
    // Makes the waiting BIO_do_accept fail, which ends the loop of accept(). After the join no
    // peer can be added; the threads are then joined as members, before the peers they use are
    // destroyed.
    shutdown(static_cast<int>(BIO_get_fd(_door.get(), nullptr)), SHUT_RDWR);
    _porter.join();
    for (const auto& peer : _peers) peer->hang_up();  // wakes those that still wait for their client
}

void LocalServer::accept() {
    static const Authority another("Another authority");
    sigset_t broken_pipe;
    sigemptyset(&broken_pipe);
    sigaddset(&broken_pipe, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &broken_pipe, nullptr);  // here and in the peers' threads; the client has to cope itself
    while (BIO_do_accept(_door.get()) > 0) {
        // Takes the connection off the accepting BIO, which would otherwise report the same one
        // again.
        Bio stream(BIO_pop(_door.get()));
        ++connections;
        if (_certificate != none)
            stream = with_tls(std::move(stream), (_certificate == good ? trusted() : another).server);
        // The vector may move its pointers as it grows, but the Peer stays where it is, so the
        // thread can keep the reference.
        Peer& peer = *_peers.emplace_back(new Peer(std::move(stream)));
        _threads.emplace_back([this, &peer] {
            _serve(peer);
            peer.hang_up();
        });
    }
}
