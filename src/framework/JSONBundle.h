// Settings that fill themselves from one JSON file of a content bundle.
#pragma once
#include "framework/BundleFiles.h"
#include "framework/FileUtil.h"

#include <string>

namespace game {

class JSONBundle {
public:
    JSONBundle(std::string bundleName, std::string jsonName) :
        m_bundleName(std::move(bundleName)), m_JSONName(std::move(jsonName)) {}

    // Overwrites the members that the file names. False, and no change, when the bundle has no such file or only damaged ones.
    template <class T>
    bool LoadBundle(T& destination) const {
        for (const std::filesystem::path& file : GetBundleFileCopies(m_bundleName, m_JSONName))
            if (FileUtil::ReadJSONFile(file, destination))
                return true;
        return false;
    }

private:
    std::string m_bundleName;
    std::string m_JSONName;
};

} // namespace game
