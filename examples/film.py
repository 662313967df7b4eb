"""Writes pictures of paint.py as a WebM movie. The encoders are GStreamer's, which the engine needs anyway.

    film('art/flight.webm', [draw(i) for i in range(48)], rate=24)
"""
import ctypes
import tempfile


def film(path, pictures, rate, bitrate=100000, sound=None):
    """The pictures are opaque, and their width is a multiple of 4. `sound` is a wave form, such as 'silence'."""
    gst = ctypes.CDLL('libgstreamer-1.0.so.0')
    gst.gst_parse_launch.restype = gst.gst_element_get_bus.restype = ctypes.c_void_p
    gst.gst_bus_timed_pop_filtered.restype = ctypes.c_void_p
    gst.gst_init(None, None)

    with tempfile.NamedTemporaryFile() as raw:
        for picture in pictures:
            raw.write(bytes(round(255 * level) for row in picture.rows for pixel in row for level in pixel[:3]))
        raw.flush()
        steps = (f'filesrc location={raw.name} ! rawvideoparse format=rgb width={pictures[0].width} '
                 f'height={pictures[0].height} framerate={rate}/1 ! videoconvert ! video/x-raw,colorimetry=bt601 '
                 f'! vp8enc target-bitrate={bitrate} ! webmmux name=mux ! filesink location="{path}"')
        if sound:
            steps += (f' audiotestsrc wave={sound} num-buffers={len(pictures)} samplesperbuffer={8000 // rate} '
                      '! audio/x-raw,rate=8000 ! audioconvert ! vorbisenc ! mux.')
        pipeline = ctypes.c_void_p(gst.gst_parse_launch(steps.encode(), None))
        null, playing, end_of_stream, minute = 1, 4, 1, ctypes.c_uint64(60 * 10**9)
        gst.gst_element_set_state(pipeline, playing)
        done = gst.gst_bus_timed_pop_filtered(ctypes.c_void_p(gst.gst_element_get_bus(pipeline)), minute, end_of_stream)
        gst.gst_element_set_state(pipeline, null)
    if not done:
        raise RuntimeError(f'{path} could not be encoded')
