#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include <benchmark/benchmark.h>
#include <epoxy/egl.h>
#include <epoxy/gl.h>

#include "app/host/host.hpp"
#include "bought_game.hpp"
#include "engine/gpu/window.hpp"
#include "engine/view/screen.hpp"
#include "game/presentation/canvases/canvas_manager.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/injection/container.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

int calls = 0;

/// Of the driver: epoxy's own pointer may still lead to what looks the function up, and that back to whoever stands
/// there.
template <class Function>
Function* driverFunction(Function*, const char* name) {
  return reinterpret_cast<Function*>(eglGetProcAddress(name));
}

/// Puts itself before a function of the graphics interface.
template <auto& function, class Result, class... Arguments>
void count(Result (*known)(Arguments...), const char* name) {
  static const auto counted = driverFunction(known, name);
  function = [](Arguments... arguments) -> Result {
    ++calls;
    return counted(arguments...);
  };
}
#define COUNT(name) count<epoxy_##name>(epoxy_##name, #name)

/// Lets each shader made from now on count its looks into the shadow map.
class Looks {
 public:
  Looks() {
    glGenBuffers(1, &buffer_);
    glBindBufferBase(GL_ATOMIC_COUNTER_BUFFER, 0, buffer_);
    forget();
    static const auto compiled = driverFunction(epoxy_glShaderSource, "glShaderSource");
    epoxy_glShaderSource = [](unsigned id, int, const char* const* texts, const int* lengths) {
      std::string text(texts[0], std::size_t(lengths[0]));
      text.replace(text.find("300 es"), 6, "310 es");
      std::string_view own(texts[1], std::size_t(lengths[1]));
      if (own.find("sampler2DShadow") != own.npos) text += counting;
      text += own;
      const char* whole = text.c_str();
      compiled(id, 1, &whole, nullptr);
    };
  }
  ~Looks() { glDeleteBuffers(1, &buffer_); }

  void forget() {
    const unsigned none = 0;
    glBindBuffer(GL_ATOMIC_COUNTER_BUFFER, buffer_);
    glBufferData(GL_ATOMIC_COUNTER_BUFFER, sizeof none, &none, GL_DYNAMIC_READ);
  }

  double count() const {
    glBindBuffer(GL_ATOMIC_COUNTER_BUFFER, buffer_);
    const void* place = glMapBufferRange(GL_ATOMIC_COUNTER_BUFFER, 0, sizeof(unsigned), GL_MAP_READ_BIT);
    unsigned looks = *static_cast<const unsigned*>(place);
    glUnmapBuffer(GL_ATOMIC_COUNTER_BUFFER);
    return looks;
  }

 private:
  static constexpr auto counting = R"(
layout(early_fragment_tests) in;
layout(binding = 0) uniform atomic_uint looks;
float look(sampler2DShadow map, vec3 place) {
  atomicCounterIncrement(looks);
  return texture(map, place);
}
#define texture look
)";
  unsigned buffer_ = 0;
};

/// A telephone's. Smaller ones have more looks for each pixel: more of them lie at an edge.
constexpr glm::ivec2 size{1080, 1920};

/// All that a frame calls when nothing in it is new.
void countCalls() {
  static bool isCounting = false;
  if (std::exchange(isCounting, true)) return;
  COUNT(glActiveTexture), COUNT(glBindBuffer), COUNT(glBindFramebuffer), COUNT(glBindTexture), COUNT(glBindVertexArray);
  COUNT(glBlendFunc), COUNT(glBlendFuncSeparate), COUNT(glBlitFramebuffer), COUNT(glBufferData), COUNT(glBufferSubData);
  COUNT(glClear), COUNT(glClearColor), COUNT(glColorMask), COUNT(glDepthFunc), COUNT(glDepthMask), COUNT(glDisable);
  COUNT(glDrawArraysInstanced), COUNT(glDrawElementsInstanced), COUNT(glEnable), COUNT(glEnableVertexAttribArray);
  COUNT(glUniform1f), COUNT(glUniform1i), COUNT(glUniform2fv), COUNT(glUniform3fv), COUNT(glUniform4fv);
  COUNT(glUniformMatrix4fv), COUNT(glUseProgram), COUNT(glVertexAttribDivisor), COUNT(glVertexAttribIPointer);
  COUNT(glVertexAttribPointer), COUNT(glViewport);
}

/// Has a name, so that callgrind can count its instructions. See docs/performance.md.
[[gnu::noinline]] void drawFrame(Host& host, Screen& screen, Window& window) {
  host.loop().frame();
  screen.draw(host.stage(), host.interface(), window.target());
}

}  // namespace

/// What a frame of the restaurant with everything bought asks of the graphics device: in its usual view, and with the
/// shop open. Times depend on the machine, and here on its software renderer; these counts do not.
static void askDevice(benchmark::State& state, const std::string& page) {
  std::unique_ptr<Window> window;
  try {
    window = std::make_unique<Window>("bench", size, Window::Kind::OffScreen);
  } catch (const std::runtime_error& missing) {
    state.SkipWithError(missing.what());
    return;
  }
  if (epoxy_gl_version() < 31) return state.SkipWithError("counting looks takes OpenGL ES 3.1");
  Looks looks;
  TemporaryFolder folder;
  const std::unique_ptr<Host> host = boughtGame(folder.path(), Loop::Background::InStep);
  host->stage().setScreen(glm::vec2(size));
  host->loop().run(180);
  Screen screen(host->content(), host->atlas(), host->icons(), WorldRenderer::Smoothing::Samples);
  if (!page.empty()) host->activeWorld()->World().get<world::UICanvasManager>().RequestSample(page);
  host->loop().run(5);
  for (int warm = 0; warm < 3; ++warm) screen.draw(host->stage(), host->interface(), window->target());
  countCalls();
  looks.forget();
  calls = 0;
  long drawCalls = 0, triangles = 0;
  for (auto _ : state) {
    drawFrame(*host, screen, *window);
    drawCalls += screen.figures().drawCalls + screen.painter().drawCalls();
    triangles += screen.figures().triangles;
  }
  auto perFrame = [](double sum) { return benchmark::Counter(sum, benchmark::Counter::kAvgIterations); };
  state.counters["calls"] = perFrame(calls);
  state.counters["looks"] = perFrame(looks.count() / (size.x * size.y));
  state.counters["draw calls"] = perFrame(double(drawCalls));
  state.counters["triangles"] = perFrame(double(triangles));
}
BENCHMARK_CAPTURE(askDevice, restaurant, "")->Iterations(10)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(askDevice, shop, "Shop")->Iterations(10)->Unit(benchmark::kMillisecond);
