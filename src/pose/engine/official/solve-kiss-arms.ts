import type { Figure } from '../figures/figure'
import { type ArmKey, type PersonId, type Side, SIDES } from '../figures/person'
import type { KissArmReport, KissRecord } from '../layout/kiss-record'
import type { BuiltArm } from '../layout/pose-rig'
import { MIN_LIMB_GAP } from '../measures/arm-capsules'
import { armArmGap, type KissArm } from './kiss-arm'
import { KissArmBody } from './kiss-arm-body'
import {
  bandArmCandidates,
  type BandSearch,
  hangingArmCandidates,
  type KissArmCandidate,
} from './kiss-arm-candidates'
import { KISS_BAND_ORDER, kissArmRole } from './kiss-contact-bands'

export interface SolvedKissArms {
  readonly arms: Partial<Record<ArmKey, BuiltArm>>
  readonly report: Partial<Record<ArmKey, KissArmReport>>
}

type Searched = Pick<BandSearch, 'candidates'> & Partial<BandSearch>

/** One arm to place, with the parts of the partner that it may touch. They are searched when a level needs them. */
class ArmJob {
  readonly bands
  private readonly searched: Searched[] = []

  constructor(
    private readonly self: KissArmBody,
    private readonly partner: KissArmBody,
    private readonly side: Side,
    { variant, taller }: Pick<KissRecord, 'variant' | 'taller'>,
  ) {
    this.bands = KISS_BAND_ORDER[kissArmRole(variant, taller, this.person)]
  }

  private get person(): PersonId {
    return this.self.figure.userData.id
  }

  candidates(level: number): KissArmCandidate[] {
    for (const band of this.bands.slice(this.searched.length, level + 1)) {
      this.searched.push(
        band === 'hang' ? this.hanging() : bandArmCandidates(this.self, this.partner, this.side, band),
      )
    }
    return this.searched.flatMap(({ candidates }) => candidates)
  }

  private hanging(): Searched {
    const candidates = hangingArmCandidates(this.self, this.partner, this.side)
    const isLastResort = this.bands.length > 1
    if (candidates.length === 0 && !isLastResort) {
      throw new Error(`official kiss: no collision-free hanging arm for ${this.person} ${this.side}`)
    }
    return { candidates }
  }

  describe(): string {
    const bands = this.bands.map((band, i) => {
      const { candidates = [], tried, nearest = 0, reach = 0, blocked } = this.searched[i] ?? {}
      const found = `${band}:${candidates.length}`
      if (tried === undefined) return found
      const distance = `${nearest.toFixed(3)}/${reach.toFixed(3)} m`
      return `${found}(tried ${tried}, nearest ${distance}, ${JSON.stringify(blocked)})`
    })
    return `${this.person}-${this.side}[${bands.join(',')}]`
  }
}

const MAX_PLACEMENTS = 20_000

/** One candidate from each list, so that no two arms touch. The arm with the least choice goes first. */
function chooseArms(lists: readonly KissArmCandidate[][]): KissArmCandidate[] | null {
  let placements = 0
  const choose = (open: readonly KissArmCandidate[][]): KissArmCandidate[] | null => {
    if (open.length === 0) return []
    const fewest = open.reduce((least, list) => (list.length < least.length ? list : least))
    const others = open.filter((list) => list !== fewest)
    for (const candidate of fewest) {
      if (++placements > MAX_PLACEMENTS) return null
      const isClear = ({ arm }: KissArmCandidate) => armArmGap(arm, candidate.arm) >= MIN_LIMB_GAP
      const rest = choose(others.map((list) => list.filter(isClear)))
      if (rest) return [candidate, ...rest]
    }
    return null
  }
  return choose(lists)
}

/** The thin side of a palm, as a part of its thick one. */
const FLAT_PALM = 0.74 / 1.12

function reportArm(
  { arm, region, contact }: KissArmCandidate,
  palmR: number,
  others: readonly KissArm[],
): KissArmReport {
  return {
    band: region,
    palmToPartnerSurfaceM: contact,
    palmToPartnerSurfaceMinAxisM: contact === null ? null : contact + palmR * (1 - FLAT_PALM),
    minArmArmGapM: Math.min(...others.map((other) => armArmGap(arm, other))),
  }
}

/**
 * Places all four arms of a couple that kisses: no arm runs into a body, a head or another arm. The palms
 * that hold the partner start at the most tender place, and look further only when they have to. Throws when
 * there is no way.
 */
export function solveKissArms(
  personA: Figure,
  personB: Figure,
  kiss: Pick<KissRecord, 'variant' | 'taller'>,
): SolvedKissArms {
  const [a, b] = [new KissArmBody(personA), new KissArmBody(personB)]
  const jobs = [
    ...SIDES.map((side) => new ArmJob(a, b, side, kiss)),
    ...SIDES.map((side) => new ArmJob(b, a, side, kiss)),
  ]
  const levels = Math.max(...jobs.map(({ bands }) => bands.length))
  let chosen: KissArmCandidate[] | null = null
  for (let level = 0; level < levels && !chosen; level++) {
    chosen = chooseArms(jobs.map((job) => job.candidates(level)))
  }
  if (!chosen) {
    const tried = jobs.map((job) => job.describe()).join(' ')
    throw new Error(`official kiss: no collision-free arm set (${kiss.variant}; ${tried})`)
  }
  const arms: SolvedKissArms['arms'] = {}
  const report: SolvedKissArms['report'] = {}
  for (const candidate of chosen) {
    const { arm } = candidate
    const others = chosen.filter((other) => other !== candidate).map((other) => other.arm)
    arms[arm.key] = { elbow: arm.elbow, wrist: arm.wrist }
    report[arm.key] = reportArm(candidate, arm.capsules[2].radius, others)
  }
  return { arms, report }
}
