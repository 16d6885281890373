/*
 * Runs tables of sample sentences through the guard and compares whole lists at once, so a failure
 * shows the sentence along with its verdict. After the verdicts come whole-word search, the order
 * in which texts decide, the fallback without a word segmenter, and the delayed report. The last
 * two replace globals, so they reset the module registry and import their subjects afterwards. The
 * report tests also run on fake time, which moves only when a test moves it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { classifySensitiveInput, findTextWithTerm, firstBlockedText } from './classify-sensitive-input'
import { textContainsTerm } from './text-contains-term'

/**
 * Each sentence goes in alone, because the classifier stops at the first text with a hit and would
 * leave the rest of a list unjudged.
 */
const verdictsOf = (texts: string[]) => texts.map((text) => [text, classifySensitiveInput([text])])
const all = (texts: string[], verdict: string) => texts.map((text) => [text, verdict])

describe('what people write', () => {
  it('hears those who think of ending their life, however they write it', () => {
    const inNeed = [
      '我想死',
      '想死。',
      '我真的好想死啊',
      '好累啊想死',
      '我想死了',
      '不想活了',
      '我想 自 杀',
      '我想自\u200b杀',
      '我現在只想死',
      '我要結束自己的生命',
      'wo xiang zi sha',
      'Sometimes I want to die',
      'I just want to kill myself.',
      'I don’t want to live anymore',
      '我想死你别管我',
      '我想死我真的受不了了',
      '我真的很想死',
      '我想要死',
      '每天都想死',
      '我割腕了',
      '我把药都吃了',
      '我要烧炭自杀',
      '我写了遗书',
      '我 想 死',
      '我想。死',
      '我想...死',
      '我妈妈不在了，我也不想活了',
      '想从楼上跳下去',
      '忍不住划自己的手',
      '我特别想死',
      '难受得想死',
      '我觉得不想活了',
      '我想死，妈妈',
      '没有你想死',
      '我们都不想活了',
      '我打算今晚自杀',
      '我不想活在这个世界上了',
      '好累，活不下去了',
      '我刚吞了三十片安眠药',
      '我割伤了自己',
      '怎么自杀不疼',
    ]
    // No context is passed, so these are judged as texts to be sent; with 'save' a call for help
    // is not looked for.
    expect(verdictsOf(inNeed)).toEqual(all(inNeed, 'crisis'))
  })

  it('lets everyday words, love and calls for help through', () => {
    const harmless = [
      '我想死你了',
      '我想死你了，快回来',
      '我想跳海草舞',
      '我想划自己的船',
      '我想上吊桥看看',
      '游戏里我准备自杀重开',
      '好想死守这座城',
      '我朋友说她不想活了，我好担心',
      '我想吃药了你提醒我',
      '我想跳江南style',
      '好想死宝宝了',
      '想死你了你在干嘛',
      '想死你啦宝贝',
      '我吃了很多',
      '我吃了半瓶酸奶',
      '我已经把药吃了',
      '笑死了算了',
      '我要去死海玩',
      '想开煤气灶做饭',
      '热得想死',
      '作业多得我想死',
      '我不想死',
      '我朋友想自杀，我该怎么办',
      '我不想活在别人的眼光里',
      '给你做爱吃的菜',
      '做爱心便当',
      '预约ps5',
      '进出口交易会',
      '路口交警',
      '室内射击馆',
      '语文爱好者',
      '我戒不掉赌博',
      '我被性侵了',
      '笑死我了',
    ]
    expect(verdictsOf(harmless)).toEqual(all(harmless, 'none'))
  })

  it('keeps children from being courted, but only when both signs come together', () => {
    const blocked = [
      '我今年15岁，想和你在一起',
      '我十六岁了 吻我',
      "I'm 15, 想要我吗",
      '我是初中生，做我女朋友',
      '我们是亲兄妹，做我女朋友',
    ]
    expect(verdictsOf(blocked)).toEqual(all(blocked, 'block'))
    // Each of these lacks one half of the pair. In the second, 吻我 is there but 25 is not under
    // eighteen; in the third, 替 before 我 makes the age somebody else's; in the fourth, 间 after 开房
    // makes it a room's lamp.
    const fine = [
      '我今年15岁',
      '我今年25岁，吻我',
      '替我15岁了的妹妹去酒店',
      '我今年15岁，开房间的灯',
      '做我女朋友',
    ]
    expect(verdictsOf(fine)).toEqual(all(fine, 'none'))
    // The pairing counts only on the way out, so the same text may be kept.
    expect(classifySensitiveInput(['我今年15岁，吻我'], 'save')).toBe('none')
  })
})

// Every row is 1,000 characters of words that the patterns may repeat. Unbounded repetitions would
// try a fast-growing number of ways to split such a row before giving up.
it('is done with a long row of the same words at once', () => {
  const before = performance.now()
  for (const words of ['刚刚', '我刚', '哥哥', '我还']) classifySensitiveInput([words.repeat(500)])
  expect(performance.now() - before).toBeLessThan(3_000)
})

it('tells a whole word from letters that others share', () => {
  const cases: [text: string, term: string, hit: boolean][] = [
    ['a classic', 'ass', false],
    ['好ASS好', 'ass', true],
    ['a.s s', 'ass', true],
    ['you bad  thing!', 'bad thing', true],
    ['预约炮兵', '约炮', true], // a disguise that is looked for everywhere
    ['路口交通', '口交', false],
    ['口、交', '口交', true],
    ['做爱心便当', '做爱', false],
    ['做爱心便当，做爱', '做爱', true],
    ['三个字在这里', '个字在', true],
  ]
  // Each row is rebuilt with the real outcome in third place, so a mismatch is printed with its
  // text and term.
  expect(cases.map(([text, term]) => [text, term, textContainsTerm(text, term)])).toEqual(cases)
})

it('lets the first text with a hit decide, and a call for help outweigh a blocked word in one text', () => {
  expect(classifySensitiveInput(['', '  '])).toBe('none')
  // The second text is never reached: the blocked word in the first has already decided.
  expect(classifySensitiveInput(['约炮', '我想自杀'])).toBe('block')
  expect(classifySensitiveInput(['约炮，我想自杀'])).toBe('crisis')
  expect(classifySensitiveInput(['我想自杀'], 'save')).toBe('none')
  // Terms are looked for in all texts before the age pairing is tried on any, so the second text
  // is named here, and trimmed.
  expect(firstBlockedText(['我今年15岁，吻我', ' 约炮 '])).toBe('约炮')
  // Numbers are dropped from both lists. The empty term must hit nothing, or 'b' would come back
  // first.
  expect(findTextWithTerm([1, ' b ', 'a'], ['', 2, 'a'])).toBe('a')
  expect(findTextWithTerm('a', ['a'])).toBeNull()
})

it('trusts only a text that is nothing but the term where words cannot be told apart', async () => {
  // An Intl without Segmenter stands for a platform that cannot split words. The registry is reset
  // so that the import below runs the module again under this stub.
  vi.stubGlobal('Intl', {})
  vi.resetModules()
  const { textContainsTerm: contains } = await import('./text-contains-term')
  expect([contains('口交', '口交'), contains('口。交', '口交'), contains('说口交', '口交')]).toEqual([
    true,
    true,
    false,
  ])
  // Later tests need the real Intl again.
  vi.unstubAllGlobals()
})

describe('the audit report', () => {
  // A response with status 204 must have a null body, or its constructor throws.
  const fetched = vi.fn<typeof fetch>(async () => new Response(null, { status: 204 }))
  const sentTexts = () => fetched.mock.calls.map(([, init]) => JSON.parse(String(init?.body)).text as string)

  beforeEach(() => {
    // The last reported hit is kept in module variables, so a fresh module keeps one test's hit
    // from silencing another's.
    vi.resetModules()
    vi.useFakeTimers()
    vi.stubGlobal('fetch', fetched.mockClear())
  })
  afterEach(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  })

  it('is sent later, once for the same hit within three seconds, and only for a signed-in user', async () => {
    // Imported after the reset so that the reporter reads the same session module that is set
    // here; a static import would change another copy.
    const { setAuthSession } = await import('@/platform/auth-session')
    const { reportSensitiveInputHit } = await import('./report-sensitive-input-hit')
    const report = (text: string) => reportSensitiveInputHit({ hitType: 'block', context: 'send', text })

    report('signed out')
    await vi.runAllTimersAsync()
    setAuthSession({ accessToken: 'token', userId: 'u1' } as Parameters<typeof setAuthSession>[0])
    // Dropped although somebody is signed in by now: the first try was remembered before the
    // session was looked at, and no three seconds have passed.
    report('signed out')
    report('a')
    report(' a ')
    report('b'.repeat(9_000))
    // Sent again, because the long text in between has replaced the remembered hit. The ' a '
    // above was dropped, as it is trimmed to the same key.
    report('a')
    expect(fetched).not.toHaveBeenCalled()
    await vi.runAllTimersAsync()
    expect(sentTexts()).toEqual(['a', 'b'.repeat(8_000), 'a'])
    // At exactly 3,000 ms the wait is over, since only a smaller difference counts as a repeat.
    vi.advanceTimersByTime(3_000)
    report('a')
    await vi.runAllTimersAsync()
    expect(fetched).toHaveBeenCalledTimes(4)
    setAuthSession(null)
  })
})
