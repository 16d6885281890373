/**
 * A fixed-length, read-only row of three numbers, without any three.js object.
 */
export type Triple = readonly [number, number, number]
