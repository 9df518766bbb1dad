#pragma once

namespace Ostra {

// Waits until no archive is being opened in the background. Tests use it, so that a slow disk takes no game time.
void finishOpeningArchives();

}  // namespace Ostra
