/*
 * Starts one saving game after another over the same data and kills each at a random time, then
 * adds up from the shared diary what the cut and the next start did. A game that ends by itself
 * becomes an exception.
 */
#include "app/power_cuts/save_cuts.hpp"

#include <stdexcept>

#include "app/power_cuts/saving_game.hpp"
#include "app/power_cuts/victim.hpp"
#include "kernel/random.hpp"
#include "kernel/text.hpp"

namespace ladle {

SaveCutFigures cutPowerOfSaves(const SaveCuts& settings) {
  SaveCutFigures figures;
  Shared<Diary> diary;
  Random random(settings.seed);
  for (; figures.cuts <= settings.cuts; ++figures.cuts) {
    diary->isSaving = diary->usedBackup = false;
    diary->loaded = -1;
    // Read before the new life moves these numbers. With 12 begun and 11 done, loading 11 counts
    // as one save old, and loading 12 does not.
    const bool wasHit = diary->begun > diary->done;
    const long done = diary->done;
    Victim game([&] { saveForEver(settings, *diary); });
    const bool isCutEarly = figures.cuts < settings.cuts && random.chance(0.1);  // maybe while it still loads
    while (!isCutEarly && !game.hasEnded() && !diary->isSaving) sleepFor(0.0002);
    sleepFor(random.between(0.f, 0.05f));
    if (game.hasEnded())
      throw std::runtime_error("after " + toText(figures.cuts) +
                               " power cuts: " + (diary->fault[0] ? diary->fault : "the game has crashed"));
    game.cut();
    figures.duringSaves += wasHit;
    figures.fromBackups += diary->usedBackup;
    figures.oneSaveOld += wasHit && diary->loaded == done;
  }
  --figures.cuts;  // the last game only looked
  figures.saves = diary->done;
  figures.cloudSaves = diary->cloudDone / 3;
  return figures;
}

}  // namespace ladle
