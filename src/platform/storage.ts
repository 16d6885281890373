/** A key-value store of the page. Errors of the store reach the caller. */
export interface KeyValueStorage {
  getItem(key: string): string | null
  setItem(key: string, value: string): void
  removeItem(key: string): void
}

/** Outlives the page. */
export class LocalStorageAdapter implements KeyValueStorage {
  getItem(key: string): string | null {
    return localStorage.getItem(key)
  }
  setItem(key: string, value: string): void {
    localStorage.setItem(key, value)
  }
  removeItem(key: string): void {
    localStorage.removeItem(key)
  }
}

/** Lasts one browser session. */
export class SessionStorageAdapter implements KeyValueStorage {
  getItem(key: string): string | null {
    return sessionStorage.getItem(key)
  }
  setItem(key: string, value: string): void {
    sessionStorage.setItem(key, value)
  }
  removeItem(key: string): void {
    sessionStorage.removeItem(key)
  }
}
