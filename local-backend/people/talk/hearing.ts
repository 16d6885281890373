import { topicOf, type Topic } from '../topics'
import type { Answer } from './talk'

/** After these somebody needs an ear, not a joke. */
const UNWELL: Topic[] = [
  'crisis',
  'sad',
  'lonely',
  'breakup',
  'loss',
  'quarrel',
  'failed',
  'scared',
  'consoled',
  'doubt',
  'illness',
]
const WELL: Topic[] = [
  'better',
  'happy',
  'laugh',
  'kidding',
  'tease',
  'joke',
  'night',
  'blush',
  'bet',
  'nickname',
  'promise',
  'nice',
]
/** How many messages a mood lasts, when nothing else is heard of it. */
const LASTS = 6
const CRISIS_LASTS = 12

/** How the user is, by what they said last. */
export function howTheyAre(said: string[]): 'unwell' | 'well' {
  const topics = said.slice(-CRISIS_LASTS).map(topicOf)
  if (topics.includes('crisis')) return 'unwell'
  const mood = topics.slice(-LASTS).findLast((topic) => UNWELL.includes(topic) || WELL.includes(topic))
  return mood && UNWELL.includes(mood) ? 'unwell' : 'well'
}

/** Things that one may answer with, when asked. */
const THINGS: Topic[] = [
  'ack',
  'more',
  'food',
  'weather',
  'work',
  'plan',
  'book',
  'film',
  'music',
  'sport',
  'game',
  'travel',
  'money',
  'bought',
  'myPet',
  'aboutThem',
  'nice',
  'bad',
  'done',
  'willDo',
  'cooking',
  'nothing',
  'really',
]
const SHORT = 14

/** Whether a text may be the answer to what was asked before it. */
export function isAnswer(topic: Topic, text: string): boolean {
  return topic === 'other' || (THINGS.includes(topic) && text.trim().length <= SHORT)
}

const NO =
  /^(?:没|不(?!错)|还没|无|算了|别|才不|一般|很差|no\b|nope|not\b|never|i (?:didn'?t|don'?t|haven'?t|won'?t)|none)/i
const YES =
  /^(?:嗯|对|是|好|要|想|有|会|能|可以|行|当然|必须|吃(?:了|过)|刚|挺|还行|不错|带了|在|然后|后来|继续|说|讲|快|yes|yeah|yep|yup|sure|ok|of course|please|i (?:did|do|have|am|will)|go on|and then|good|fine)/i

/** What somebody says to the answer they got. */
export function reactionIn(next: Answer['next'], text: string): Answer[] {
  const heard = text.trim()
  const after = NO.test(heard) ? '-' : YES.test(heard) ? '+' : '*'
  const meant = next.filter((each) => each.after === after)
  return (meant.length ? meant : next.filter((each) => each.after === '*')).map(({ answer }) => answer)
}
