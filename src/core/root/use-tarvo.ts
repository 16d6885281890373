import { core } from './instances'
import { mirrors } from './mirrors'

export function useTarvo() {
  const { actions, api } = core().tarvo
  return { state: mirrors.tarvo, actions, api }
}
