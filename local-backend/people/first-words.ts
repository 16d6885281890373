/*
 * Chooses the messages with which a new friend opens the chat. A character who writes a foreign
 * language gets two fixed English lines; for the others, the relationship picks a group and the
 * personality a tone, and the lines found under both have the name filled in.
 */
import { relationshipGroupOf, type RelationshipGroupKey } from '../../src/characters/data/relationships'
import type { CharacterRecord } from '../domains/characters'
import { PERSONALITIES, PERSONALITY_COMBOS } from '../templates/personalities'
import { writesForeignLanguage } from '../writer'

type Tone = '温暖' | '明朗' | '清冷' | '鲜明'

/**
 * Used for both `acquaintance` and `other` below. They share this one object, so an edit changes
 * what both say.
 */
const TO_STRANGERS: Record<Tone, string[]> = {
  温暖: ['你好，我是{self}，很高兴认识你。', '突然加你，没有打扰到你吧？'],
  明朗: ['你好呀，我是{self}！', '早就想认识你了，今天总算鼓起勇气。'],
  清冷: ['你好，我是{self}。', '不用急着回，看到就好。'],
  鲜明: ['我是{self}。', '先说好，我可很少主动加人。'],
}

/** What somebody says who has just become a friend: `{self}` is their name. */
const FIRST_WORDS: Record<RelationshipGroupKey, Record<Tone, string[]>> = {
  acquaintance: TO_STRANGERS,
  other: TO_STRANGERS,
  friendship: {
    温暖: ['我是{self}，以后在这里也能找到我了。', '今天过得还顺利吗？'],
    明朗: ['我是{self}！这么快就通过了，不愧是你。', '这周末别安排别的，我想到一个好玩的地方。'],
    清冷: ['我是{self}。', '有事就说，我都在。'],
    鲜明: ['我是{self}，备注别写错了。', '通过得挺快，算你有良心。'],
  },
  romance: {
    温暖: ['我是{self}，终于等到你了。', '今天累不累？慢慢说，我听着。'],
    明朗: ['我是{self}！你再不通过，我就要去敲门了。', '快说，今天有没有一点点想我？'],
    清冷: ['我是{self}。', '……等你有一会儿了。'],
    鲜明: ['我是{self}。总算肯理我了？', '以后我的消息要第一个回。'],
  },
  rivalry: {
    温暖: ['我是{self}。上次是你赢，我服气。', '下次我会更认真，你也别让着我。'],
    明朗: ['又见面了，我是{self}！', '这回我可是有备而来。'],
    清冷: ['我是{self}。', '别误会，我只是来看看你准备得怎么样。'],
    鲜明: ['哟，还真敢通过。', '我是{self}，记好了，是要赢你的人。'],
  },
  family: {
    温暖: ['我是{self}，换了新号，记得存一下。', '吃饭了没有？'],
    明朗: ['我是{self}！新号，快存上。', '猜猜我给你带了什么好吃的？'],
    清冷: ['我是{self}，这是新号。', '给你留了灯，早点回来。'],
    鲜明: ['我是{self}。新号，不许不存。', '又没好好吃饭吧？我就知道。'],
  },
}

function toneOf({ structuredProfile }: CharacterRecord): Tone {
  const written = String(structuredProfile.personality ?? '')
  // Finds the first combination whose text occurs in the personality and keeps its key; without
  // one, `pair` is empty and only the written text counts.
  const [pair = ''] = Object.entries(PERSONALITY_COMBOS).find(([, both]) => written.includes(both)) ?? []
  // The first personality that fits wins, so their order decides when several labels occur in the
  // text.
  const known = PERSONALITIES.find(
    ({ label, description }) => `${pair} ${written}`.includes(label) || written.includes(description),
  )
  // The cast isn't checked when running: a group other than the four tones would find no lines in
  // `firstWordsOf` and make it throw. 温暖 steps in only when nothing fits.
  return (known?.group as Tone | undefined) ?? '温暖'
}

export function firstWordsOf(character: CharacterRecord): string[] {
  const { displayName, structuredProfile } = character
  if (writesForeignLanguage(character))
    return [`Hey, it's ${displayName}.`, 'I was hoping you would say yes.']
  const group = relationshipGroupOf(String(structuredProfile.relationship ?? ''))
  // The name comes from a function because a replacement string would give signs like `$&` in a
  // name a special meaning.
  return FIRST_WORDS[group][toneOf(character)].map((line) => line.replaceAll('{self}', () => displayName))
}
