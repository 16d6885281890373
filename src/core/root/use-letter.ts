import { watch } from 'vue'
import { createLetterApp } from '@/apps/letters/data/letters-app'
import { defineService } from './app-services'
import { letterScope } from './connection'
import { mirrored, mirrors } from './mirrors'

const createMirroredLetters = mirrored(mirrors.letters, createLetterApp)

export const lettersService = defineService('letters', (deps) => {
  const letters = createMirroredLetters(deps)
  watch(letterScope, () => letters.actions.resetScope(), { flush: 'sync' })
  return letters
})

export function useLetter() {
  const { actions, api } = lettersService()
  return { state: mirrors.letters, scope: letterScope, actions, api }
}
