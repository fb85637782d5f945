/*
 * Checks how each kind of node ends, when it stops asking its children, and how trees are kept and
 * changed by name. The leaves answer from a prepared list and add their letter to a string at
 * every run, so that this string shows which of them ran, in which order and how often. The leaves
 * hold only a reference to it, so it has to live as long as they are run.
 */
#include "battle/ai/behaviour_tree/b_tree.h"

#include "core/math/seed_random.h"
#include "core/singleton.h"
#include "support/error_lines.h"

#include <gtest/gtest.h>

namespace client {
namespace {

constexpr BTResult F = BTResult::FAILURE, R = BTResult::RUNNING, S = BTResult::SUCCESS;

// Gives one answer after the other, and notes its runs in the order of all leaves.
class Leaf : public ActionNode {
public:
    Leaf(std::string& runs, char name, std::vector<BTResult> answers)
        : m_Runs(runs), m_Name(name), m_Answers(std::move(answers)) {}

protected:
    // Entering starts the answers over, while a leaf that said RUNNING goes on with its next one.
    void OnEnter(BInput&) override { m_Next = 0; }
    BTResult Execute(BInput&) override {
        m_Runs += m_Name;
        // A leaf that is run more often than it has answers throws here, so a superfluous run
        // can't go unnoticed.
        return m_Answers.at(m_Next++);
    }

private:
    std::string& m_Runs;
    char m_Name;
    std::vector<BTResult> m_Answers;
    size_t m_Next = 0;
};

TEST(BehaviourTreeTest, EachKindOfNodeEndsInItsOwnWay) {
    // In the first case a fails, b runs twice until it succeeds, and c is never asked: "abb".
    // Parallel nodes ask all children, but not again one that has its answer, so {S}, {R, S} also
    // gives "abb". An IteratorNode ends well after as many successes as its number, and fails at
    // the first failure or if its children run out; with 0 it still runs the first. Without
    // children a selector fails and a sequence succeeds.
    const struct {
        std::unique_ptr<CompositeNode> node;
        std::vector<std::vector<BTResult>> leaves;
        std::string runs;
        BTResult end;
    } cases[] = {
        {std::make_unique<SelectorNode>(), {{F}, {R, S}, {S}}, "abb", S},
        {std::make_unique<SelectorNode>(), {{F}, {F}}, "ab", F},
        {std::make_unique<SequenceNode>(), {{S}, {R, R, S}, {S}}, "abbbc", S},
        {std::make_unique<SequenceNode>(), {{S}, {F}, {S}}, "ab", F},
        {std::make_unique<ParallelNode>(), {{F}, {S}, {F}}, "abc", S},
        {std::make_unique<ParallelAllSuccess>(), {{F}, {S}}, "ab", F},
        {std::make_unique<ParallelAllSuccess>(), {{S}, {R, S}}, "abb", S},
        {std::make_unique<ParallelAllFailure>(), {{F}, {S}, {F}}, "abc", F},
        {std::make_unique<ParallelAllFailure>(), {{F}, {F}}, "ab", S},
        {std::make_unique<IteratorNode>(2), {{S}, {R, S}, {S}}, "abb", S},
        {std::make_unique<IteratorNode>(2), {{S}, {F}}, "ab", F},
        {std::make_unique<IteratorNode>(3), {{S}, {S}}, "ab", F},
        {std::make_unique<IteratorNode>(0), {{S}, {S}}, "a", S},
        {std::make_unique<SelectorNode>(), {}, "", F},
        {std::make_unique<SequenceNode>(), {}, "", S},
    };
    BInput input;
    for (const auto& [node, leaves, expected, end] : cases) {
        std::string runs;
        // The leaves are named a, b, c in the order in which they are added.
        for (char name = 'a'; const std::vector<BTResult>& answers : leaves)
            node->ChildNodes().AddChildNode(std::make_unique<Leaf>(runs, name++, answers));
        // The same node has to give the same runs again, so nothing of the first round may be left
        // in it.
        for (int round = 0; round < 2; ++round) { // it begins anew
            runs.clear();
            BTResult result = R;
            while (result == R)
                result = node->RunNode(input);
            EXPECT_EQ(result, end) << &node - &cases[0].node;
            EXPECT_EQ(runs, expected);
        }
    }
}

TEST(BehaviourTreeTest, ARandomNodeStaysWithItsChoice) {
    Singleton<SeedRandom>::GetInstance()->SetSeed(1);
    std::string runs;
    RandomNode node;
    // Each leaf needs two runs to finish. 40 runs are thus 20 choices, noted as pairs such as
    // "aaccbb".
    for (char name : {'a', 'b', 'c'})
        node.ChildNodes().AddChildNode(std::make_unique<Leaf>(runs, name, std::vector{R, S}));
    BInput input;
    for (int i = 0; i < 40; ++i)
        node.RunNode(input);
    // Two different letters in a pair would mean that the node chose anew while its child was
    // still running.
    for (size_t i = 0; i < runs.size(); i += 2)
        EXPECT_EQ(runs[i], runs[i + 1]);
    // One leaf taken every time would pass the check of the pairs, so each must turn up at least
    // once.
    for (char name : {'a', 'b', 'c'})
        EXPECT_NE(runs.find(name), runs.npos);
}

TEST(BehaviourTreeTest, TreesAreKeptByName) {
    ErrorLines errors;
    BTreeMgr trees;
    trees.Add(std::make_unique<BTree>("hunt"));
    trees.Add(std::make_unique<BTree>("rest"));
    BTree* hunt = trees.GetTree("hunt");
    // A second tree of the same name is turned away with an error, and the first stays: the
    // pointer is still the same.
    trees.Add(std::make_unique<BTree>("hunt"));
    EXPECT_EQ(errors.Take(), "The tree id is exist.\n");
    EXPECT_EQ(trees.GetTree("hunt"), hunt);

    std::string runs;
    BInput input;
    hunt->SetRoot(std::make_unique<SequenceNode>());
    hunt->AddNode(std::make_unique<Leaf>(runs, 'a', std::vector{S}));
    hunt->Run(input);
    EXPECT_EQ(runs, "a");
    // The string stays "a": neither b nor c runs, and the old sequence is gone as well, or a would
    // have run again.
    hunt->SetRoot(std::make_unique<Leaf>(runs, 'b', std::vector{S})); // which takes no children
    hunt->AddNode(std::make_unique<Leaf>(runs, 'c', std::vector{S}));
    hunt->Run(input);
    EXPECT_EQ(runs, "a");

    trees.Remove(hunt);
    EXPECT_EQ(trees.GetTreeKeys(), std::vector<std::string>{"rest"});
    // No tree of this name is left, so removing it only brings an error line.
    const BTree stranger("hunt");
    trees.Remove(&stranger);
    EXPECT_EQ(errors.Take(), "The tree id is not exist.\n");
}

} // namespace
} // namespace client
