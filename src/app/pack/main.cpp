#include <algorithm>
#include <filesystem>
#include <iostream>
#include <set>

#include "engine/bundles/bundle_files.hpp"
#include "engine/bundles/bundle_plan.hpp"
#include "engine/content/content.hpp"
#include "services/publishing/data_release.hpp"
#include "services/publishing/top_lists.hpp"

namespace {

namespace fs = std::filesystem;
using namespace ladle;

void bring(const fs::path& from, const fs::path& to) {
  fs::create_directories(to.parent_path());
  fs::copy_file(from, to);
}

void pack(const fs::path& to, std::vector<fs::path> folders) {
  Content content(std::move(folders));
  auto release = content.get<BundleRelease>("bundles.json");
  if (!release) throw std::runtime_error("without \"bundles.json\" there is nothing to pack");
  auto files = planBundles(content, release->groups);
  fs::path bundles = to / "cloud" / release->bucket / release->version / "Linux";
  packBundles(content, files, bundles);

  std::set<std::string> bundled{TopLists::address}, carried{"manifest.json"};
  for (const BundledFile& one : files) {
    bundled.insert(one.file);
    if (std::ranges::find(release->carried, one.group) != release->carried.end())
      carried.insert(one.bundle + ".bundle");
  }
  const fs::path bucket = to / "cloud" / *fs::path(release->bucket).begin();
  for (const std::string& photo : content.list("photos/", ".png")) {  // of the people whom the sign-ins know
    bring(content.file(photo), bucket / photo);
    bundled.insert(photo);
  }
  for (const std::string& bundle : carried) bring(bundles / bundle, to / "carried/bundles" / bundle);
  for (const std::string& file : content.list("", ""))
    if (!bundled.contains(file) && !isDrawing(file) && !DataRelease::isPlainFile(file))
      bring(content.file(file), to / "carried" / file);

  if (auto lists = content.get<TopLists>(TopLists::address)) lists->write(bucket);
  if (!DataRelease::hasPlainFiles(content)) return;
  const DataRelease data(content);
  data.write(DataLayout::Place::Build, to / "carried");
  data.write(DataLayout::Place::Cloud, bucket);
}

}  // namespace

/// pack TO FOLDER...: makes bundles, top lists and a release of the data of the content in the folders, and sorts out
/// what the program carries itself.
int main(int count, char** arguments) {
  if (count < 3) {
    std::cerr << "pack TO FOLDER...: makes bundles of the content in the folders\n";
    return 2;
  }
  try {
    pack(arguments[1], {arguments + 2, arguments + count});
  } catch (const std::exception& failure) {
    std::cerr << failure.what() << '\n';
    return 1;
  }
}
