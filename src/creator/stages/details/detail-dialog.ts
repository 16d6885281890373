/** Questions about a part stand above the editor that asks them. */
export const DETAIL_DIALOG = { cancelText: '保留', zIndex: 3400 }
