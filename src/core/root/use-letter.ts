import { letterScope } from './connection'
import { core } from './instances'
import { mirrors } from './mirrors'

export function useLetter() {
  const { actions, api } = core().letters
  return { state: mirrors.letters, scope: letterScope, actions, api }
}
