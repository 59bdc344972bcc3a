# The content compiler, and the target `data` that runs it.
pkg_check_modules(PICTURES REQUIRED IMPORTED_TARGET librsvg-2.0 cairo liblz4 libavformat libavcodec libavutil libswscale)
find_package(OpenSSL REQUIRED)
find_package(nlohmann_json REQUIRED)

# What the code of one step makes is made anew when that code changes.
set(versions ${CMAKE_BINARY_DIR}/ContentVersions.cpp)
file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/content/*.cpp ${CMAKE_SOURCE_DIR}/tools/content/*.h)
# The tables also depend on their records, and on the rules that the features have for them.
file(GLOB_RECURSE tables CONFIGURE_DEPENDS src/config/tables/*.cpp src/config/catalog/* src/config/schema/*
     src/config/rules/* src/ContentRules.cpp)
add_custom_command(OUTPUT ${versions} DEPENDS ${sources} ${tables} cmake/ContentVersions.cmake VERBATIM
    COMMAND ${CMAKE_COMMAND} -DFOLDER=${CMAKE_SOURCE_DIR}/tools/content -DOUT=${versions} "-DALSO_tables=${tables}"
            -P ${CMAKE_SOURCE_DIR}/cmake/ContentVersions.cmake)

room(compiler HOT DIR tools/content NEEDS content_rules content_sound USES PkgConfig::PICTURES OpenSSL::Crypto nlohmann_json::nlohmann_json)
target_sources(compiler PRIVATE ${versions})

program(content ROOMS compiler SOURCES tools/content.cpp)
add_custom_target(data ALL COMMAND content WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} USES_TERMINAL COMMENT "Compiling content")
