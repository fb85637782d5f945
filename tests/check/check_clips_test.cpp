/*
 * Runs check_clips.py on a project of one model with two clips, first as a sound whole, then with
 * a track taken out of the looping clip.
 */
#include "check/small_project.h"

namespace client {
namespace {

class CheckClipsTest : public SmallProject {
protected:
    CheckClipsTest() {
        Write("data/Bear.template", "node Bear\n    [AnimationPlayer]\n"
                                    "        m_Clips = Stand.anim, Roll.anim, Bear.gltf\n");
        Write("data/Stand.anim",
              "wrap = LOOP\nnode Hip\n    euler = 0: 0 0 0\nnode Paw\n    rotation = 0: 0 0 0 1\n");
        Write("data/Roll.anim", "wrap = ONCE\nnode Hip\n    rotation = 0: 1 0 0 0\n");
    }
    std::vector<std::string> Check() { return MistakesOf("check_clips.py"); }
};

TEST_F(CheckClipsTest, NamesWhatStaysAsAnotherClipPutIt) {
    EXPECT_THAT(Check(), testing::ElementsAre()); // a roll ends, and what follows sets the paw
    // Roll turns Hip and ends, so a looping Stand without a Hip track would leave it turned.
    // Before this, Stand's euler track counted as setting that rotation.
    Write("data/Stand.anim", "wrap = LOOP\nnode Paw\n    rotation = 0: 0 0 0 1\n");
    EXPECT_THAT(Check(), testing::ElementsAre("data/Stand.anim doesn't set Hip rotation"));
}

} // namespace
} // namespace client
