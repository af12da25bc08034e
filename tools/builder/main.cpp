/*
 * Checks the arguments, runs one build and turns its report into messages and an exit code: 0 for
 * success, 1 for errors in the report, 2 for wrong usage.
 */
#include "tools/builder/AssetBuilder.h"

#include <iostream>

int main(int argc, char** argv) {
    const bool isQuick = argc == 5 && argv[4] == std::string("--no-dense-pictures");
    if (argc != 4 && !isQuick) {
        std::cerr << "usage: build_assets SOURCE_FOLDER OUTPUT_FOLDER PACKAGE_NAME [--no-dense-pictures]\n";
        return 2;
    }
    const tools::BuildReport report = tools::buildAssets(argv[1], argv[2], argv[3], !isQuick);
    for (const std::string& error : report.errors)
        std::cerr << error << "\n";
    // A run that changes nothing prints nothing here.
    if (report.written + report.removed > 0)
        std::cout << "assets: " << report.written << " written, " << report.removed << " removed\n";
    return report.errors.empty() ? 0 : 1;
}
