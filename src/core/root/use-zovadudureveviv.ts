import { core } from './instances'
import { mirrors } from './mirrors'

export function useZovadudureveviv() {
  const { actions, api } = core().assistant
  return { state: mirrors.assistant, actions, api }
}
