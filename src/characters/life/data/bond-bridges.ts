declare global {
  interface Window {
    __cw_bond_toast?: (payload: unknown) => void
    __cw_bond_level?: (payload: unknown) => void
  }
}

// The server's news of a bond. What shows them is loaded with the first.

export function installCwBondToastBridge(): void {
  window.__cw_bond_toast = async (payload) => (await import('./bond-toasts')).showBondToast(payload)
}

export function installCwBondLevelBridge(): void {
  window.__cw_bond_level = async (payload) => (await import('./bond-levels')).applyBondLevelPayload(payload)
}
