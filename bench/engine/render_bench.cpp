/*
 * Times whole frames of an orthographic scene in which small balls stand on a grid 40 wide and 25
 * high. The fixture opens a window and sets up the camera, light and two materials; a benchmark
 * body then adds its renderers, and its timed loop moves the nodes and draws. The argument is the
 * row count of a ball: 2 gives 16 triangles a ball, 10 gives 400. Balls alternate between the two
 * materials in both layouts, so the triangles for each material are the same.
 */
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/scene_renderer.h"
#include "engine/scene/node_tree.h"
#include "support/source_data.h"

#include <benchmark/benchmark.h>

using namespace client;

// Drawing 1,000 moving nodes that share two materials, against the same triangles in one mesh that moves.

static constexpr int32_t NODES = 1000;

static std::shared_ptr<Shader> ReadShader(const char* name) {
    return std::make_shared<Shader>(name, ReadFile(SourceData() / "Shader" / name));
}

// A ball of 4 * rows * rows triangles.
static MeshData MakeBall(int64_t rows) {
    const auto rowCount = uint32_t(rows), columnCount = rowCount * 2;
    MeshData ball;
    ball.subMeshes.resize(1);
    // Both loops include their end, so the column at 360 degrees repeats the one at 0 with
    // vertices of its own: 2 rows give 3 * 5 = 15 vertices.
    for (uint32_t y = 0; y <= rowCount; ++y) {
        for (uint32_t x = 0; x <= columnCount; ++x) {
            // Pitch runs from pole to pole and yaw once round. With 2 rows, y of 0, 1 and 2 gives
            // -90, 0 and 90; the float factor comes first, so nothing is cut off by integer
            // division.
            Quaternion turn =
                Quaternion::FromEuler({180.0f * y / rowCount - 90, 360.0f * x / columnCount, 0});
            ball.normals.push_back(turn * AXIS_Z);
            ball.vertices.push_back(ball.normals.back() * 0.5f);
            uint32_t corner = y * (columnCount + 1) + x;
            // The last row and column have nothing beyond them and start no square. 2 rows and 4
            // columns leave 8 squares of two triangles.
            if (x < columnCount && y < rowCount) {
                uint32_t above = corner + columnCount + 1;
                for (uint32_t index : {corner, above, above + 1, corner, above + 1, corner + 1})
                    ball.subMeshes[0].push_back(index);
            }
        }
    }
    return ball;
}

// Centres the grid on the origin, one unit apart, which is the diameter of a ball: 0 goes to
// (-19.5, -12) and 999 to (19.5, 12).
static Vector3 PlaceOf(int32_t i) {
    return {float(i % 40) - 19.5f, float(i / 40) - 12, 0};
}

class DrawBench : public benchmark::Fixture {
public:
    // Runs outside the timed loop. The window is made first and released last, so that nodes and
    // materials are set up and dropped while it exists.
    void SetUp(benchmark::State&) override {
        m_Window = std::make_unique<Window>(WindowOptions{"bench", 640, 360, false, true});
        auto camera = Node::Create("Eye")->AddComponent<Camera>();
        camera->m_IsOrthographic = true;
        camera->m_OrthographicSize = 13;
        camera->GetNode()->SetPosition({0, 0, -10});
        Node::Create("Sun")->AddComponent<Light>()->GetNode()->SetEuler({30, 30, 0});
        // Each material reads its own shader object, so the two have nothing in common but the
        // source; they differ in red.
        for (float red : {0.2f, 0.9f}) {
            materials.push_back(std::make_shared<Material>(ReadShader("Lit/Texture.shader")));
            materials.back()->SetColor("_Color", {red, 0.5f, 0.5f, 1});
        }
    }
    void TearDown(benchmark::State&) override {
        NodeTree::Clear();
        materials.clear();
        m_Window.reset();
    }

    // The parameter hides the fixture's member of the same name; it is taken by value, so the
    // caller's list stays as it is.
    MeshRenderer* Add(MeshPtr mesh, std::vector<MaterialPtr> materials) {
        auto renderer = Node::Create("Thing")->AddComponent<MeshRenderer>();
        renderer->m_Mesh = std::move(mesh);
        renderer->SetSharedMaterials(std::move(materials));
        return renderer;
    }

    void DrawFrame() {
        SceneRenderer::DrawFrame(&m_Window->Device());
        m_Window->Device().ReadPixels({0, 0, 1, 1}); // waits until all is drawn
    }

    // Public because DrawNodes, a free function, picks from it.
    std::vector<MaterialPtr> materials;

private:
    std::unique_ptr<Window> m_Window;
};

// With one mesh for all, or one for each, which can't be drawn at one go.
static void DrawNodes(benchmark::State& state, DrawBench& bench, bool hasOwnMeshes) {
    auto ball = std::make_shared<Mesh>(MakeBall(state.range(0)));
    std::vector<Node*> nodes;
    for (int32_t i = 0; i < NODES; ++i) {
        // Own meshes are built from the same data, so the triangles match and just the sharing
        // differs.
        MeshPtr mesh = hasOwnMeshes ? std::make_shared<Mesh>(ball->Data()) : ball;
        nodes.push_back(bench.Add(mesh, {bench.materials[size_t(i % 2)]})->GetNode());
    }
    float time = 0;
    for (auto _ : state) {
        time += 0.01f;
        for (int32_t i = 0; i < NODES; ++i)
            nodes[size_t(i)]->SetPosition(PlaceOf(i) + AXIS_X * (0.3f * std::sin(time)));
        bench.DrawFrame();
    }
}

BENCHMARK_DEFINE_F(DrawBench, SeparateNodes)(benchmark::State& state) {
    DrawNodes(state, *this, false);
}
BENCHMARK_DEFINE_F(DrawBench, SeparateNodesAndMeshes)(benchmark::State& state) {
    DrawNodes(state, *this, true);
}

BENCHMARK_DEFINE_F(DrawBench, OneMesh)(benchmark::State& state) {
    MeshData ball = MakeBall(state.range(0)), all;
    // One sub-mesh for each of the two materials handed to Add below.
    all.subMeshes.resize(2);
    for (int32_t i = 0; i < NODES; ++i) {
        // Indices of a ball count from its own first vertex, so they are shifted by the vertices
        // already there: at 15 a ball, ball 3 starts at 45.
        auto first = uint32_t(all.vertices.size());
        for (Vector3 vertex : ball.vertices)
            all.vertices.push_back(vertex + PlaceOf(i));
        // The balls are moved but not turned, so their normals hold unchanged.
        all.normals.insert(all.normals.end(), ball.normals.begin(), ball.normals.end());
        for (uint32_t index : ball.subMeshes[0])
            all.subMeshes[size_t(i % 2)].push_back(first + index);
    }
    Node* node = Add(std::make_shared<Mesh>(std::move(all)), materials)->GetNode();
    float time = 0;
    for (auto _ : state) {
        time += 0.01f;
        node->SetPosition(AXIS_X * (0.3f * std::sin(time)));
        DrawFrame();
    }
}

// Real time is measured because the thread's CPU time would leave out its waiting for the drawing.
BENCHMARK_REGISTER_F(DrawBench, OneMesh)->Arg(2)->Arg(10)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_REGISTER_F(DrawBench, SeparateNodes)->Arg(2)->Arg(10)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_REGISTER_F(DrawBench, SeparateNodesAndMeshes)
    ->Arg(2)
    ->Arg(10)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
