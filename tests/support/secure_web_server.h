/*
 * Answers HTTPS requests on loopback with bytes that the test provides. The constructor makes a
 * self-signed certificate, then starts a thread that accepts connections and gives each a thread
 * of its own. There, Serve reads one request, hands its path to the answerer, writes the answer
 * and closes. The flag m_IsQuited ends the accepting loop and endless answers; the list of clients
 * belongs to the accepting thread until that is joined.
 */
#pragma once

#include "local_server/connections/listener.h"

#include <atomic>
#include <fstream>
#include <functional>
#include <list>
#include <memory>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <stdexcept>
#include <thread>

namespace client {

// A web server with a certificate of its own, which it writes to a file. Each request has a thread.
class SecureWebServer {
public:
    // Nothing is added to the bytes, so they must hold the status line and headers too, as those
    // from Page do.
    struct Answer {
        std::string bytes;      // all that goes over the wire
        bool isEndless = false; // repeats them until the client has enough
    };
    using Answerer = std::function<Answer(const std::string& path)>; // on any thread

    SecureWebServer(const std::string& certificateFile, Answerer answerer)
        : m_Answerer(std::move(answerer)), m_Context(SSL_CTX_new(TLS_server_method()), &SSL_CTX_free) {
        // Before the thread starts, so that the first connection finds the certificate in the
        // context, and its file is complete when the constructor returns.
        MakeCertificate(certificateFile);
        m_Thread = std::thread([this] { Run(); });
    }
    ~SecureWebServer() {
        // The order matters: the flag ends the accepting thread, after its join nobody else
        // touches m_Clients, and clearing the list joins the thread of each client.
        m_IsQuited = true;
        m_Thread.join();
        m_Clients.clear();
    }
    SecureWebServer(const SecureWebServer&) = delete;

    std::string Url() const { return "https://127.0.0.1:" + std::to_string(m_Listener.Port()); }

    // The stated size may differ from the real one: Page("abc", 10) promises ten bytes and sends
    // three, like a download that breaks off.
    static std::string Page(const std::string& body, size_t statedSize) {
        return "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " + std::to_string(statedSize) +
               "\r\n\r\n" + body;
    }
    static std::string Page(const std::string& body) { return Page(body, body.size()); }

private:
    // Its thread keeps a pointer to it, so it must not move; a std::list leaves its elements in
    // place. The thread is declared last and so is joined before the flag is destroyed.
    struct Client {
        std::atomic<bool> isServed{false};
        std::jthread thread;

        void Begin(SecureWebServer& server, int socket) {
            thread = std::jthread([this, &server, socket] {
                server.Serve(socket);
                isServed = true;
            });
        }
    };

    void MakeCertificate(const std::string& file) {
        const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), &EVP_PKEY_free);
        const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), &X509_free);
        X509_set_version(certificate.get(), X509_VERSION_3);
        ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), 1);
        // Valid from an hour ago to an hour from now.
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        X509_set_pubkey(certificate.get(), key.get());
        X509_NAME* name = X509_get_subject_name(certificate.get());
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"),
                                   -1, -1, 0);
        // Issuer and subject are the same, so a client that trusts the written file needs no other
        // authority.
        X509_set_issuer_name(certificate.get(), name);
        // Url names an address and no host name, so the certificate has to list that address.
        const std::pair<int, const char*> extensions[] = {{NID_basic_constraints, "critical,CA:TRUE"},
                                                          {NID_subject_alt_name, "IP:127.0.0.1"}};
        for (const auto& [id, value] : extensions) {
            X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, id, value);
            X509_add_ext(certificate.get(), extension, -1);
            // X509_add_ext has stored a copy, so this one is still ours to free.
            X509_EXTENSION_free(extension);
        }
        // The signature covers all that was set above, so later changes would make it invalid.
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        const std::unique_ptr<BIO, decltype(&BIO_free)> output(BIO_new_file(file.c_str(), "w"), &BIO_free);
        // The context takes references of its own to both, so they outlive the pointers here.
        if (!output || !PEM_write_bio_X509(output.get(), certificate.get()) ||
            SSL_CTX_use_certificate(m_Context.get(), certificate.get()) != 1 ||
            SSL_CTX_use_PrivateKey(m_Context.get(), key.get()) != 1)
            throw std::runtime_error("the test's certificate can't be made");
    }
    void Run() {
        while (!m_IsQuited) {
            // Each thread keeps its stack until somebody joins it.
            m_Clients.remove_if([](const Client& client) { return client.isServed.load(); });
            // When nobody comes, Wait gives up after a while, and the loop looks at the flag
            // again.
            if (m_Listener.Wait(20))
                m_Clients.emplace_back().Begin(*this, m_Listener.Accept());
        }
    }
    void Serve(int client) {
        // Seconds for a single read or write, so a silent client can't hold up the destructor's
        // join for good.
        const timeval timeout{5, 0};
        setsockopt(client, SOL_SOCKET, SO_RCVTIMEO, &timeout, sizeof timeout);
        setsockopt(client, SOL_SOCKET, SO_SNDTIMEO, &timeout, sizeof timeout);
        const std::unique_ptr<SSL, decltype(&SSL_free)> connection(SSL_new(m_Context.get()), &SSL_free);
        SSL_set_fd(connection.get(), client);
        std::string request;
        if (SSL_accept(connection.get()) == 1) {
            char bytes[4096];
            int count = 0;
            while (request.find("\r\n\r\n") == request.npos &&
                   (count = SSL_read(connection.get(), bytes, sizeof bytes)) > 0)
                request.append(bytes, static_cast<size_t>(count));
            // In "GET /a.txt HTTP/1.1" the first blank is at 3 and the next at 10, so six
            // characters from 4 on give "/a.txt".
            const size_t start = request.find(' ') + 1;
            // Several clients may be here at once, so the answerer has to bear calls from more
            // than one thread.
            const Answer answer = m_Answerer(request.substr(start, request.find(' ', start) - start));
            // An ordinary answer is written once; an endless one until a write fails or the server
            // quits.
            do {
                size_t sent = 0;
                if (SSL_write_ex(connection.get(), answer.bytes.data(), answer.bytes.size(), &sent) != 1)
                    break;
            } while (answer.isEndless && !m_IsQuited);
            SSL_shutdown(connection.get());
        }
        // SSL_set_fd leaves the socket to its caller, so SSL_free won't close it.
        close(client);
    }

    Answerer m_Answerer;
    std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> m_Context;
    Listener m_Listener;
    std::atomic<bool> m_IsQuited{false};
    std::list<Client> m_Clients;
    std::thread m_Thread;
};

} // namespace client
