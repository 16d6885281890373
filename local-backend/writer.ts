/*
 * Picks what a character says from prepared lines: a reply, an opening of their own accord, or a
 * caption. For a reply, the latest message yields either a command's answers or a ranked list of
 * pools by topic, mood and memory; a Chooser then takes a line from the first pool that has
 * something new, fitting the time of day and with its blanks filled. Nothing is kept between
 * calls, so the caller must pass the history each time. Replies follow from history, profile and
 * clock, while openings are partly drawn at random.
 */
import { suppressionTermsOf } from '../src/apps/chat/room/small-commands/forbidden-topics'
import { matchSmallCommand } from '../src/apps/chat/room/small-commands/match-small-command'
import { readReminder } from './chat/reminder-sentence'
import type { CharacterRecord } from './domains/characters'
import { COMMAND_ANSWERS } from './people/command-answers'
import { eventIn, factsIn, kindsAskedBy } from './people/facts'
import { asksForLetter, LETTER_PROMISES } from './people/letters'
import { howTheyAre, isAnswer, reactionIn } from './people/talk/hearing'
import {
  answersIn,
  dayNumber,
  goingOn,
  hasCome,
  partOfDay,
  type Answer,
  type Drawer,
  type PartOfDay,
  type Talk,
} from './people/talk/talk'
import { TALKS } from './people/talk/talks'
import { topicOf, topicsOf, type Topic } from './people/topics'

/**
 * The entries of saidAt belong to those of said by index, so both lists must be cut or extended
 * together.
 */
export interface TalkSoFar {
  /** What the user has written in this chat, oldest first; the last is to be answered. */
  said: string[]
  /** When, in milliseconds. */
  saidAt?: number[]
  /** What the character has written, so that it doesn't repeat itself. */
  answered: string[]
  now?: Date
}

const HOUR_MS = 3_600_000
/**
 * Two and a half days between the user's last two messages.
 */
const GONE_FOR_LONG_MS = 60 * HOUR_MS
/** Whoever got no answer to the second word waits for a day. */
const PATIENCE_MS = 20 * HOUR_MS
/** What was said longer ago than this may be said again. */
const REMEMBERED_LINES = 1500

/** Wishes that can be had again and again. */
const WISHES: Topic[] = ['askPhoto', 'askCall', 'askVoice', 'story', 'joke', 'sing', 'hug', 'praiseMe', 'tip']
const ONE_MORE = /再|more|another/i
/**
 * Messages that leave the character room to bring up something: yesterday's event or a long
 * absence.
 */
const ARRIVALS: Topic[] = ['greeting', 'morning', 'back', 'mood', 'other', 'ack']

/** What the character answers, one text a bubble. */
export function writeReply(character: CharacterRecord, talkSoFar: TalkSoFar): string[] {
  const { said, answered } = talkSoFar
  const now = talkSoFar.now ?? new Date()
  const talk = talkOf(character)
  const latest = said.at(-1) ?? ''
  // The count of answered lines moves the seed on, so the same message sent later can draw another
  // line.
  const seed = seedOf(latest) + answered.length
  const chooser = new Chooser(answered, partOfDay(now.getHours()), blanksFor(character, talkSoFar, now, seed))
  // Comes before commands and the language greeting, so nothing else can mix in. With this single
  // pool, choose repeats its oldest line once all are used up, and doesn't move to another
  // subject.
  if (topicOf(latest) === 'crisis') return chooser.choose([answersIn(talk.crisis)], seed)

  const command = commandAnswers(character, talk, latest)
  const reply = chooser.choose(
    command ? [command, answersIn(talk.again)] : poolsFor(character, talk, talkSoFar, chooser, now),
    seed,
  )
  // Put in front of the reply, not in its place. Once those lines are used up there is no first
  // entry, and the reply stands alone.
  const greeting = writesOtherLanguage(character, said)
    ? chooser.unsaid(answersIn(talk.otherLanguage))[0]
    : []
  return [...(greeting ?? []), ...reply]
}

/** From where the answer may come, the best first. */
function poolsFor(
  character: CharacterRecord,
  talk: Talk,
  { said, saidAt = [], answered }: TalkSoFar,
  chooser: Chooser,
  now: Date,
): Answer[][] {
  const latest = said.at(-1) ?? ''
  const earlier = said.slice(0, -1)
  const topics = topicsOf(latest)
  // The first topic steers the special cases below; further ones just add their drawers. The cast
  // relies on topicsOf giving at least one.
  const [topic] = topics as [Topic]
  const drawer = (name: Drawer) => drawerOf(talk, name, now)
  const pools: Answer[][] = []

  // A reply to the character's own last line comes first, so that a question asked or a story
  // begun is carried on.
  if (isAnswer(topic, latest)) pools.push(reactionIn(goingOn(talk, answered.at(-1) ?? ''), latest))
  // Judged without the latest message, so the first sad sentence is still answered by its own
  // topic, and the ones after it by listening.
  const isUnwell = howTheyAre(earlier) === 'unwell'
  if (isUnwell && PLAIN.includes(topic)) pools.push(drawer('listen'))
  if (isUnwell && topic === 'greeting') pools.push(drawer('stay'))
  if (ARRIVALS.includes(topic) && !isUnwell) {
    // wasSaid fills the recall lines with the present event. One that was already asked about is
    // thus left alone, while a different event counts as new.
    const isNew = chooser.blanks.event && !answersIn(talk.recall).some((each) => chooser.wasSaid(each))
    if (isNew) pools.push(drawer('recall'))
    // The last entry is the message being answered, so the one before it shows how long the user
    // was away.
    const before = saidAt.at(-2)
    if (before && now.getTime() - before > GONE_FOR_LONG_MS) pools.push(drawer('absent'))
  }
  if (topic === 'more') {
    // With a word such as "another" the search goes back six messages, so a laugh after a joke
    // doesn't hide the wish. Without one, just the message right before counts.
    const wishes = earlier.slice(ONE_MORE.test(latest) ? -6 : -1).map(topicOf)
    const wish = wishes.findLast((each) => WISHES.includes(each))
    if (wish) pools.push(drawer(wish))
  }
  pools.push(...topics.map((each) => drawer(heldBack(each, character, chooser.blanks) ?? each)))
  if (WISHES.includes(topic)) pools.push(drawer('again'))
  // For topics outside PLAIN, listening comes after the topic's own lines but still ahead of the
  // general ones below.
  if (isUnwell) pools.push(drawer('listen'))
  // Once all is said to one topic, somebody goes on with something else.
  return [...pools, ...(['other', 'life', 'today', 'story', 'opening'] as const).map(drawer)]
}

/** Talk that somebody who isn't well shouldn't get a joke for. */
const PLAIN: Topic[] = [
  'other',
  'ack',
  'why',
  'question',
  'openQuestion',
  'aboutThem',
  'toMe',
  'work',
  'nothing',
  'bad',
  'nice',
  'done',
]

function drawerOf(talk: Talk, name: Drawer, now: Date): Answer[] {
  // The days follow one another and start again after the last; a talk without days gives
  // undefined here.
  const day = talk.days?.[dayNumber(now) % talk.days.length]
  if (name === 'doing') return [...answersIn(day?.now), ...answersIn(talk.life)]
  if (name !== 'today') return answersIn(talk[name])
  const part = partOfDay(now.getHours())
  // A line for the morning may still be told in the evening. Its hour is therefore checked here
  // and then cleared, since the Chooser would drop it for not matching the present part of the
  // day.
  return answersIn(day?.told)
    .filter(({ when }) => !when || hasCome(when, part))
    .map((answer) => ({ ...answer, when: null }))
}

/** Another drawer, when what the topic asks for can't be given. */
function heldBack(topic: Topic, character: CharacterRecord, { name, fact, choice }: Blanks): Drawer | null {
  if (topic === 'name' && !name) return 'forgotName'
  if (topic === 'memory' && !fact) return 'forgotFact'
  if (topic === 'choice' && !choice) return 'question'
  // Compared with false, so a setting that is missing counts as allowed.
  if (topic === 'askPhoto' && character.wechatImageEnabled === false) return 'noPhoto'
  if (topic === 'askVoice' && character.wechatVoiceEnabled === false) return 'noCall'
  // Calls and voice messages both need a voice. Null means that the topic's own drawer is used.
  return ['askCall', 'askVoice'].includes(topic) && !character.ttsVoiceId ? 'noCall' : null
}

/**
 * The keys are the words that stand in braces in the lines, so renaming one here silences the
 * lines that use it.
 */
type Blanks = Partial<
  Record<'name' | 'fact' | 'event' | 'choice' | 'time' | 'date' | 'self' | 'job' | 'hobby' | 'years', string>
>

function blanksFor(
  character: CharacterRecord,
  { said, saidAt = [] }: TalkSoFar,
  now: Date,
  seed: number,
): Blanks {
  const latest = said.at(-1) ?? ''
  const isForeign = writesForeignLanguage(character)
  // Taken from the whole chat, the latest message included, so a ban also covers facts and events
  // told before it.
  const forbidden = said.flatMap(suppressionTermsOf)
  const isAllowed = (text: string) => !forbidden.some((term) => text.includes(term))
  const facts = factsIn(said).filter(({ value }) => isAllowed(value))
  const kinds = topicOf(latest) === 'memory' ? kindsAskedBy(latest) : []
  // Asked for a certain kind, the character looks for just that; asked in general, for anything
  // but the name.
  const known = facts.filter(({ kind }) => (kinds.length ? kinds.includes(kind) : kind !== 'name'))
  // A certain kind gives the first match, a general question one by the seed. With no fact left
  // this is undefined, and heldBack turns to the drawer for forgotten facts.
  const fact = known[kinds.length ? 0 : seed % Math.max(1, known.length)]
  // Messages without a time are passed over. Of yesterday's events the latest that isn't forbidden
  // wins.
  const event = said
    .filter((_, at) => saidAt[at] && dayNumber(new Date(saidAt[at])) === dayNumber(now) - 1)
    .map(eventIn)
    .findLast((each) => each && isAllowed(each))
  const { occupation, hobbies, age } = character.structuredProfile
  // A profile field may hold one text or a list; anything else in it is dropped. Of two hobbies,
  // seed 7 picks the second, as 7 % 2 is 1.
  const oneOf = (value: unknown) => {
    const values = [value].flat().filter((each): each is string => typeof each === 'string' && each !== '')
    return values[seed % Math.max(1, values.length)]
  }
  const weekday = now.toLocaleDateString(isForeign ? 'en' : 'zh-CN', { weekday: 'long' })
  // A value left undefined here isn't an error: lines with that blank are skipped.
  return {
    name: facts.find(({ kind }) => kind === 'name')?.value,
    fact: isForeign ? fact?.english : fact?.chinese,
    event: event ?? undefined,
    choice: choiceIn(latest, seed),
    time: `${now.getHours()}:${String(now.getMinutes()).padStart(2, '0')}`,
    date: isForeign ? weekday : `${now.getMonth() + 1}月${now.getDate()}号，${weekday}`,
    self: character.displayName,
    job: oneOf(occupation),
    hobby: oneOf(hobbies),
    years: oneOf(age)?.replace(/岁$/, ''),
  }
}

/** One of the two things of "火锅还是烧烤". */
function choiceIn(text: string, seed: number): string | undefined {
  // "A or B" is tried if the Chinese form isn't found. With neither, both sides are empty and the
  // result is undefined.
  const [, left = '', right = ''] =
    /([^，。！？,.!?]*)还是([^，。！？,.!?]*)/.exec(text) ?? /([\w-]+) or ([\w-]+)/i.exec(text) ?? []
  // From "你喜欢火锅还是烧烤呢" the left side loses all up to the verb and the right side its closing
  // particle, which leaves 火锅 and 烧烤. An even seed takes the first, an odd one the second. A side
  // longer than eight characters is dropped as no plain choice.
  const options = [
    left.replace(/^.*(?:喜欢|想要?|吃|喝|去|选|穿|买|看|是)/, ''),
    right.replace(/[吗呢呀啊吧]+$/, ''),
  ].filter((option) => option && option.length <= 8)
  return options[seed % options.length]
}

/** Chooses what wasn't said before and fits the hour. */
class Chooser {
  private readonly heard: string[]
  private readonly all: string

  constructor(
    answered: string[],
    private readonly part: PartOfDay,
    readonly blanks: Blanks,
  ) {
    this.heard = answered.slice(-REMEMBERED_LINES)
    // The line break keeps the end of one line and the start of the next from reading as a bubble
    // that was said.
    this.all = this.heard.join('\n')
  }

  /** Calls and memos join several sentences in one line. */
  wasSaid({ bubbles }: Answer): boolean {
    // One bubble heard before marks the whole answer as said. Up to five characters, it must equal
    // a whole line, since a short word would turn up inside many others.
    return (this.fill(bubbles) ?? []).some(
      (bubble) => this.heard.includes(bubble) || (bubble.length > 5 && this.all.includes(bubble)),
    )
  }

  unsaid(answers: Answer[]): string[][] {
    return this.usable(answers).flatMap((answer) =>
      this.wasSaid(answer) ? [] : [this.fill(answer.bubbles) ?? []],
    )
  }

  /** Of the first pool that has anything new; else what was said longest ago. */
  choose(pools: Answer[][], seed: number): string[] {
    for (const pool of pools) {
      // Lines written for this very part of the day get the first try on odd seeds. On even ones
      // they compete with the lines that fit at any hour.
      const meant = pool.filter(({ when }) => when === this.part)
      const fresh = [seed % 2 ? this.unsaid(meant) : [], this.unsaid(pool)].find(({ length }) => length)
      if (fresh) return fresh[seed % fresh.length]!
    }
    // A smaller position means said longer ago. An answer counts as said through any of its
    // bubbles, so its first may not be found; -1 then puts it in front.
    const lastSaid = ([first = '']: string[]) => this.all.lastIndexOf(first)
    const old = pools.flatMap((pool) => this.usable(pool).map(({ bubbles }) => this.fill(bubbles) ?? []))
    return old.sort((one, other) => lastSaid(one) - lastSaid(other))[0] ?? []
  }

  private usable(answers: Answer[]): Answer[] {
    return answers.filter(({ when, bubbles }) => (!when || when === this.part) && this.fill(bubbles))
  }

  /** Nothing while a blank has no value. */
  private fill(bubbles: string[]): string[] | null {
    let isComplete = true
    const filled = bubbles.map((bubble) =>
      bubble.replace(/\{(\w+)\}/g, (_, blank: string) => {
        const value = this.blanks[blank as keyof Blanks]
        // An empty value counts as missing too, and one gap in one bubble discards the whole
        // answer.
        isComplete &&= Boolean(value)
        return value ?? ''
      }),
    )
    return isComplete ? filled : null
  }
}

function seedOf(text: string): number {
  // "hi" gives 7 * 31 + 104 = 321, then 321 * 31 + 105 = 10056, which leaves 83. The result isn't
  // negative, so it can serve as an index after a remainder.
  return [...text].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 7)
}

function commandAnswers(character: CharacterRecord, talk: Talk, text: string): Answer[] | undefined {
  const command = readReminder(text) ? 'remind_me' : matchSmallCommand(text)?.id
  // Without a voice the request is declined before the talk's own lines for the command are looked
  // at.
  if (command === 'voice_call_request' && !character.ttsVoiceId) return answersIn(talk.noCall)
  if (command && talk[command]) return answersIn(talk[command])
  // The common answers below aren't for characters who write another language. Undefined sends the
  // message on to the topics.
  if (writesForeignLanguage(character)) return undefined
  const common = asksForLetter(text) ? LETTER_PROMISES : command && COMMAND_ANSWERS[command]
  return common?.map((bubbles) => ({ when: null, bubbles, next: [] }))
}

/** For the first time, and in a whole sentence. */
function writesOtherLanguage(character: CharacterRecord, said: string[]): boolean {
  // For a character who writes another language, four Chinese characters in a row count; for the
  // others, three words without a Chinese character. "hi there" is thus too short, "how are you"
  // isn't.
  const isOther = (text: string) =>
    writesForeignLanguage(character)
      ? /[\u4e00-\u9fff]{4}/.test(text)
      : /^[^\u4e00-\u9fff]*$/.test(text) && text.trim().split(/\s+/).length >= 3
  const isNow = isOther(said.at(-1) ?? '') && howTheyAre(said) !== 'unwell'
  return isNow && !said.slice(0, -1).some(isOther)
}

interface Silence {
  answered: string[]
  /** When the character wrote last, if the user hasn't answered that. */
  waitingSince?: number
  now?: Date
}

/** Something that somebody says of their own accord, to the user or on tape; nothing when it is better to wait. */
export function openingOf(
  character: CharacterRecord,
  { answered, waitingSince, now = new Date() }: Silence,
  drawer: 'opening' | 'memo' | 'recalled' = 'opening',
): string[] {
  const talk = talkOf(character)
  // Only the name is known here, so lines that need other blanks are left out.
  const chooser = new Chooser(answered, partOfDay(now.getHours()), { self: character.displayName })
  const oneOf = (lines: string[][]) => lines[Math.floor(Math.random() * lines.length)] ?? []
  if (drawer === 'recalled') return oneOf(chooser.unsaid(answersIn(talk.recalled)))
  // Without waitingSince the user has answered, and after twenty hours the wait is over; both go
  // on to the usual choice below.
  if (drawer === 'opening' && waitingSince && now.getTime() - waitingSince < PATIENCE_MS) {
    const isLast = (text = '') => answersIn(text).some(({ bubbles }) => bubbles.at(-1) === answered.at(-1))
    // The second word has been said, so it is time to wait. After an opening, one line from the
    // silence drawer may still follow.
    if (isLast(talk.silence)) return []
    if (isLast(talk.opening)) return oneOf(chooser.unsaid(answersIn(talk.silence)))
  }
  const unsaid = chooser.unsaid(answersIn(talk[drawer]))
  // When every line is used up, choose brings back the one said longest ago.
  return unsaid.length ? oneOf(unsaid) : chooser.choose([answersIn(talk[drawer])], 0)
}

/** What somebody says under a photo of themselves. */
export function captionOf(character: CharacterRecord, said: string[], now = new Date()): string {
  const captions = answersIn(talkOf(character).selfie ?? TALKS.gentle!.selfie)
  // The count of earlier captions serves as the seed, and several bubbles become one text.
  return new Chooser(said, partOfDay(now.getHours()), {}).choose([captions], said.length).join('')
}

export function writesForeignLanguage(character: CharacterRecord): boolean {
  const language = character.structuredProfile.common_language
  // A text that names Chinese beside another language counts as Chinese, and so does a missing or
  // empty one.
  return typeof language === 'string' && language !== '' && !/中文|普通话|汉语|粤语|四川话/.test(language)
}

/** The character's own, or what fits the profile. */
export function mannerKeyOf(character: CharacterRecord): string {
  const { manner = '', structuredProfile } = character
  if (TALKS[manner]) return manner
  // Language goes before temperament. A profile without a type becomes the text "undefined", which
  // doesn't start with E, so it ends up gentle.
  if (writesForeignLanguage(character)) return 'mia'
  return String(structuredProfile.mbti).startsWith('E') ? 'lively' : 'gentle'
}

const talkOf = (character: CharacterRecord): Talk => TALKS[mannerKeyOf(character)]!

/** The last clause of what was said, when it is short enough to quote. */
export function echoOf(text: string): string | undefined {
  // "今天好累，想回家。" gives 想回家: the empty piece after the full stop is filtered out first. A single
  // character or more than fourteen gives undefined.
  const clause = text
    .split(/[，。！？,.!?\n]/)
    .map((part) => part.trim())
    .filter(Boolean)
    .at(-1)
  return clause && clause.length >= 2 && clause.length <= 14 ? clause : undefined
}
