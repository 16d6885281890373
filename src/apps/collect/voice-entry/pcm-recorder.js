/* global AudioWorkletProcessor, registerProcessor */

/** Runs beside the page, on the thread of the sound: hands on every block that the microphone gives. */
class CwPcmRecorder extends AudioWorkletProcessor {
  process([input]) {
    if (input?.[0]) this.port.postMessage(input[0].slice())
    return true
  }
}

registerProcessor('cw-pcm-recorder', CwPcmRecorder)
