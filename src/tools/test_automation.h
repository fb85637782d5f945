#pragma once

#include "core/math/float_types.h"
#include "engine/scene/component.h"

#include <functional>
#include <map>
#include <string>

namespace client {

// Answers an outside driver that plays the game for tests and asks how things stand. It only reads. The
// driver writes the name of a question into the client's standard input, a line each, and reads
// "name: answer" from its standard output.
class TestAutomation : public Component {
    CLIENT_COMPONENT(TestAutomation, Component)
public:
    using Query = std::function<std::string(const std::string& arg)>;

    // None for a question that nobody registered.
    const Query* Find(const std::string& name) const;
    void AnswerLine(const std::string& line);

    void Awake() override;
    void Update() override;

private:
    std::string ReadInput();

    std::map<std::string, Query> m_Queries;
    std::string m_Unread; // the begin of a line
};

} // namespace client
