import { defineAsyncComponent, type Component } from 'vue'

const RETRY_MS = 5000

/** A part of the phone that is fetched when it is first needed. Without a connection it waits for one. */
export function patientComponent<T extends Component>(
  loader: () => Promise<{ default: T }>,
  loadingComponent?: Component,
): T {
  return defineAsyncComponent<T>({
    loader,
    loadingComponent,
    onError: (_error, retry) => setTimeout(retry, RETRY_MS),
  })
}
