# The browser's game: emcmake cmake -DWEB_LIBRARIES=FOLDER -DWEB_ASSETS=FOLDERS. See setup/web.
set(WEB_LIBRARIES "" CACHE PATH "Made by setup/web_libraries")
set(WEB_ASSETS "" CACHE STRING "Folders that the game's files are taken from, besides assets/; separated by semicolons")
include_directories(${WEB_LIBRARIES}/include/SDL2)   # no system folder: those of the compiler, with an older SDL.h, come first
include_directories(SYSTEM ${WEB_LIBRARIES}/include ${WEB_LIBRARIES}/include/freetype2 ${WEB_LIBRARIES}/include/harfbuzz)
link_directories(${WEB_LIBRARIES}/lib)
target_link_libraries(libraries INTERFACE SDL2_image SDL2 webp harfbuzz freetype z vorbisfile vorbis theoradec ogg mpg123 kissfft-float crypto
    websocket.js idbfs.js)
add_compile_options(-fwasm-exceptions)

# What the reduced game never shows or plays. Its three themes are Synthwave, Emerald and Crimson.
set(LEFT_OUT */bridge/* */raid/* */images/zodiac/* */images/cards/*)
set(THEMED "/(logo|backdrop|field|preview)_|/music/")
set(THEMES "/(logo|backdrop)_(emerald|crimson|portrait)|/music/(synthwave_theme|connect_ambient)")

# Beside NAME.js and NAME.wasm: NAME.data, the game's files, and index.html, which shows how much of them has come.
function(make_page name)
    set(packed "SHELL:--preload-file ${CMAKE_SOURCE_DIR}/assets@/assets")
    foreach(folder ${WEB_ASSETS})
        list(APPEND packed "SHELL:--preload-file ${folder}@/assets")
        file(GLOB_RECURSE files ${folder}/*)
        list(FILTER files INCLUDE REGEX ${THEMED})
        list(FILTER files EXCLUDE REGEX ${THEMES})
        list(APPEND LEFT_OUT ${files})
    endforeach()
    foreach(pattern ${LEFT_OUT})
        list(APPEND packed "SHELL:--exclude-file ${pattern}")
    endforeach()
    file(WRITE ${CMAKE_BINARY_DIR}/sdl2.json "[\"$autoResumeAudioContext\",\"$dynCall\"]")   # SDL2 calls them without saying so
    target_link_options(${name} PRIVATE -O2 -fwasm-exceptions -sFETCH=1 -sMIN_WEBGL_VERSION=2 -sMAX_WEBGL_VERSION=2 -sALLOW_MEMORY_GROWTH=1
        -sINITIAL_MEMORY=134217728 -sFORCE_FILESYSTEM=1 -sEXPORTED_RUNTIME_METHODS=ccall
        -sDEFAULT_LIBRARY_FUNCS_TO_INCLUDE=@${CMAKE_BINARY_DIR}/sdl2.json ${packed})
    configure_file(${CMAKE_SOURCE_DIR}/src/app/web/index.html ${CMAKE_BINARY_DIR}/index.html COPYONLY)
    configure_file(${CMAKE_SOURCE_DIR}/assets/favicon.svg ${CMAKE_BINARY_DIR}/favicon.svg COPYONLY)
endfunction()
