import { core } from './instances'
import { mirrors } from './mirrors'

export function useCorvanepet() {
  const { actions, api } = core().pet
  return { state: mirrors.pet, actions, api }
}
