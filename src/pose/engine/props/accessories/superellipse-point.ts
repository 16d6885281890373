/** Angle 0 looks to +z. Exponent 2 gives an ellipse, 6 a rounded rectangle. */
export function superellipsePoint(
  angle: number,
  halfX: number,
  halfZ: number,
  exponent = 6,
): { x: number; z: number } {
  const along = (value: number, half: number) => Math.sign(value) * Math.abs(value) ** (2 / exponent) * half
  return { x: along(Math.sin(angle), halfX), z: along(Math.cos(angle), halfZ) }
}
