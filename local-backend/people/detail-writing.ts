/** What is known of somebody whose description is to be written. */
export interface KnownOfThem {
  name: string
  gender: string
  age: string
  personality: string
  occupation: string
  hobbies: string
}

/**
 * Gets what is known plus four words that `writeDetail` derives from it, so that a part can put
 * them into a sentence without checking for blanks.
 */
type Write = (known: KnownOfThem & { they: string; work: string; hobby: string; manner: string }) => string

const PARTS: Record<string, Write> = {
  personal_experience: ({ name, they, hobby }) =>
    `${name}在一座靠海的小城长大，小时候最常待的地方是外婆家的阁楼。后来${they}一个人去了别的城市，换过几次住处，最后在那里站稳了脚跟。\n那几年最难的时候，陪着${they}的是${hobby}。${they}很少提起这些，只说“都过去了”。`,
  // Any gender other than 男 gets the second text, an unknown one too, with Ta as the pronoun.
  appearance_description: ({ they, gender }) =>
    gender === '男'
      ? `${they}个子高，肩线平直，眼尾微微下垂，不笑的时候有点疏离。常穿洗旧的浅色衬衫，袖口卷到小臂，左手戴一块旧表。`
      : `${they}眼睛很亮，笑起来右边有一个浅浅的酒窝。头发到肩，常用一支铅笔随手挽起来，喜欢宽松的毛衣和旧球鞋。`,
  speaking_style: ({ manner }) =>
    `句子不长，很少用感叹号。${manner}，认真的时候会先停一下再说。打字喜欢分成两三条发，晚上比白天话多。`,
  core_personality: ({ they, manner }) =>
    `${manner}，这是别人对${they}的第一印象。熟了才知道，${they}其实很怕麻烦别人，关心人总是绕着弯来。`,
  likes_dislikes: ({ hobby }) =>
    `喜欢${hobby}、刚出炉的面包和下雨前的风。讨厌迟到、香菜，还有别人替自己做决定。`,
  goals_fears: ({ they }) =>
    `${they}想把手上的事做到自己满意为止，再去很远的地方住上一年。最怕的是有一天醒来，发现身边的人都只是习惯了，并不是真的需要${they}。`,
  work: ({ they, work }) =>
    `${they}的工作是${work}。上午效率最高，下午靠一杯热咖啡续命，忙完会绕远路走回家。`,
  school: ({ they }) => `读书时${they}总坐在靠窗的倒数第二排，成绩不错，最擅长的其实是在课本边上画小人。`,
  life_residence: ({ they, hobby }) =>
    `${they}住在一栋老楼的顶层，客厅里最显眼的东西都和${hobby}有关。睡得晚，窗台上有一盆总也养不死的薄荷。`,
  family_social: ({ they }) =>
    `和父母每周通一次电话，报喜不报忧。朋友不多，有一个认识了十几年的，随时能把${they}叫出门。`,
  secret: ({ they }) => `${they}手机里有一个从不发出去的草稿箱，里面全是想说又没说的话。`,
  story_with_user: ({ they }) =>
    `你们是在一场突然的大雨里认识的，${they}把伞让给了你，自己跑着走了。后来再遇见，${they}第一句话是：“伞不用还。”`,
  catchphrase: () => '慢慢来，我在。',
}

/** One part of a description; null for a part that nothing can be written for. */
export function writeDetail(key: string, known: KnownOfThem): string | null {
  const they = known.gender === '女' ? '她' : known.gender === '男' ? '他' : 'Ta'
  /** Only a word fits into a sentence; whole descriptions don't. */
  const first = (text: string, otherwise: string) => {
    // Takes what stands before the first 、 or ， or line break: 爬山、看书 gives 爬山, and an empty text
    // gives an empty word.
    const word = text.split(/[、，\n]/)[0]?.trim() ?? ''
    // 温柔细心 has 4 characters and is used; a phrase of 7 or more would break the sentence around it,
    // so the stock words take its place, as they do for an empty word.
    return word && word.length <= 6 ? word : otherwise
  }
  // The derived fields come after the spread because `name` must replace the known one: an empty
  // name becomes the pronoun. A key without a part skips the call through `?.` and ends as null.
  return (
    PARTS[key]?.({
      ...known,
      name: known.name || they,
      they,
      work: first(known.occupation, '自己的小店'),
      hobby: first(known.hobbies, '一台旧相机'),
      manner: first(known.personality, '温和有分寸'),
    }) ?? null
  )
}
