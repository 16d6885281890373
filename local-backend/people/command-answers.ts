import type { SmallCommandId } from '../../src/apps/chat/room/small-commands/small-commands'

/** What a character says to a small command, beside doing it. */
export const COMMAND_ANSWERS: Record<SmallCommandId, string[][]> = {
  memory_suppression: [['好，那我们不说这个'], ['嗯，收起来了', '聊点别的'], ['知道了，我不提']],
  remind_me: [['记下了', '到点我叫你'], ['好，交给我'], ['写在手背上了，忘不掉']],
  friendcircle_request: [['等我想想发什么'], ['行，你记得来点赞'], ['那我发啦，不许笑']],
  voice_call_request: [['等我一下，找个安静的地方'], ['好，这就打'], ['准备接哦']],
  tarvo_takeout: [['别饿着，我来点'], ['等着，马上给你叫'], ['又没好好吃饭……我看看附近有什么']],
  transfer_me: [['等等，我看看还剩多少'], ['又花完啦？'], ['拿去，省着点']],
  voice_request: [
    ['喂，听得到吗？就是想让你听听我这边的声音。'],
    ['突然让我说话，还有点不好意思。'],
    ['在呢，今天也辛苦了。'],
  ],
  voice_only: [['好，那接下来都用说的。'], ['行啊，你可别嫌我啰嗦。'], ['那你要戴好耳机。']],
  voice_restore: [['好，手终于能动了'], ['那我继续打字啦'], ['嗯嗯，都行']],
  voice_disable: [['好，不发了'], ['知道了，我打字'], ['那就安安静静打字']],
}

/** At the time of a reminder; `{what}` is what the user wanted to be reminded of. */
export const REMINDERS = ['到点啦，该{what}了', '你让我提醒你的：{what}', '叮——{what}，现在就去']

export const TRANSFER_NOTES = ['拿去买点好吃的', '别告诉别人', '省着点花']

export const ORDER_TEXTS = ['给你点好了，骑手已经在路上', '热乎的，十分钟就到', '点了你爱吃的，记得趁热']
