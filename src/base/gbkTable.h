#pragma once

#include <string_view>

namespace engine {

/// The characters of GBK, a row for each lead byte from 0x81 to 0xFE; a row's places are the second bytes from 0x40
/// to 0xFE without 0x7F. A space, or the end of a row, stands for a code without a character.
extern const std::u16string_view gbkRows[126];

/// Pairs of a traditional character and its simplified form.
extern const std::u16string_view simplifiedForms;

}  // namespace engine
