/** What lies over, or in place of, the screen that the meeting's state asks for. */
export type MeetLayoutView =
  | 'main'
  | 'settings'
  | 'wallpaper'
  | 'scene-select'
  | 'scene-manage'
  | 'scene-edit'
  | 'scene-readonly'
  | 'invite'
  | 'session-title'

/** With these the meeting itself is on the screen. */
export const SESSION_VIEWS: readonly MeetLayoutView[] = ['main', 'invite', 'session-title']
