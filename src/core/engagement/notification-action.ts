/** Where a notification leads. */
export interface NotificationAction {
  type?: unknown
  target?: unknown
  params?: unknown
}
