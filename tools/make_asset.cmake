# Makes one file with PROGRAM, or takes it from the cache: cmake -DPROGRAM=… -DASSET=images/logo.png -DCACHE=… -DFILE=… -P …
# The cache holds a folder for each asset and in it a file for each program that made it, named by that program's hash.
set(cache ${CACHE}/${ASSET})
file(SHA256 ${PROGRAM} hash)
set(kept ${cache}/${hash})

if(NOT EXISTS ${kept})
    get_filename_component(kind ${ASSET} LAST_EXT)
    string(RANDOM LENGTH 12 part)   # two builds may make the same file at once
    set(part ${cache}/${part}${kind})
    file(MAKE_DIRECTORY ${cache})
    execute_process(COMMAND ${PROGRAM} ${ASSET} ${part} RESULT_VARIABLE failed)
    if(failed OR NOT EXISTS ${part})
        file(REMOVE ${part})
        message(FATAL_ERROR "${PROGRAM} could not make ${ASSET}: ${failed}")
    endif()
    file(RENAME ${part} ${kept})

    string(TIMESTAMP now "%s" UTC)   # deletes files that no build has asked for in a month
    file(GLOB others ${cache}/*)
    foreach(other ${others})
        file(TIMESTAMP ${other} used "%s" UTC)
        if(NOT used)   # another build's unfinished file, renamed since
            continue()
        endif()
        math(EXPR age "${now} - ${used}")
        if(age GREATER 2592000)
            file(REMOVE ${other})
        endif()
    endforeach()
endif()

file(TOUCH ${kept})
get_filename_component(folder ${FILE} DIRECTORY)
file(MAKE_DIRECTORY ${folder})
file(REMOVE ${FILE})
file(CREATE_LINK ${kept} ${FILE} RESULT failed COPY_ON_ERROR)
if(failed)
    message(FATAL_ERROR "cannot write ${FILE}: ${failed}")
endif()
