#include "support/sampleFile.h"

#include "support/files.h"

std::string sampleFile(const std::string& name) {
    return readFile(SAMPLE_FOLDER "/" + name);
}
