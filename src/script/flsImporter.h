#pragma once

namespace engine {

/// Makes the interpreter import from script archives: its module "zipimport" reads them instead of zip files. Once,
/// after the interpreter has started.
void installFlsImporter();

}  // namespace engine
