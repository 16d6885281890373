import { getWebSpeechRecognition } from '../../src/ui/speech/web-speech-session'

const GIVES_UP = ['network', 'not-allowed', 'service-not-allowed', 'language-not-supported']

/** Writes down what the user says, where the browser can. Returns what ends it. */
export function writeDown(tell: (text: string, isFinal: boolean) => void, gaveUp: () => void): () => void {
  const Recognition = getWebSpeechRecognition()
  if (!Recognition) return () => undefined
  const recognition = new Recognition()
  let isWanted = true
  Object.assign(recognition, { lang: 'zh-CN', continuous: true, interimResults: true })
  recognition.onresult = ({ results }) => {
    const last = results[results.length - 1]
    const text = last?.[0]?.transcript.trim()
    if (last && text) tell(text, last.isFinal)
  }
  recognition.onerror = ({ error = '' }) => {
    if (!GIVES_UP.includes(error)) return
    isWanted = false
    gaveUp()
  }
  // It stops by itself after a silence.
  recognition.onend = () => isWanted && recognition.start()
  recognition.start()
  return () => {
    isWanted = false
    recognition.abort()
  }
}
