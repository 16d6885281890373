/*
 * Poses a kiss between two bicycles. Body positions come from weddingStance, and this preset adds
 * arms, hand props and accessories. The grip point is derived from the bicycle's own dimensions,
 * so hands and handlebars move together when those change.
 */
import { BICYCLE_DIMENSIONS } from '../../props/bicycle/bicycle-dimensions'
import { armToPoint, armToTorso } from '../pose-records'
import { defineScenePreset } from '../scene-preset'
import { weddingStance } from '../wedding-stance'

/** One bicycle on each side of the pair. */
const BIKE_X = 0.62
const BIKE_Z = -0.64
const BIKES = [
  { x: -BIKE_X, z: BIKE_Z, yaw: 0, color: '#F4F2EE' },
  { x: BIKE_X, z: BIKE_Z, yaw: 0, color: '#1D1D1F' },
]

const { handleHalf, handleY, handleZ } = BICYCLE_DIMENSIONS
/**
 * The handle end nearer to the middle, worked out for the bicycle at positive x. Negating x gives
 * the other one's, as the two mirror each other.
 */
const INNER_GRIP = { x: BIKE_X - handleHalf, y: handleY, z: BIKE_Z + handleZ }

export const sceneBikeKiss = defineScenePreset({
  id: 'scene-bike-kiss',
  label: '青春吻',
  category: 'bikeKiss',
  camera: { direction: [0.28, 0.22, 1], distanceScale: 1.2, targetLift: 0.06 },
  // The stance is spread first, so the keys below replace any of the same name.
  compose: ({ hA, hB }) => ({
    ...weddingStance(hA, hB),
    armTargets: [
      armToPoint('A', 'left', [-INNER_GRIP.x, INNER_GRIP.y, INNER_GRIP.z], [0.85, -0.55, -0.4]),
      armToPoint('B', 'right', [INNER_GRIP.x, INNER_GRIP.y, INNER_GRIP.z], [-0.85, -0.55, -0.4]),
      armToTorso('A', 'right', 'B', [0.02, 0.1, 0.09], [-0.45, -0.55, 0.45]),
      armToTorso('B', 'left', 'A', [-0.15, 0.12, 0.08], [0.55, -0.35, 0.35]),
    ],
    handProps: { A: { left: 'handleGrip' }, B: { right: 'handleGrip' } },
    accessories: [{ type: 'bicycles', bikes: BIKES }, { type: 'schoolUniforms' }],
  }),
})
