/*
 * Describes a settings row that leads to another page.
 */
import type { RouteProps } from '@/shell/navigation/route-entry'
import type { SettingsIconId } from './settings-icons'

export interface LinkRow {
  title: string
  icon: SettingsIconId
  page: string
  props?: RouteProps
}
