/**
 * Carries a dish's title and, where there is one, its picture.
 */
export interface EatenDish {
  title: string
  coverUrl?: string | null
}
