import female from './portraits/female.svg'
import male from './portraits/male.svg'
import neutral from './portraits/neutral.svg'

const PORTRAITS: Record<string, string> = { 男: male, 男性: male, 女: female, 女性: female }

/** Stands for a character as long as there is no picture. */
export const referencePortraitFor = (gender: string): string => PORTRAITS[gender] ?? neutral
