#pragma once
/// LADLE_EACH(m, a, b, c) becomes m(a) m(b) m(c), for up to 160 things. Eight are done in one go, since every further
/// scan costs compile time.
#define LADLE_EACH(m, ...) __VA_OPT__(LADLE_SCAN(LADLE_EACH_1(m, __VA_ARGS__)))
#define LADLE_EACH_1(m, a, ...) m(a) __VA_OPT__(LADLE_EACH_2(m, __VA_ARGS__))
#define LADLE_EACH_2(m, a, ...) m(a) __VA_OPT__(LADLE_EACH_3(m, __VA_ARGS__))
#define LADLE_EACH_3(m, a, ...) m(a) __VA_OPT__(LADLE_EACH_4(m, __VA_ARGS__))
#define LADLE_EACH_4(m, a, ...) m(a) __VA_OPT__(LADLE_EACH_5(m, __VA_ARGS__))
#define LADLE_EACH_5(m, a, ...) m(a) __VA_OPT__(LADLE_EACH_6(m, __VA_ARGS__))
#define LADLE_EACH_6(m, a, ...) m(a) __VA_OPT__(LADLE_EACH_7(m, __VA_ARGS__))
#define LADLE_EACH_7(m, a, ...) m(a) __VA_OPT__(LADLE_EACH_8(m, __VA_ARGS__))
#define LADLE_EACH_8(m, a, ...) m(a) __VA_OPT__(LADLE_EACH_AGAIN LADLE_NOTHING(m, __VA_ARGS__))
#define LADLE_EACH_AGAIN() LADLE_EACH_1
#define LADLE_NOTHING ()
#define LADLE_SCAN(...) LADLE_SCAN_2(LADLE_SCAN_2(LADLE_SCAN_2(LADLE_SCAN_2(__VA_ARGS__))))
#define LADLE_SCAN_2(...) LADLE_SCAN_1(LADLE_SCAN_1(LADLE_SCAN_1(LADLE_SCAN_1(__VA_ARGS__))))
#define LADLE_SCAN_1(...) __VA_ARGS__
