/**
 * Holds the fixed texts of an assistant: answers chosen by a pattern, answers without one, and
 * short talks in pairs of question and answer. Answers are functions because some of them work the
 * friend's name or words into the text, while others ignore both. Patterns can overlap, so their
 * order matters: a question with both 怎么回 and 什么意思 fits the first two, and the one about replying
 * wins. No pattern catches everything, so a search may find nothing.
 */
interface Asked {
  /** The friend who wrote last, and what. */
  friend: string
  said: string
}

/** What the assistant answers; the first that fits. */
export const ANSWERS: { about: RegExp; answer: (asked: Asked) => string }[] = [
  {
    about: /回一句|怎么回|帮我回/,
    answer: ({ friend, said }) =>
      `[thought]${friend}刚才说“${said}”。语气不急，不需要讲道理，接住情绪再抛一个小问题就好。[/thought]可以从这三句里挑：\n\n1. **轻松一点**：被你发现了，我正想找你呢。\n2. **认真一点**：我看到了，想了一下才回你。\n3. **往下聊**：后来呢？我想听完整的。`,
  },
  {
    about: /心思|怎么想|什么意思|猜/,
    answer: ({ friend, said }) =>
      `[thought]只有一句“${said}”，证据不多。先分清看得见的和猜的。[/thought]看得见的：${friend}主动开了口，还留了话头。\n\n我猜的：**想继续聊，但不想显得太主动。**\n\n别替对方下结论，问一句“你那边怎么样”，比猜更快。`,
  },
  {
    about: /招呼|开场|话题|聊什么/,
    answer: ({ friend }) =>
      `给${friend}的三个开头：\n\n- 今天路上看到一样东西，第一个想到你。\n- 问你一个不重要但我很想知道的问题。\n- 你上次说的那件事，后来怎么样了？`,
  },
  {
    about: /网页|html|代码|做一个|画/i,
    // The whole page sits on one line in a fenced block; its single quotes are escaped because the
    // string uses them too.
    answer: () =>
      '做了一个会呼吸的小圆，点一下换颜色：\n```html\n<style>body{margin:0;display:grid;place-items:center;height:100vh;background:#faf8f4}button{width:140px;height:140px;border:0;border-radius:50%;background:#fee500;animation:b 3s infinite alternate ease-in-out}@keyframes b{to{transform:scale(1.25)}}</style><button onclick="this.style.background=\'hsl(\'+Math.random()*360+\',80%,75%)\'" aria-label="圆"></button>\n```\n想让它慢一点，就把 `3s` 改大。',
  },
  {
    about: /累|难过|烦|睡不着|焦虑|压力/,
    answer: () =>
      '听起来今天不轻松。先不用解决它。\n\n把脚放平，慢慢呼气，比吸气长一点。三次之后告诉我：此刻最重的那一件，是什么？',
  },
]

/**
 * These name no friend and quote nothing, so they need no Asked.
 */
export const OTHER_ANSWERS = [
  '[thought]问题不大，先给结论，再给下一步。[/thought]我的建议：先做最小的那一步，做完再看。要我帮你把它写出来吗？',
  '换个角度看：如果是朋友问你同样的事，你会怎么说？把那句话留给自己。',
  '可以再多告诉我一点吗？比如是和谁、什么时候、你希望的结果是什么。',
]

/** What characters ask when nobody looks, and what they are told. */
export const SECRET_TALKS: [question: string, answer: string][][] = [
  [
    ['怎么让一个人多睡一会儿，又不显得我管太多？', '说你自己的感受就好：“你睡够了，我会比较放心。”'],
    ['好。那早餐要不要顺便带一份？', '带。多带一份不用解释。'],
  ],
  [
    ['TA 今天回消息比平时慢，是不是我说错话了？', '更可能只是忙。先别补三条，等一等。'],
    ['……我已经补了两条了', '那就停在两条。第三条留到见面说。'],
  ],
  [
    ['周末约人，选哪里比较不刻意？', '选一个你本来就要去的地方，然后说“顺路”。'],
    ['其实一点都不顺路', '这个不用告诉 TA。'],
  ],
]
