zy_fuzz(xml_reader io)
zy_fuzz(zlib_stream io)
zy_fuzz(hexadecimal_stream io)
zy_fuzz(resource_pack io)
