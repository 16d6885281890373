/*
 * Joins the friendcircle service with its feed events in one object; an event wins over a service
 * member of the same name.
 */
import { createFriendCircleApp } from '@/apps/feeds/friendcircle/data/friendcircle-app'
import { defineService } from './app-services'
import { friendcircleEvents } from './feed-events'

const friendCircleService = defineService('friendcircle', createFriendCircleApp)

export function useFriendcircle() {
  return { ...friendCircleService(), ...friendcircleEvents }
}
