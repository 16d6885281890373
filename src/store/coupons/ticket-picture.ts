import balloons from './pictures/balloons.svg'
import gift from './pictures/gift.svg'
import stars from './pictures/stars.svg'

const PICTURES = [
  { picture: gift, tone: 'var(--cw-tone-rose)' },
  { picture: balloons, tone: 'var(--cw-tone-sky)' },
  { picture: stars, tone: 'var(--cw-tone-lilac)' },
]

/** Each ticket keeps its own, wherever it is shown. */
export const ticketPicture = (id: string) => PICTURES[Number(id.slice(-6)) % PICTURES.length]!
