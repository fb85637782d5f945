/*
 * Answers small HTTP requests with one text page each. TcpServer hands the bytes to a GateClient,
 * which waits until header and body are whole, asks Page for the path and closes once the answer
 * is sent. Nothing here calls StayFor, so the first patience of TcpClient bounds the whole visit.
 */
#include "local_server/gate.h"

#include "config/rows/text_id.h"
#include "core/text.h"

#include <charconv>

namespace client {

namespace {

constexpr size_t LONGEST_REQUEST = 16 << 10;

// One request, then the connection ends.
class GateClient : public TcpClient {
public:
    GateClient(int socket, const Gate& gate) : TcpClient(socket), m_Gate(gate) {}

protected:
    // Sees everything so far each time more comes, since nothing is taken from received. After
    // Close, Receive empties the buffer instead of calling this, so a request is answered once.
    bool OnReceived(std::string& received) override {
        const size_t end = received.find("\r\n\r\n");
        if (received.size() > LONGEST_REQUEST)
            Close();
        else if (end != received.npos && received.size() >= end + 4 + BodyLength(received.substr(0, end)))
            Answer(received);
        return false;
    }

private:
    void Answer(const std::string& received) {
        // The path lies between the first two spaces; the method in front of it isn't looked at.
        const size_t path = received.find(' ') + 1;
        const std::optional<std::string> page = m_Gate.Page(
            std::string_view(received).substr(path, received.find(' ', path) - path), OwnAddress());
        SendBytes(Text::Format("HTTP/1.1 {0}\r\nConnection: close\r\nContent-Length: {1}\r\n\r\n{2}",
                               page ? "200 OK" : "404 Not Found", page ? page->size() : 0,
                               page.value_or("")));
        Close();
    }
    static size_t BodyLength(std::string head) {
        for (char& c : head)
            c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
        // The line break in front lets the name match only at the start of a header line.
        constexpr std::string_view NAME = "\r\ncontent-length:";
        size_t length = 0;
        if (size_t at = head.find(NAME); at != head.npos) {
            at = head.find_first_not_of(' ', at + NAME.size());
            if (at != head.npos)
                std::from_chars(head.data() + at, head.data() + head.size(), length);
        }
        // The cap keeps the sum in OnReceived from overflowing. A claimed 20000 becomes 16384,
        // which together with the header exceeds LONGEST_REQUEST, so such a client is closed
        // before it could be answered.
        return std::min(length, LONGEST_REQUEST);
    }

    const Gate& m_Gate;
};

} // namespace

Gate::Gate(int32_t port, int32_t lobbyPort)
    : m_LobbyPort(lobbyPort),
      m_Server(port, [this](int socket) { return std::make_unique<GateClient>(socket, *this); }) {}

// Lists have four lines of header, then one line for each entry with tabs between its fields.
std::optional<std::string> Gate::Page(std::string_view path, const std::string& host) const {
    constexpr const char* HEADER = "Lists of the local server\n\n\n\n";
    if (path.starts_with("/UpdateServer/"))
        return std::string(HEADER) + "1\tLocal\t-\t-\t2\t0\n"; // nothing to fetch
    // Names the port that the server really got, even if it was made with port 0.
    if (path.starts_with("/GateServer/"))
        return Text::Format("{0}1\tLocal\t{1}\t{2}\t1\t1\n", HEADER, host, m_Server.Port());
    if (path.starts_with("/ServerNotice/"))
        return Text::Format(R"({{"Title": "{0}", "Text": "{1}", "Date": ""}})", TextId::CAMP_NEWS,
                            TextId::CAMP_NEWS_TEXT); // so that they follow the player's language
    if (path.starts_with("/ServerActivity/"))
        return R"({"Title": "", "Text": "", "Date": ""})";
    if (path.starts_with("/ServerList/"))
        return Text::Format("{0}:{1}", host, m_LobbyPort);
    return std::nullopt;
}

} // namespace client
