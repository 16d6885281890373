import type { AppServices } from './app-services'

type Ask<Name extends keyof AppServices> = (actions: AppServices[Name]['actions']) => unknown

const ignore = (): void => undefined

/** The pet and the assistant follow the phone's user without a page of theirs. Nobody waits for either. */
export function askPet(ask: Ask<'pet'>): void {
  import('./use-corvanepet').then(({ useCorvanepet }) => ask(useCorvanepet().actions)).catch(ignore)
}

export function askAssistant(ask: Ask<'assistant'>): void {
  import('./use-zovadudureveviv')
    .then(({ useZovadudureveviv }) => ask(useZovadudureveviv().actions))
    .catch(ignore)
}
