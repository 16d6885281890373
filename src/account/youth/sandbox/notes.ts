/*
 * Holds the short notes of the mailbox and the text of the lesson card as fixed data.
 */
import type { YouthSandboxNote } from './sandbox-types'

/**
 * openNote looks a note up by id and takes the first match, so ids must be unique.
 */
export const YOUTH_SANDBOX_NOTES: readonly YouthSandboxNote[] = [
  {
    id: 'spring',
    title: '春天已在路上',
    preview: '今天上学的路上，少看一眼手机。',
    body: [
      '树枝上的小芽，是从最冷的那几天开始长的。',
      '你也许看不出自己今天和昨天有什么不同。',
      '没关系，春天也不是一天到的。',
    ],
  },
  {
    id: 'window',
    title: '把窗户打开吧',
    preview: '写作业累了，就看看远处。',
    body: [
      '找一棵最远的树，数一数它有几根大枝。',
      '数完了，眼睛歇过来了，肩膀也松了。',
      '不想一个人待着的时候，就去和家里人说说话。',
    ],
  },
]

/** What the first story comes down to. */
export const YOUTH_SANDBOX_LESSON = {
  heading: '先磨刀，再砍柴',
  line: '准备的时间不会白费，它会在后面还给你。',
}
