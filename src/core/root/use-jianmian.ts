import { core } from './instances'
import { mirrors } from './mirrors'

export function useJianmian() {
  const { actions, api } = core().meet
  return { state: mirrors.meet, actions, api }
}
