/*
 * Free mode is on while the rig's preset id is this one.
 */
import type { Stage } from '../../stage'

export const FREE_MODE = 'scene-free'

export const isFreeMode = ({ pose }: Stage): boolean => pose.rig.posePresetId === FREE_MODE
