/*
 * Builds the body of a form request together with the content type that tells how to read it.
 * Without files the fields become one URL-encoded line; with files everything becomes multipart
 * parts around a boundary. The two halves of a FormBody belong together, as the content type
 * carries the boundary.
 */
#include "backend/rest/FormBody.h"

#include "engine/data/Files.h"
#include "engine/net/Url.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

namespace game::rest {

namespace {

// A name can't end its line, nor the quotes around it.
std::string Quote(std::string_view name) {
    // A quote becomes %22, a carriage return %0D and a line feed %0A.
    std::string quoted = "\"";
    for (const char letter : name)
        if (letter == '"' || letter == '\r' || letter == '\n')
            quoted += fmt::format("%{:02X}", int(letter));
        else
            quoted += letter;
    return quoted + "\"";
}

// Stands between the parts and in none of them.
std::string FindBoundary(const Parameters& fields, const std::vector<FileParameter>& files) {
    std::string boundary = "brixo-form";
    // Captures the boundary by reference, so each round of the loop searches for the grown text. A
    // value that holds the first boundary followed by "-x" takes two rounds and ends with "-x-x".
    const auto contains = [&](const std::string& text) { return text.find(boundary) != text.npos; };
    while (std::ranges::any_of(fields, contains, &Parameters::value_type::second) ||
           std::ranges::any_of(files, contains, &FileParameter::content))
        boundary += "-x";
    return boundary;
}

} // namespace

FileParameter ParameterToFile(std::string name, const std::filesystem::path& file) {
    std::optional<std::string> bytes = engine::ReadFile(file);
    if (!bytes)
        throw std::runtime_error("can't read " + file.string());
    // Only the last part of the path is sent as the file's name, without its folders.
    return {.name = std::move(name), .content = std::move(*bytes), .fileName = file.filename().string()};
}

FormBody MakeFormBody(const Parameters& fields, const std::vector<FileParameter>& files) {
    std::string bytes;
    if (files.empty()) {
        // The first pair gets no "&": a=1 and b=2 give "a=1&b=2". Even an empty pair adds its "=",
        // so bytes is empty only before the first.
        for (const auto& [name, value] : fields)
            bytes += fmt::format("{}{}={}", bytes.empty() ? "" : "&", engine::EncodeUrlPart(name), engine::EncodeUrlPart(value));
        return {"application/x-www-form-urlencoded", bytes};
    }
    const std::string boundary = FindBoundary(fields, files);
    const std::string begin = "--" + boundary + "\r\nContent-Disposition: form-data; name=";
    // Values go in unescaped here; the boundary alone marks where they end.
    for (const auto& [name, value] : fields)
        bytes += begin + Quote(name) + "\r\n\r\n" + value + "\r\n";
    for (const FileParameter& file : files)
        bytes += begin + Quote(file.name) + "; filename=" + Quote(file.fileName) + "\r\nContent-Type: " + file.contentType +
                 "\r\n\r\n" + file.content + "\r\n";
    // The two dashes after the last boundary close the form.
    return {"multipart/form-data; boundary=" + boundary, bytes + "--" + boundary + "--\r\n"};
}

} // namespace game::rest
