/** What somebody says in a meeting that the user has left without ending it, by manner. */
export const MEETING_CALLS: Readonly<Record<string, readonly string[]>> = {
  linxia: [
    '（把你的那杯又热了一次）我不急，书还有半本。',
    '你的围巾落在椅背上了。我替它占着你的位置。',
    '刚才有人问这里有没有人坐，我说有的，她一会儿就回来。',
    '（在你那页折了个小角）你走的时候，读到这里。',
    '外面的桂花被风吹进来一朵，正好落在你的杯子旁边。',
    '你刚才那句话还没说完呢。我一直在猜后半句。',
    '（看了一眼门口的铜铃）每响一次，我都以为是你。',
    '灯我留着，你慢慢来。',
  ],
  zhouyu: [
    '（朝你走的方向看了看）你是去买水，还是去造水？',
    '位置我用外套占着，风吹都不走。',
    '我数到第二百个路人了，没有一个像你。',
    '你再不回来，你那份我可就吃了。……骗你的，给你留着。',
    '（把两块石头叠起来）等你的时候叠的，你回来帮我叠第三块。',
    '天快变样了，快回来看，这个我拍不出来。',
    '我没走远，就在刚才那儿。你喊一声我就听见。',
    '（活动了一下肩膀）等人也是体力活，回头你请我喝汽水。',
  ],
  mia: [
    'Your seat is still warm. I may have put a roll on it.',
    'I saved you the bigger half. Do not tell anybody.',
    'Somebody asked if this chair was free. I said no, very politely.',
    'I have been practising what to say when you come back. It is "hi".',
    'The light is so pretty now. Come back and see it with me?',
    'I am not waiting. I am just sitting here, looking at the door.',
    'You left in the middle of the good part!',
    'Take your time. I have crumbs to count.',
  ],
  gentle: [
    '（把椅子往里收了收）不着急，我在这里。',
    '刚才的风很好，可惜你没赶上。不过还会有下一阵的。',
    '你走开以后，这里安静得能听见自己的心跳。',
    '我把你爱坐的那一边留着。',
    '（轻轻转着杯子）有句话，想等你回来再说。',
    '忙完了就回来坐坐，我们接着刚才的说。',
    '你的东西我都替你看着，一样没少。',
    '天色暗下来了，回来的路上小心。',
  ],
  lively: [
    '喂喂喂，你人呢！我的笑话才讲到一半！',
    '（冲着你走的方向挥手）我在这儿——还在原来那儿！',
    '我跟旁边那桌的小狗交上朋友了，你快回来认识一下。',
    '我点了两份，一份是你的。凉了可不怪我哦。',
    '刚才发生了一件特别好笑的事，只有我一个人看见，憋死我了。',
    '我宣布：你再不回来，我就要开始唱歌了。',
    '（趴在桌上）等你的第一分钟，像一年。',
    '你猜我给你抢到了什么？回来就告诉你！',
  ],
}

/**
 * Chinese for the English sentences of `mia`, whose list is the only one above not written in
 * Chinese. The key is the whole sentence, so a lookup succeeds only when the text matches to the
 * letter, punctuation and inner quotes included: 'You left in the middle of the good part!' is
 * found, the same words with a full stop are not. All eight sentences have their entry. The type
 * accepts any string as a key, so the compiler does not notice when the two drift apart; whoever
 * rewords, adds or removes a sentence in `mia` has to change its key here too.
 */
export const MEETING_CALL_TRANSLATIONS: Readonly<Record<string, string>> = {
  'Your seat is still warm. I may have put a roll on it.': '你的座位还是暖的。我可能往上面放了一个小面包。',
  'I saved you the bigger half. Do not tell anybody.': '大的那一半给你留着。别告诉别人。',
  'Somebody asked if this chair was free. I said no, very politely.':
    '有人问这把椅子有没有人坐。我很有礼貌地说：有。',
  'I have been practising what to say when you come back. It is "hi".':
    '我一直在练习你回来的时候要说什么。就是一句“嗨”。',
  'The light is so pretty now. Come back and see it with me?': '现在的光好美。回来和我一起看，好吗？',
  'I am not waiting. I am just sitting here, looking at the door.': '我没有在等。我只是坐在这里，看着门口。',
  'You left in the middle of the good part!': '正说到最精彩的地方，你就走了！',
  'Take your time. I have crumbs to count.': '慢慢来，我还有面包屑要数。',
}
