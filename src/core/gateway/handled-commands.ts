const RECORD_KEY = 'corvane_cmd_idem_v1'
const KEPT = 2000

export interface CommandStorage {
  getItem(key: string): string | null
  setItem(key: string, value: string): void
}

type IdemMap = Record<string, number>

/** Which commands were handled, and when. It outlives a reload, so that a repeated command stays without effect. */
export class HandledCommands {
  /** What the store refused to take; it still counts until the page ends. */
  private unsaved: IdemMap = {}

  constructor(private readonly storage: CommandStorage) {}

  has(key: string): boolean {
    return Object.hasOwn(this.loadIdemMap(), key)
  }

  add(key: string): void {
    const newest = Object.entries({ ...this.loadIdemMap(), [key]: Date.now() }).slice(-KEPT)
    this.saveIdemMap(Object.fromEntries(newest))
  }

  private loadIdemMap(): IdemMap {
    return { ...this.readStored(), ...this.unsaved }
  }

  private saveIdemMap(map: IdemMap): void {
    try {
      this.storage.setItem(RECORD_KEY, JSON.stringify(map))
      this.unsaved = {}
    } catch {
      this.unsaved = map
    }
  }

  private readStored(): IdemMap {
    try {
      const stored: unknown = JSON.parse(this.storage.getItem(RECORD_KEY) ?? '{}')
      return typeof stored === 'object' ? (stored as IdemMap) : {}
    } catch {
      return {}
    }
  }
}
