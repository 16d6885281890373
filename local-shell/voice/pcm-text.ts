/*
 * Turns 16-bit samples into base64 text and back, by their bytes in memory.
 */
import { base64Of } from '../base64'

export const toBase64 = ({ buffer }: Int16Array): string => base64Of(new Uint8Array(buffer))

export const fromBase64 = (text: string): Int16Array =>
  new Int16Array(Uint8Array.from(atob(text), (character) => character.charCodeAt(0)).buffer)
