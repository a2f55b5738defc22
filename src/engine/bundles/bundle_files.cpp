/*
 * Packs content files into bundles, unpacks them again and tells by hashes whether either form is
 * intact. Packing plans the manifest first, then writes each bundle and fills in its size and
 * hash, and writes the manifest last. A bundle's first line drives everything later: it gives the
 * order and sizes for unpacking, and is kept beside the unpacked files so that the hash of the
 * bundle can be computed from them.
 */
#include "engine/bundles/bundle_files.hpp"

#include <algorithm>
#include <fstream>
#include <stdexcept>

#include "engine/bundles/bundle_plan.hpp"
#include "engine/content/content.hpp"
#include "engine/content/digest.hpp"
#include "kernel/json.hpp"

namespace ladle {

FIELDS(BundleManifest::Bundle, name, group, file, size, hash, addresses)
FIELDS(BundleManifest, bundles)

namespace {

constexpr const char* indexFile = ".index";  // an unpacked bundle's first line
// 1 GiB, the most that prepare() accepts for one bundle.
constexpr std::int64_t largest = 1 << 30;

/// Of files, one after the other.
class Hash {
 public:
  // Carries the hash on from file to file, so several files added in turn count as one stream. The
  // last read usually comes up short and fails, yet its bytes are counted: gcount() decides, not
  // the state of the stream.
  Hash& add(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    char buffer[1 << 16];
    while (stream.read(buffer, sizeof buffer), stream.gcount() > 0)
      hash_ = digestOf({buffer, std::size_t(stream.gcount())}, hash_);
    return *this;
  }
  std::string text() const {
    // Sixteen hex digits and the closing zero.
    char text[17];
    std::snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(hash_));
    return text;
  }

 private:
  std::uint64_t hash_ = digestOfNothing;
};

// A single path component, without slashes of either kind, so that it can be put behind a folder
// and stays directly in it.
bool isPlainName(const std::string& name) {
  return isInnerPath(name) && name != "." && name.find_first_of("/\\") == name.npos;
}

// Copies exactly this many bytes or throws. Of 100000 bytes, the first round takes 65536 and the
// second 34464; a count of 0 copies nothing.
void copyBytes(std::istream& from, std::ostream& to, std::int64_t count) {
  char buffer[1 << 16];
  while (count > 0) {
    from.read(buffer, std::min<std::int64_t>(count, sizeof buffer));
    if (from.gcount() == 0) throw std::runtime_error("it ends too early");
    to.write(buffer, from.gcount());
    count -= from.gcount();
  }
}

/// A bundle begins with a line that names its files and their sizes; then come the files, one after the other.
void packBundle(const Content& content, const std::vector<std::string>& files, const std::filesystem::path& bundle) {
  JsonNode index = JsonNode::object();
  for (const std::string& file : files) index.set(file, std::int64_t(std::filesystem::file_size(content.file(file))));
  std::ofstream stream(bundle, std::ios::binary);
  stream << toJson(index) << '\n';
  // Goes by the index and not by the list of files, so that the contents follow in the very order
  // that the first line gives.
  for (const JsonNode& file : index.items()) {
    std::ifstream source(content.file(file.name()), std::ios::binary);
    copyBytes(source, stream, *file.integer());
  }
  // A failed write leaves the stream failed, so this one check covers all writes above.
  if (!stream.flush()) throw std::runtime_error("cannot write " + bundle.string());
}

}  // namespace

std::vector<std::string> BundleManifest::prepare() const {
  std::vector<std::string> problems;
  for (const Bundle& bundle : bundles) {
    for (const std::string& name : {bundle.name, bundle.file, bundle.hash})
      if (!isPlainName(name)) problems.push_back('"' + name + "\" is no plain name");
    if (bundle.size < 0 || bundle.size > largest) problems.push_back(bundle.name + " has no sound size");
  }
  return problems;
}

BundleManifest listBundles(const std::vector<BundledFile>& files) {
  BundleManifest manifest;
  for (const BundledFile& file : files) {
    auto bundle = std::ranges::find(manifest.bundles, file.bundle, &BundleManifest::Bundle::name);
    // Bundles stand in the order in which their first files come. Size and hash stay blank until
    // packBundles() has written the file.
    if (bundle == manifest.bundles.end())
      bundle = manifest.bundles.insert(bundle, {file.bundle, file.group, file.bundle + ".bundle", 0, {}, {}});
    if (bundle->group != file.group) throw std::runtime_error("two groups have a bundle \"" + file.bundle + '"');
    // Files without an address are packed as well, but cannot be asked for through the manifest.
    if (!file.address.empty()) bundle->addresses.emplace_back(file.address, file.file);
  }
  return manifest;
}

void packBundles(const Content& content, const std::vector<BundledFile>& files, const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  BundleManifest manifest = listBundles(files);
  for (BundleManifest::Bundle& bundle : manifest.bundles) {
    std::vector<std::string> inside;
    for (const BundledFile& file : files)
      if (file.bundle == bundle.name) inside.push_back(file.file);
    auto path = folder / bundle.file;
    packBundle(content, inside, path);
    // Both are taken from the finished file, with its index line, so they describe just what is
    // fetched.
    bundle.size = std::int64_t(std::filesystem::file_size(path));
    bundle.hash = hashFile(path);
  }
  // Checked only now, since before packing the hashes are empty. The first problem stops it before
  // a manifest is written.
  for (const std::string& problem : manifest.prepare()) throw std::runtime_error(problem);
  std::ofstream(folder / "manifest.json") << toJson(manifest, JsonStyle::Pretty) << '\n';
}

static void unpackInto(const std::filesystem::path& folder, std::istream& bundle, const JsonNode& index) {
  for (const JsonNode& file : index.items()) {
    // The names come from the bundle itself; one that leads outside must be refused before any
    // folder or file is made for it.
    if (!isInnerPath(file.name())) throw std::runtime_error('"' + file.name() + "\" lies outside of its bundle");
    auto path = folder / file.name();
    std::filesystem::create_directories(path.parent_path());
    std::ofstream out(path, std::ios::binary);
    copyBytes(bundle, out, file.integer().value_or(0));
    if (!out.flush()) throw std::runtime_error("cannot write " + path.string());
  }
}

void unpackBundle(const std::filesystem::path& bundle, const std::filesystem::path& folder, OnDisk when) {
  std::ifstream stream(bundle, std::ios::binary);
  std::string line;
  std::getline(stream, line);
  JsonNode index = JsonNode::parse(line, bundle.string());

  auto unfinished = folder;
  // Appends to the name and adds no separator: "a/b" becomes "a/b.new", a neighbour that can be
  // renamed into place.
  unfinished += unfinishedBundle;
  // Clears what a run that was cut off may have left, so that no old file gets mixed in.
  std::filesystem::remove_all(unfinished);
  try {
    std::filesystem::create_directories(unfinished);
    unpackInto(unfinished, stream, index);
    // The line is kept as it was read, with the line break that getline() took away, because
    // hashUnpacked() needs the same bytes as in the bundle.
    if (!(std::ofstream(unfinished / indexFile, std::ios::binary) << line << '\n').flush())
      throw std::runtime_error("cannot write into " + unfinished.string());
    // The contents must be on disk before the rename, or a power cut could leave the final name
    // with unfinished files behind it.
    if (when == OnDisk::Now) forceToDisk(unfinished);
    // A rename does not replace a folder that has files in it, so the old one has to go first.
    std::filesystem::remove_all(folder);
    std::filesystem::rename(unfinished, folder);
    // The rename is an entry in the parent folder, which has to reach the disk too.
    if (when == OnDisk::Now) forceToDisk(folder.parent_path());
  } catch (const std::exception&) {
    // Trouble while clearing up must not take the place of the exception that is passed on.
    std::error_code ignored;
    std::filesystem::remove_all(unfinished, ignored);
    throw;
  }
}

// A bundle is its index line followed by its files, so hashing the kept line and then the files in
// index order gives the hash of the bundle. An empty answer equals no hash, as those have sixteen
// digits.
std::string hashUnpacked(const std::filesystem::path& folder) {
  std::string line;
  std::getline(std::ifstream(folder / indexFile, std::ios::binary), line);
  Hash hash;
  hash.add(folder / indexFile);
  try {
    const JsonNode index = JsonNode::parse(line);
    for (const JsonNode& file : index.items()) {
      std::error_code missing;
      auto path = folder / file.name();
      // Comparing sizes first finds missing or cut files without reading them. For a missing file
      // the size becomes -1, which packBundle() never writes.
      if (!isInnerPath(file.name()) || std::int64_t(std::filesystem::file_size(path, missing)) != file.integer())
        return "";
      hash.add(path);
    }
  } catch (const JsonError&) {
    return "";
  }
  return hash.text();
}

std::string hashFile(const std::filesystem::path& file) {
  return Hash().add(file).text();
}

}  // namespace ladle
