#pragma once

namespace ladle {

/// Tells whether anything of a kind is being done right now, so that others can wait for its end.
class UnderWay {
 public:
  bool isAny() const { return count_ > 0; }

  /// Counts for as long as it lives.
  class [[nodiscard]] Mark {
   public:
    explicit Mark(UnderWay& kind) : kind_(kind) { ++kind_.count_; }
    ~Mark() { --kind_.count_; }
    Mark(const Mark&) = delete;
    Mark& operator=(const Mark&) = delete;

   private:
    UnderWay& kind_;
  };

 private:
  int count_ = 0;
};

}  // namespace ladle
