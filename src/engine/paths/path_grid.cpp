#include "engine/paths/path_grid.hpp"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <utility>

#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace ladle {
namespace {

// A person who stands on a node: a thin post that steps over whatever is as low as a carpet.
constexpr float girth = 0.1f, climb = 0.1f, height = 2;

/// Lines keep this far (in nodes) from ground that is not theirs, so that rounding never leads through a corner.
constexpr float hair = 1e-3f;

}  // namespace

PathGrid::PathGrid(Occupied occupied, int width, int depth, float nodeSize)
    : occupied_(std::move(occupied)),
      width_(width),
      depth_(depth),
      nodeSize_(nodeSize),
      free_(std::size_t(width) * depth),
      area_(free_.size()),
      corners_(2) {}

glm::vec2 PathGrid::onGrid(const glm::vec3& point) const {
  return {(point.x - centre_.x) / nodeSize_ + width_ * 0.5f, (point.z - centre_.z) / nodeSize_ + depth_ * 0.5f};
}

glm::vec3 PathGrid::inWorld(const glm::vec2& point) const {
  return {centre_.x + (point.x - width_ * 0.5f) * nodeSize_, centre_.y,
          centre_.z + (point.y - depth_ * 0.5f) * nodeSize_};
}

// ---- What stands where

void PathGrid::scan() {
  scan(0, 0, width_, depth_);
}

void PathGrid::scan(const Bounds& changed) {
  float margin = 1 + girth / 2 / nodeSize_;
  auto low = glm::floor(onGrid(changed.low) - margin), high = glm::ceil(onGrid(changed.high) + margin);
  int x0 = std::max(int(low.x), 0), x1 = std::min(int(high.x), width_);
  int z0 = std::max(int(low.y), 0), z1 = std::min(int(high.y), depth_);
  if (x0 < x1 && z0 < z1) scan(x0, z0, x1, z1);
}

void PathGrid::scan(int x0, int z0, int x1, int z1) {
  look(x0, z0, x1, z1);
  learn();
  scanned();
}

/// Asks about large parts first: most of a floor is empty.
void PathGrid::look(int x0, int z0, int x1, int z1) {
  auto low = inWorld({x0 - 0.5f, z0 - 0.5f}), high = inWorld({x1 + 0.5f, z1 + 0.5f});
  bool isOccupied =
      occupied_({low + glm::vec3(-girth / 2, climb, -girth / 2), high + glm::vec3(girth / 2, height, girth / 2)});
  if (!isOccupied || (x1 - x0 == 1 && z1 - z0 == 1)) {
    for (int z = z0; z < z1; ++z) std::fill_n(&free_[z * width_ + x0], x1 - x0, isOccupied ? 0 : 1);
  } else if (x1 - x0 > z1 - z0) {
    int middle = (x0 + x1) / 2;
    look(x0, z0, middle, z1);
    look(middle, z0, x1, z1);
  } else {
    int middle = (z0 + z1) / 2;
    look(x0, z0, x1, middle);
    look(x0, middle, x1, z1);
  }
}

void PathGrid::learn() {
  for (int z = 0; z < depth_; ++z) {
    for (int x = width_ - 1, free = 0; x >= 0; --x) {
      auto& node = free_[z * width_ + x];
      free = node ? free + 1 : 0;
      node = std::uint16_t(free);
    }
  }
  findAreas();
  findCorners();
  ++version_;
}

void PathGrid::findAreas() {
  std::fill(area_.begin(), area_.end(), 0);
  std::uint16_t areas = 0;
  std::vector<int> edge;
  for (int node = 0; node < int(free_.size()); ++node) {
    if (!free_[node] || area_[node]) continue;
    area_[node] = ++areas;
    edge.push_back(node);
    while (!edge.empty()) {
      int x = edge.back() % width_, z = edge.back() / width_;
      edge.pop_back();
      for (auto [nextX, nextZ] : {std::pair(x - 1, z), {x + 1, z}, {x, z - 1}, {x, z + 1}}) {
        int next = nextZ * width_ + nextX;
        if (!isFree(nextX, nextZ) || area_[next]) continue;
        area_[next] = areas;
        edge.push_back(next);
      }
    }
  }
}

void PathGrid::findCorners() {
  std::size_t count = 0;
  for (int z = 0; z < depth_; ++z) {
    for (int x = 0; x < width_; ++x) {
      auto bends = [&](int toX, int toZ) {
        return isFree(x + toX, z) && isFree(x, z + toZ) && !isFree(x + toX, z + toZ);
      };
      if (!isFree(x, z) || !(bends(-1, -1) || bends(-1, 1) || bends(1, -1) || bends(1, 1))) continue;
      if (corners_.size() < count + 3) corners_.resize(count + 3);
      corners_[count].point = middle(z * width_ + x);
      corners_[count++].isLinked = false;
    }
  }
  corners_.resize(count + 2);
}

std::string PathGrid::text() const {
  std::ostringstream text;
  text.precision(9);
  text << width_ << " x " << depth_ << " nodes of " << nodeSize_ << " round " << centre_.x << ' ' << centre_.y << ' '
       << centre_.z << '\n';
  for (int z = depth_ - 1; z >= 0; --z) {
    for (int x = 0; x < width_; ++x) text << (isFree(x, z) ? '.' : '#');
    text << '\n';
  }
  return text.str();
}

// ---- Ground

bool PathGrid::isGround(const glm::vec3& point) const {
  auto at = glm::floor(onGrid(point));
  return isFree(int(at.x), int(at.y));
}

glm::vec3 PathGrid::nearestGround(const glm::vec3& point) const {
  auto spot = nearest(onGrid(point), 0);
  return spot.away > 0 ? inWorld(spot.point) : point;
}

/// Looks in wider and wider squares round the point. Area 0 means any.
PathGrid::Spot PathGrid::nearest(const glm::vec2& point, int area) const {
  Spot best;
  best.away = INFINITY;
  auto inside = glm::clamp(point, glm::vec2(0), glm::vec2(width_, depth_) - hair);
  int x = int(inside.x), z = int(inside.y);
  float outside = glm::distance(point, inside);
  auto consider = [&](int nodeX, int nodeZ) {
    if (!isFree(nodeX, nodeZ)) return;
    int node = nodeZ * width_ + nodeX;
    if (area && area_[node] != area) return;
    auto near = glm::clamp(point, glm::vec2(nodeX, nodeZ) + hair * 2, glm::vec2(nodeX + 1, nodeZ + 1) - hair * 2);
    float away = nodeX == x && nodeZ == z && outside == 0 ? 0 : glm::distance(point, near);
    if (away < best.away) best = {node, away == 0 ? point : near, away};
  };
  for (int ring = 0; ring < std::max(width_, depth_) && best.away > float(ring - 1); ++ring) {
    for (int i = -ring; i <= ring; ++i) {
      consider(x + i, z - ring);
      consider(x + i, z + ring);
      consider(x - ring, z + i);
      consider(x + ring, z + i);
    }
  }
  return best;
}

/// Whether the straight line between two points of the ground lies on it; asks once for each row that it crosses.
bool PathGrid::sees(glm::vec2 from, glm::vec2 to) const {
  if (from.y > to.y) std::swap(from, to);
  float slope = to.y > from.y ? (to.x - from.x) / (to.y - from.y) : 0;
  int last = int(to.y);
  float x = from.x;
  for (int row = int(from.y); row <= last; ++row) {
    float next = row == last ? to.x : from.x + slope * (row + 1 - from.y);
    int low = int(std::min(x, next) - hair), high = int(std::max(x, next) + hair);
    if (free_[row * width_ + low] <= high - low) return false;
    x = next;
  }
  return true;
}

// ---- Ways

bool PathGrid::findPath(const glm::vec3& from, const glm::vec3& to, std::vector<glm::vec3>& path) const {
  path.clear();
  auto here = onGrid(from), wished = onGrid(to);
  auto goal = nearest(wished, 0);
  if (goal.node < 0) return false;
  auto start = nearest(here, area_[goal.node]);
  if (start.away * nodeSize_ > reach) {
    start = nearest(here, 0);
    goal = nearest(wished, area_[start.node]);
  }
  way_.assign({start.point});
  if (!sees(start.point, goal.point)) search(middle(start.node), middle(goal.node));
  way_.push_back(goal.point);
  // The search went from the middle of a node to that of another; nobody walks there without need.
  if (way_.size() > 2 && sees(way_[0], way_[2])) way_.erase(way_.begin() + 1);
  if (way_.size() > 2 && sees(way_.end()[-3], way_.back())) way_.erase(way_.end() - 2);
  if (start.away > 0) way_.insert(way_.begin(), here);
  if (goal.away > 0 && goal.away * nodeSize_ <= reach) way_.push_back(wished);

  bend();
  for (auto& point : way_) path.push_back(inWorld(point));
  if (goal.away * nodeSize_ <= reach) path.back() = {to.x, centre_.y, to.z};
  return true;
}

/// The shortest way between two nodes of one area bends only at corners, and goes straight between those that see each
/// other. So the search leaps from corner to corner, most promising first, and adds them to the way.
void PathGrid::search(const glm::vec2& start, const glm::vec2& goal) const {
  int last = int(corners_.size()) - 1, first = last - 1;
  for (auto& corner : corners_) {
    corner.cost = INFINITY;
    corner.from = first;
    corner.isDone = false;
  }
  corners_[first].point = start;
  corners_[first].isLinked = false;
  corners_[first].cost = 0;
  corners_[last].point = goal;
  open_.assign({{0, first}});
  while (!open_.empty() && open_.front().corner != last) {
    int here = open_.front().corner;
    std::pop_heap(open_.begin(), open_.end());
    open_.pop_back();
    if (std::exchange(corners_[here].isDone, true)) continue;
    if (!corners_[here].isLinked) link(here);
    if (sees(corners_[here].point, goal)) reachOut(here, last, glm::distance(corners_[here].point, goal));
    for (auto& link : corners_[here].links) reachOut(here, link.corner, link.length);
  }
  auto behind = way_.size();
  for (int corner = last; corner != first; corner = corners_[corner].from) way_.push_back(corners_[corner].point);
  way_.push_back(start);
  std::reverse(way_.begin() + behind, way_.end());
}

void PathGrid::link(int corner) const {
  auto& from = corners_[corner];
  from.isLinked = true;
  from.links.clear();
  for (int i = 0; i < int(corners_.size()) - 2; ++i) {
    if (i != corner && sees(from.point, corners_[i].point)) {
      from.links.push_back({i, glm::distance(from.point, corners_[i].point)});
    }
  }
}

void PathGrid::reachOut(int from, int to, float length) const {
  auto& corner = corners_[to];
  float cost = corners_[from].cost + length;
  if (corner.isDone || cost >= corner.cost) return;
  corner.cost = cost;
  corner.from = from;
  open_.push_back({cost + glm::distance(corner.point, corners_.back().point), to});
  std::push_heap(open_.begin(), open_.end());
}

/// Lets people walk like people: they keep a little to the right at corners and halfway along a long straight line, so
/// that those who meet don't run through each other, and they turn in a curve. Leaves out the start.
void PathGrid::bend() const {
  constexpr float aside = 0.25f, curve = 0.75f;
  if (way_.size() == 2 && glm::distance(way_[0], way_[1]) > 4) {
    way_.insert(way_.begin() + 1, (way_[0] + way_[1]) * 0.5f);
  }
  sharp_ = way_;
  for (std::size_t i = 1; i + 1 < sharp_.size(); ++i) {
    auto along = way_[i + 1] - way_[i - 1];
    float length = glm::length(along);
    if (length > aside) sharp_[i] += glm::vec2(along.y, -along.x) * (aside / length);
  }
  way_.clear();
  for (std::size_t i = 1; i + 1 < sharp_.size(); ++i) {
    auto corner = sharp_[i], in = sharp_[i - 1] - corner, out = sharp_[i + 1] - corner;
    in *= std::min(curve / std::max(glm::length(in), hair), 0.5f);
    out *= std::min(curve / std::max(glm::length(out), hair), 0.5f);
    for (float t : {0.f, 0.25f, 0.5f, 0.75f, 1.f}) way_.push_back(corner + in * ((1 - t) * (1 - t)) + out * (t * t));
  }
  way_.push_back(sharp_.back());
}

}  // namespace ladle
