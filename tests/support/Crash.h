#pragma once

#include <functional>

namespace Ostra {

// Does the work in a process of its own, which is killed at its n-th change to the disk, counted from 1: a file is
// made, written, renamed or removed. A write still gets half through. False when the work ended before it came that
// far.
//
// Whole programs crash the same way:  OSTRA_CRASH_AT=5 LD_PRELOAD=build/debug/libcrash.so build/debug/ostra
bool crashesAt(int change, const std::function<void()>& work);

}  // namespace Ostra
