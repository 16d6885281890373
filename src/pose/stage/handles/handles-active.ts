import type { Stage } from '../stage'

/** Whether handles may show: while editing, and where the whole couple or the other one is in view. */
export const handlesActive = ({ editMode, viewTransition, view, pose }: Stage): boolean =>
  editMode && !viewTransition && (view === 'orbit' || pose.rig.eyeView !== null)
