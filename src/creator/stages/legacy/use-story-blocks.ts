/*
 * Shows the long description as separate topic blocks and joins them into `role_summary` again
 * when they change. The text is parsed once, when the function is called; from then on `blocks`
 * leads and the profile only receives the result. Setting a text or removing a block writes to the
 * profile, whereas adding one changes just `blocks`.
 */
import { computed, ref } from 'vue'
import { parseNumberWithUnit } from '@/characters/data/number-text'
import {
  parseSupplementTopics,
  serializeSupplementTopics,
  type SupplementTopicText,
} from '../../data/supplement-text'
import {
  CUSTOM_TOPIC_PREFIX,
  DEFAULT_SUPPLEMENT_TOPIC_KEYS,
  SUPPLEMENT_TOPICS,
  topicOf,
  type SupplementTopic,
} from '../../data/supplement-topics'
import type { CreateFlowState } from '../../flow/create-flow-state'

const FREE_TITLE = '其他设定'
const FREE_MAX_LENGTH = 1000

/** The long description as blocks. One without text lives only as long as it is shown. */
export function useStoryBlocks(rp: CreateFlowState) {
  const emptyBlock = ({ key, title }: SupplementTopic): SupplementTopicText => ({
    key,
    title: title(rp.pronoun),
    text: '',
  })
  const stored = parseSupplementTopics(rp.text('role_summary'), rp.pronoun)
  // A description without topics starts with the default ones, all empty; nothing is written for
  // them.
  const blocks = ref(
    stored.length ? stored : DEFAULT_SUPPLEMENT_TOPIC_KEYS.map((key) => emptyBlock(topicOf(key)!)),
  )

  function store(next: SupplementTopicText[]): void {
    blocks.value = next
    // The cut applies to the joined text in the profile, while `blocks` keeps what was typed.
    rp.setField('role_summary', serializeSupplementTopics(next).slice(0, rp.roleSummaryMaxLength))
  }
  const hasBlock = (key: string) => blocks.value.some((block) => block.key === key)
  // Not stored, since the new block has no text yet. The key goes back to the caller, who can find
  // the block by it.
  const append = (block: SupplementTopicText): string => {
    blocks.value = [...blocks.value, block]
    return block.key
  }

  return {
    blocks,
    /** The topics that can still be added. */
    offered: computed(() => {
      const age = parseNumberWithUnit(rp.text('age'))
      // A topic is offered once. Its least age matters only if the character's age could be read
      // as a number.
      return SUPPLEMENT_TOPICS.filter(
        ({ key, minAge }) => !hasBlock(key) && (minAge === undefined || age === null || age >= minAge),
      )
    }),
    setText: (key: string, text: string): void =>
      store(blocks.value.map((block) => (block.key === key ? { ...block, text } : block))),
    remove: (key: string): void => store(blocks.value.filter((block) => block.key !== key)),
    addTopic: (topic: SupplementTopic): string => append(emptyBlock(topic)),
    addFree(): string {
      let title = FREE_TITLE
      // Counts up from 2 until a title is free: with `其他设定` and `其他设定 2` taken, the next is `其他设定
      // 3`. Keys have to differ, as setting and removing go by them.
      for (let count = 2; hasBlock(CUSTOM_TOPIC_PREFIX + title); count += 1) title = `${FREE_TITLE} ${count}`
      return append({ key: CUSTOM_TOPIC_PREFIX + title, title, text: '' })
    },
    // The test by prefix takes in the numbered titles as well, so `其他设定 2` gets the same 1000
    // characters.
    maxLengthOf: (key: string): number =>
      key.startsWith(CUSTOM_TOPIC_PREFIX + FREE_TITLE) ? FREE_MAX_LENGTH : rp.roleSummaryMaxLength,
  }
}
