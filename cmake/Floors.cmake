# Names every include that runs upwards:
#     cmake -P cmake/Floors.cmake
#
# The rooms stand here from the ground up. Each uses itself and those before it; a lower one that needs a higher one
# declares an interface, which the higher one implements. Among the features, those that many others open come first.
set(ROOMS
    engine
    src/shared/core src/shared/texts src/shared/level src/shared/graphics src/shared/game src/shared/replay
    src/shared/records

    src/client/local src/client/audio src/client/animation src/client/backend src/client/ui src/client/render
    src/client/session

    src/features/account src/features/shop src/features/collection src/features/passes src/features/profile
    src/features/replays src/features/match src/features/editor src/features/editor/objects src/features/editor/panels
    src/features/editor/tiles src/features/levels src/features/leaderboards src/features/friends src/features/clubs
    src/features/lobbies src/features/moderation src/features/events src/features/match/broadcast src/features/menu
    src/features/debug)
# The program of the servers shares the ground floor with the game, and neither knows the other.
set(SERVER_ROOMS src/server)

set(ROOT ${CMAKE_CURRENT_LIST_DIR}/..)

# ROOM may not include what starts with one of the others.
function(check_room ROOM)
    list(JOIN ARGN "|" FORBIDDEN)
    file(GLOB_RECURSE FILES RELATIVE ${ROOT} ${ROOT}/${ROOM}/*.h ${ROOT}/${ROOM}/*.cpp)
    foreach(INNER ${ROOMS})
        if(INNER MATCHES "^${ROOM}/")
            list(FILTER FILES EXCLUDE REGEX "^${INNER}/")
        endif()
    endforeach()
    foreach(FILE ${FILES})
        file(STRINGS ${ROOT}/${FILE} INCLUDES REGEX "^#include \"(${FORBIDDEN})/")
        foreach(INCLUDE ${INCLUDES})
            message("${FILE} runs upwards: ${INCLUDE}")
            set(FAILED TRUE PARENT_SCOPE)
        endforeach()
    endforeach()
endfunction()

set(HIGHER ${ROOMS})
foreach(ROOM ${ROOMS})
    list(REMOVE_ITEM HIGHER ${ROOM})
    check_room(${ROOM} ${HIGHER} ${SERVER_ROOMS})
endforeach()
foreach(ROOM ${SERVER_ROOMS})
    check_room(${ROOM} src/client src/features)
endforeach()

file(GLOB FOUND_ROOMS RELATIVE ${ROOT} ${ROOT}/src/shared/* ${ROOT}/src/client/* ${ROOT}/src/features/*)
list(REMOVE_ITEM FOUND_ROOMS ${ROOMS})
foreach(ROOM ${FOUND_ROOMS})
    message("${ROOM} has no place in cmake/Floors.cmake")
    set(FAILED TRUE)
endforeach()
if(FAILED)
    message(FATAL_ERROR "A lower room that needs a higher one declares an interface; the higher one implements it.")
endif()
