/*
 * Traps if text that from_base64 accepts does not come back unchanged from to_base64; from_hex
 * only has to survive the same text.
 */
#include "engine/data/text_forms.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string_view text = as_text({data, size});
    const std::optional<Bytes> bytes = from_base64(text);
    if (bytes && to_base64(*bytes) != text) __builtin_trap();
    from_hex(text);
    return 0;
}
