/**
 * Lists where a call's sound can go, with headphones first when an audio output's label matches
 * the pattern.
 */
const HEADSET = /head|ear|buds|pods|bluetooth|耳机/i

export interface Route {
  mode: 'speaker' | 'earpiece' | 'device'
  kind: string
  id: string
  deviceName?: string
  hasDevice: boolean
}

/** Headphones that the machine knows of, once it may tell. */
async function headset(): Promise<string | null> {
  const devices = await navigator.mediaDevices.enumerateDevices()
  const found = devices.find(({ kind, label }) => kind === 'audiooutput' && HEADSET.test(label))
  return found?.label ?? null
}

export async function routes(): Promise<Route[]> {
  const deviceName = await headset()
  const hasDevice = deviceName !== null
  // Both built-in routes carry hasDevice too, so either one tells whether headphones are there.
  const own = (['speaker', 'earpiece'] as const).map((mode) => ({ mode, kind: mode, id: mode, hasDevice }))
  // A label must have matched to get past here, so deviceName is filled.
  if (!deviceName) return own
  return [{ mode: 'device', kind: 'headset', id: 'device', deviceName, hasDevice }, ...own]
}
