// Texts as their readers see them, in every script.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

std::string ToSmallLetters(std::string_view text);
// Without the white space around it, be it that of a Chinese keyboard.
std::string TrimSpaces(std::string_view text);

// Where each character ends, in bytes: a letter with its accents is one, and so is a face with its skin colour.
std::vector<size_t> FindCharacterEnds(std::string_view text);
// The letter of a character without its accents; 0 for what no reader ever sees.
char32_t GetLetter(std::string_view character);

} // namespace engine
