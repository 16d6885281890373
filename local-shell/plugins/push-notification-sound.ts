/*
 * Plays a sound id's tune with one oscillator for each note, on a fresh AudioContext; an unknown
 * id gets the default tune. Closing the context silences notes still to come, so play calls stop
 * first.
 */
import { phonePlugin } from '../phone-plugin'

/** Each sound is a short tune of its own, in semitones above A. */
const TUNES: Record<string, number[]> = {
  default: [3, 10],
  jimu: [0, 0, 7],
  keai: [12, 16, 19],
  qingcui: [24, 19],
  linggan: [7, 12, 14, 19],
  lailuo: [12, 7, 12],
}

export default phonePlugin({
  name: 'PushNotificationSound',
  only: 'ios',
  create() {
    let sound: AudioContext | null = null
    const stop = async () => {
      await sound?.close()
      sound = null
    }
    return {
      async play({ soundId }) {
        await stop()
        sound = new AudioContext()
        const { currentTime, destination } = sound
        for (const [index, tone] of (TUNES[String(soundId)] ?? TUNES.default!).entries()) {
          // Notes begin 0.13 s apart and last 0.5 s, so they ring into each other.
          const start = currentTime + index * 0.13
          // Twelve semitones double the pitch: 0 is 440 Hz and 12 is 880 Hz.
          const voice = new OscillatorNode(sound, { type: 'triangle', frequency: 440 * 2 ** (tone / 12) })
          const volume = new GainNode(sound, { gain: 0.2 })
          volume.gain.setValueAtTime(0.2, start)
          // An exponential ramp can't end at zero, hence 0.001.
          volume.gain.exponentialRampToValueAtTime(0.001, start + 0.5)
          voice.connect(volume).connect(destination)
          voice.start(start)
          voice.stop(start + 0.5)
        }
      },
      stop,
    }
  },
})
