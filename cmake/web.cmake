# The browser's game: emcmake cmake -DWEB_LIBRARIES=FOLDER. See setup/web.
set(WEB_LIBRARIES "" CACHE PATH "Made by setup/web_libraries")
# Not SYSTEM: the compiler's own folders would come first, and they have an older SDL.h.
include_directories(${WEB_LIBRARIES}/include/SDL2)
include_directories(SYSTEM ${WEB_LIBRARIES}/include ${WEB_LIBRARIES}/include/freetype2 ${WEB_LIBRARIES}/include/harfbuzz)
link_directories(${WEB_LIBRARIES}/lib)
target_link_libraries(libraries INTERFACE SDL2_image SDL2 webp harfbuzz freetype z vorbis theoradec ogg mpg123 kissfft-float crypto
    websocket.js idbfs.js)
# SDL2 needs these functions but doesn't declare them.
file(WRITE ${CMAKE_BINARY_DIR}/sdl2.json "[\"$autoResumeAudioContext\",\"$dynCall\"]")

# The command that em++ would run. em++ itself would take half a second more for each file.
execute_process(COMMAND em++ --cflags -fwasm-exceptions OUTPUT_VARIABLE flags OUTPUT_STRIP_TRAILING_WHITESPACE COMMAND_ERROR_IS_FATAL ANY)
set(CMAKE_CXX_COMPILE_OBJECT "clang++ ${flags} <DEFINES> <INCLUDES> <FLAGS> -o <OBJECT> -c <SOURCE>")
add_link_options(-fwasm-exceptions -sFETCH=1 -sALLOW_MEMORY_GROWTH=1 -sDEFAULT_LIBRARY_FUNCS_TO_INCLUDE=@${CMAKE_BINARY_DIR}/sdl2.json)

# Puts NAME.js, NAME.wasm and the page that loads them into the folder `page`. setup/web_assets adds the game's files.
function(make_page name)
    target_link_options(${name} PRIVATE -O2 -sMIN_WEBGL_VERSION=2 -sMAX_WEBGL_VERSION=2 -sINITIAL_MEMORY=134217728 -sFORCE_FILESYSTEM=1
        -sEXPORTED_RUNTIME_METHODS=ccall)
    set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/page)
    configure_file(${CMAKE_SOURCE_DIR}/src/app/web/index.html ${CMAKE_BINARY_DIR}/page/index.html COPYONLY)
    configure_file(${CMAKE_SOURCE_DIR}/assets/favicon.svg ${CMAKE_BINARY_DIR}/page/favicon.svg COPYONLY)
endfunction()
