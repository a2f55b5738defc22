#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "engine/physics/bounds.hpp"
#include "kernel/event.hpp"

namespace ladle {

/// The floor that people walk on, as a grid of nodes round a centre. A node is ground when nothing stands nearer to it
/// than the next node, so people keep their elbows off the furniture. One grid for each world; on the main thread only.
class PathGrid {
 public:
  /// Whether something stands in this part of the world that people must walk round.
  using Occupied = std::function<bool(const Bounds&)>;

  explicit PathGrid(Occupied occupied, int width = 52, int depth = 69, float nodeSize = 1);

  const glm::vec3& centre() const { return centre_; }
  /// What the nodes know moves along until the next scan.
  void setCentre(const glm::vec3& centre) { centre_ = centre; }

  /// Looks again at everything, or at what may have changed inside the bounds.
  void scan();
  void scan(const Bounds& changed);
  /// Scans so far. Before the first there is no ground.
  int version() const { return version_; }
  Event<> scanned;

  /// The grid as a map for people, far rows first: `.` is ground, `#` is not.
  std::string text() const;

  bool isGround(const glm::vec3& point) const;
  /// The point itself when it is ground, the nearest ground otherwise; itself too when there is none at all.
  glm::vec3 nearestGround(const glm::vec3& point) const;

  /// People reach places this far off the ground, like a chair at its table.
  static constexpr float reach = 1;
  /// Fills in the points of a short and natural way, without its start. It ends exactly on `to` when that is in reach
  /// of ground that can be walked to, and as near as possible otherwise. False when there is no ground.
  bool findPath(const glm::vec3& from, const glm::vec3& to, std::vector<glm::vec3>& path) const;

 private:
  struct Spot {  // a point of the ground
    int node = -1;
    glm::vec2 point{0};
    float away = 0;  // from where it was asked, in nodes
  };
  struct Link {
    int corner;
    float length;
  };
  /// Where a short way may bend: a node beside which something juts out.
  struct Corner {
    glm::vec2 point;
    std::vector<Link> links;  // to the corners that it sees, once somebody came here
    bool isLinked = false;
    bool isDone = false;
    float cost = 0;
    int from = 0;
  };
  struct Open {
    float total;
    int corner;
    bool operator<(const Open& other) const {
      return total != other.total ? total > other.total : corner > other.corner;
    }
  };

  // Positions on the grid are counted in nodes; node (x, z) fills the square from there to (x + 1, z + 1).
  glm::vec2 onGrid(const glm::vec3& point) const;
  glm::vec3 inWorld(const glm::vec2& point) const;
  glm::vec2 middle(int node) const { return {node % width_ + 0.5f, node / width_ + 0.5f}; }
  bool isFree(int x, int z) const { return x >= 0 && z >= 0 && x < width_ && z < depth_ && free_[z * width_ + x]; }
  Spot nearest(const glm::vec2& point, int area) const;
  bool sees(glm::vec2 from, glm::vec2 to) const;

  void scan(int x0, int z0, int x1, int z1);
  void look(int x0, int z0, int x1, int z1);
  void learn();
  void findAreas();
  void findCorners();

  void search(const glm::vec2& start, const glm::vec2& goal) const;
  void link(int corner) const;
  void reachOut(int from, int to, float length) const;
  void bend() const;

  Occupied occupied_;
  int width_, depth_;
  float nodeSize_;
  glm::vec3 centre_{0};
  int version_ = 0;
  std::vector<std::uint16_t> free_;  // how many nodes in a row are ground, this one and those to its right
  std::vector<std::uint16_t> area_;  // 0: no ground; nodes with the same number can reach each other

  // Kept between searches, so that they need no new memory. The last two corners are a search's start and goal.
  mutable std::vector<Corner> corners_;
  mutable std::vector<Open> open_;
  mutable std::vector<glm::vec2> way_, sharp_;
};

}  // namespace ladle
