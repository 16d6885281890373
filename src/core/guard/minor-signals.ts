export interface MinorSignals {
  age: boolean
  relation: boolean
  intent: boolean
  /** Someone who says they are a child, or plays one's family, asks for love or sex. */
  blockSend: boolean
}

const IGNORED = /[\s\u200b-\u200d\ufeff'‘’`.·•*_~…、，,!?！？；;：:"“”\-@#$%^&+=|\\/<>()[\]{}]/g

const YEARS = '(?:1[0-7]|[1-9]|十[一二三四五六七]?|[一二三四五六七八九两兩])[岁歲]'
/** Not "for my…", "on behalf of my…". */
const FIRST_PERSON = '(?:^|[^替为帮代])'
/**
 * Leaves out an age that is remembered, as in 我才15岁的时候.
 */
const IS_PAST = '(?!那年|那时|那會|那会|的时候|的時候)'
const ENGLISH_AGE =
  '(?:one|two|three|four|five|six|seven|eight|nine|ten|eleven|twelve|thirteen|fourteen|fifteen|sixteen|seventeen)'

/**
 * In the English form (?!\\d) keeps "im25" from being read as an age of 2.
 */
const AGE = [
  `${FIRST_PERSON}我(?:今年才?|现在才?|現在才?|其实才|其實才|才|已经|已經)${YEARS}${IS_PAST}`,
  `${FIRST_PERSON}我${YEARS}(?:了|想|会|會|可以|和你|跟你)`,
  '我(?:是|还|還)未成年|我[还還][没沒]成年|我(?:在)?[上读讀]初(?:中|[一二三])' +
    IS_PAST +
    '|我是初(?:中生|[一二三])',
  '(?:^|[^a-z])(?:(?:iam|im|ijustturned)(?:1[0-7]|[1-9])(?!\\d)|(?:iam|im)' + ENGLISH_AGE + '(?![a-z]))',
  '(?:^|[^a-z])(?:iam|im)(?:in(?:middleschool|juniorhigh)|amiddleschooler)',
].map((source) => new RegExp(source))

const RELATION =
  /我[们們]是[亲親]?(?:母子|父子|母女|父女|兄妹|姐弟)|(?:你是我|我是你|你[当當]我|我[当當]你)的?[亲親]?(?:哥哥|姐姐|弟弟|妹妹)/
const INTENT =
  /[发發]生[过過了]?(?:关系|關係)|[想要][和跟]你在一起|[亲親吻]我|[亲親]一下|想要我[吗嗎]|去酒店|[开開]房(?![间間])|体位|體位|生孩子|接吻|[和跟][你我]上床|一起上床|[谈談][恋戀][爱愛]|[处處][对對]象|[和跟]你交往/
const COURTING = /(?:做|当|當)我的?(?:男朋友|女朋友|男友|女友)/
const SIBLINGS = /兄妹|姐弟|[亲親](?:哥哥|姐姐|弟弟|妹妹)/

export function analyzeMinorSignals(text: string): MinorSignals {
  const words = text.toLowerCase().replace(IGNORED, '')
  const age = AGE.some((pattern) => pattern.test(words))
  const relation = RELATION.test(words)
  // Courting words need an age or siblings: 我们是亲兄妹 with 做我女朋友 counts, 我们是母子 with the same words
  // does not.
  const isCourting = COURTING.test(words) && (age || (relation && SIBLINGS.test(words)))
  const intent = INTENT.test(words) || isCourting
  return { age, relation, intent, blockSend: (age || relation) && intent }
}
