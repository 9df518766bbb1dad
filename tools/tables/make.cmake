# Generates the row classes of the configuration tables and their lookups from content/tables/schema.txt, for the library `base`.
set(schema ${CMAKE_SOURCE_DIR}/content/tables/schema.txt)
set(folder ${CMAKE_BINARY_DIR}/generated/tables)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${schema})

file(STRINGS ${schema} names REGEX "^table ")
list(TRANSFORM names REPLACE "^table +([^ ]+).*" "${folder}/\\1TableItem")
list(APPEND names ${folder}/ExcelTables)
set(headers ${names})
set(sources ${names})
list(TRANSFORM headers APPEND .h)
list(TRANSFORM sources APPEND .cpp)

add_executable(make_tables tools/tables/make.cpp tools/tables/Schema.cpp)
add_custom_command(OUTPUT ${headers} ${sources}
  COMMAND make_tables ${schema} ${folder}
  DEPENDS make_tables ${schema}
  COMMENT "Making the row classes of the configuration tables"
  VERBATIM)
target_sources(base PRIVATE ${headers} ${sources})
target_include_directories(base PUBLIC ${CMAKE_BINARY_DIR}/generated)

# For OSTRA_UNITY_BUILD: generated sources can always be compiled in one file.
set(number 0)
foreach(source ${sources})
  math(EXPR group "${number} / 12")
  math(EXPR number "${number} + 1")
  set_source_files_properties(${source} PROPERTIES UNITY_GROUP tables_${group})
endforeach()
