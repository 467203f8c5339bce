# records(<variable> <folder of src/>)
#
# Makes C++ records from every .proto file of the folder, in the build folder, and sets the variable to their sources.
# They are included like handwritten headers: "protocol/Session.h" comes from src/protocol/Session.proto.

add_executable(records ${CMAKE_SOURCE_DIR}/tools/records/Records.cpp)
outside_library(protobuf)
outside_library(fmt)
target_link_libraries(records PRIVATE lib_protobuf lib_fmt)

find_program(PROTOC protoc REQUIRED)

function(records variable folder)
    file(GLOB schemas CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.proto)
    set(out ${CMAKE_BINARY_DIR}/records)
    set(sources)
    set(headers)
    foreach(schema ${schemas})
        cmake_path(GET schema STEM name)
        list(APPEND sources ${out}/${folder}/${name}.cpp)
        list(APPEND headers ${out}/${folder}/${name}.h)
    endforeach()
    add_custom_command(
        OUTPUT ${sources} ${headers}
        COMMAND ${PROTOC} --proto_path=${CMAKE_SOURCE_DIR}/src --descriptor_set_out=${CMAKE_BINARY_DIR}/${folder}.schema ${schemas}
        COMMAND ${CMAKE_COMMAND} -E env ASAN_OPTIONS=detect_leaks=0 $<TARGET_FILE:records> ${CMAKE_BINARY_DIR}/${folder}.schema ${out}
        DEPENDS ${schemas} records
        COMMENT "Records of ${folder}"
        VERBATIM)
    set(${variable} ${sources} PARENT_SCOPE)
endfunction()
