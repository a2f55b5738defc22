#pragma once

namespace ladle::inline data {

/// Tells whether anything is being saved right now, so that a game that ends can wait for it.
class SavesUnderWay {
 public:
  bool isAny() const { return count_ > 0; }

  /// Counts for as long as it lives.
  class Mark {
   public:
    explicit Mark(SavesUnderWay& saves) : saves_(saves) { ++saves_.count_; }
    ~Mark() { --saves_.count_; }
    Mark(const Mark&) = delete;
    Mark& operator=(const Mark&) = delete;

   private:
    SavesUnderWay& saves_;
  };

 private:
  int count_ = 0;
};

}  // namespace ladle::inline data
