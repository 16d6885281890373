export type DeleteMode = 'list-only' | 'stop-and-delete'
export type DeleteStep = 'remove-current' | 'delete'

/** The look of the package in use goes first, when it shall go too. */
export function planBeautyPackageDelete(isCurrent: boolean, mode: DeleteMode): DeleteStep[] {
  return mode === 'stop-and-delete' && isCurrent ? ['remove-current', 'delete'] : ['delete']
}
