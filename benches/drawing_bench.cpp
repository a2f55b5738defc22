#include <memory>
#include <stdexcept>

#include <benchmark/benchmark.h>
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

/// Puts itself before a function of the graphics interface. The first frame must be over: until then epoxy has only
/// what looks the function up.
template <auto& function, class Result, class... Arguments>
void count(Result (*)(Arguments...)) {
  static const auto counted = function;
  function = [](Arguments... arguments) -> Result {
    ++calls;
    return counted(arguments...);
  };
}
#define COUNT(name) count<epoxy_##name>(epoxy_##name)

/// The counts don't depend on it, but the time of a software renderer does.
constexpr glm::ivec2 size{270, 480};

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

}  // namespace

/// What a frame of the restaurant with everything bought asks of the graphics device: in its usual view, and with the
/// shop open. Times depend on the machine, and here on its software renderer; these counts do not.
static void drawFrame(benchmark::State& state, const std::string& page) {
  std::unique_ptr<Window> window;
  try {
    window = std::make_unique<Window>("bench", size, Window::Kind::OffScreen);
  } catch (const std::runtime_error& missing) {
    state.SkipWithError(missing.what());
    return;
  }
  TemporaryFolder folder;
  const std::unique_ptr<Host> host = boughtGame(folder.path());
  host->stage().setScreen(glm::vec2(size));
  host->loop().run(180);
  Screen screen(host->content(), host->atlas(), host->icons(), WorldRenderer::Smoothing::Samples);
  if (!page.empty()) host->activeWorld()->World().get<world::UICanvasManager>().RequestSample(page);
  auto frame = [&] {
    host->loop().frame();
    screen.draw(host->stage(), host->interface(), window->target());
  };
  host->loop().run(2);
  for (int warm = 0; warm < 3; ++warm) frame();
  countCalls();
  calls = 0;
  long drawCalls = 0, triangles = 0;
  for (auto _ : state) {
    frame();
    drawCalls += screen.figures().drawCalls + screen.painter().drawCalls();
    triangles += screen.figures().triangles;
  }
  auto perFrame = [](double sum) { return benchmark::Counter(sum, benchmark::Counter::kAvgIterations); };
  state.counters["calls"] = perFrame(calls);
  state.counters["draw calls"] = perFrame(double(drawCalls));
  state.counters["triangles"] = perFrame(double(triangles));
}
BENCHMARK_CAPTURE(drawFrame, restaurant, "")->Iterations(10)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(drawFrame, shop, "Shop")->Iterations(10)->Unit(benchmark::kMillisecond);
