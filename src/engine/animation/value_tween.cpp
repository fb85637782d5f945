/*
 * Keeps a list of running actions and, once a frame, calls each with a factor that rises from 0 to
 * 1. Start wraps the caller's setter into such an action, so the list needs to know nothing of the
 * type of value.
 */
#include "engine/animation/value_tween.h"

#include "core/clock.h"
#include "core/errors.h"
#include "core/log_util.h"

namespace client {

namespace {

struct Running {
    float seconds, elapsed;
    MyAction<float> step;
    MyAction<> finished;
};

// Never destroyed: what their actions hold may need others.
std::vector<Running>& All() {
    static auto* s_All = new std::vector<Running>;
    return *s_All;
}
// Lets Step notice a Clear that came from within one of its calls, while the tweens are out of the
// list.
int32_t s_ClearCount = 0;

} // namespace

void ValueTween::Add(float seconds, MyAction<float> step, MyAction<> finished) {
    All().push_back({seconds, 0, std::move(step), std::move(finished)});
}

void ValueTween::MoveLocal(Node* node, Vector3 to, float seconds) {
    MyAction<Vector3> move = [moved = Ref<Node>(node)](Vector3 place) {
        if (moved)
            moved->SetLocalPosition(place);
    };
    Start(node->LocalPosition(), to, seconds, move);
}

void ValueTween::Clear() {
    // Neither a last step nor the finished action is called.
    All().clear();
    ++s_ClearCount;
}

void ValueTween::Step() {
    // A step may start others, which wait for the next frame, or end all.
    std::vector<Running> running = std::exchange(All(), {});
    int32_t clearCount = s_ClearCount;
    std::vector<Running> left;
    for (Running& tween : running) {
        if (s_ClearCount != clearCount)
            return;
        tween.elapsed += Clock::DeltaTime();
        bool isOver = tween.elapsed >= tween.seconds;
        // Not divided when over, so a length of 0 works. Halfway, back is 0.5 and the factor
        // already 0.75; at the end it is exactly 1, for which Start passes the target itself.
        float back = isOver ? 0 : 1 - tween.elapsed / tween.seconds;
        try {
            tween.step(1 - back * back);
            if (isOver)
                tween.finished();
        } catch (...) {
            LogUtil::ErrorLog("A tween ends with an error: {0}", CurrentErrorText());
            continue;
        }
        if (!isOver)
            left.push_back(std::move(tween));
    }
    // Put in front of those started meanwhile, which keeps the order of starting.
    if (s_ClearCount == clearCount)
        All().insert(All().begin(), std::make_move_iterator(left.begin()),
                     std::make_move_iterator(left.end()));
}

} // namespace client
