// The one window of all tests that draw: textures and shaders outlast each of them. It needs no display.
#pragma once

void open_test_window();
