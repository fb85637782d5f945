#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

namespace client {

struct Player;

// Somebody whom the local server knows, and what comes out of his supply boxes.
class BoxOwner {
public:
    enum Stage { NEWCOMER, HAS_MASTERED_SOME, HAS_ALL };

    explicit BoxOwner(Stage stage);
    ~BoxOwner();
    std::string Cards() const; // "id:level:copies" of each
    std::string Words() const; // ids
    // How many hundredths of what comes are "common weapons" and the like; the one that is sure doesn't
    // count.
    std::map<std::string, double> Open(int32_t box, int32_t count) const;

private:
    const std::unique_ptr<Player> m_Player;
};

} // namespace client
