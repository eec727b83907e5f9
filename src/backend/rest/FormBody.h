// Fields and files as the body of a request, in the way in which web pages send a form.
#pragma once
#include "backend/rest/Signing.h"

#include <filesystem>

namespace game::rest {

struct FileParameter {
    std::string name; // of the field
    std::string content;
    std::string fileName = "no_file_name_provided";
    std::string contentType = "application/octet-stream";
};
// The file's bytes under its own name. Throws when it can't be read.
FileParameter ParameterToFile(std::string name, const std::filesystem::path& file);

struct FormBody {
    std::string contentType;
    std::string bytes;
};
FormBody MakeFormBody(const Parameters& fields, const std::vector<FileParameter>& files);

} // namespace game::rest
