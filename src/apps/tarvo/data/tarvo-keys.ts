/**
 * Names the app and its thread scenes, and builds the keys for threads and street categories.
 */
export const TARVO_APP_ID = 'tarvo'
export const TARVO_MERCHANT_SCENE = 'tarvo.merchant'
export const TARVO_RIDER_SCENE = 'tarvo.rider'

export type TarvoThreadRole = 'merchant' | 'rider'

/**
 * Any role other than 'rider' gets the merchant scene.
 */
export const tarvoThreadScene = (role: string): string =>
  role === 'rider' ? TARVO_RIDER_SCENE : TARVO_MERCHANT_SCENE

export const tarvoThreadKey = (orderId: string, role: string): string => `${orderId}\u0000${role}`

/** The empty key is the one of all categories. */
export const streetCategoryKey = (categoryId?: string | null): string => categoryId?.trim() ?? ''
