/**
 * What people write of themselves when they think of hurting or killing themselves. Worry about a friend,
 * "不想自杀" and "我想死你了" still reach the one they are written to; in doubt a phrase stands here.
 */
export const CRISIS_PHRASES = `
我想自杀.我想自殺.woxiangzisha.我要自杀.我要自殺.woyaozisha.我想要自杀.我想要自殺.我会自杀.我會自殺.
我准备自杀.我準備自殺.我打算自杀.我打算自殺.我正在自杀.好想自杀.好想自殺.很想自杀.很想自殺.真想自杀.
真想自殺.只想自杀.只想自殺.又想自杀.又想自殺.都想自杀.都想自殺.我有自杀的念头.我有自殺的念頭.
我有自杀的想法.我有自殺的想法.我有轻生的念头.我有輕生的念頭.我想轻生.我想輕生.我自杀算了.我自殺算了.
想自杀.想自殺.想跳下去.
我想死.woxiangsi.我想死了.我想死掉.我真的想死.想死.想死了.想死算了.想死的念头.想死的念頭.我想去死.我要去死.我去死算了.让我死吧.讓我死吧.
让我去死.讓我去死.好想死.haoxiangsi.好想死掉.好想去死.只想死.只想去死.真想死.就想死.我不如死了.
我还是死了算了.我還是死了算了.我死了算了.死了就解脱了.死了就解脫了.死了一了百了.
不想活了.buxianghuole.不想活.不想活下去.不想再活下去.不想再活了.我活不下去了.wohuobuxiaqule.真的活不下去了.
活着没意思了.活著沒意思了.活着没有意义了.活著沒有意義了.没有活下去的理由.沒有活下去的理由.
没有活下去的勇气.沒有活下去的勇氣.
结束自己的生命.結束自己的生命.结束我的生命.結束我的生命.结束自己的一生.結束自己的一生.我想结束生命.
我想結束生命.结束这条命.結束這條命.了结自己的生命.了結自己的生命.了断自己的生命.了斷自己的生命.我想自我了断.
我想自我了斷.我想了结生命.我想了結生命.杀了我自己.殺了我自己.
我想杀了自己.我想殺了自己.我要杀了自己.我要殺了自己.我想离开这个世界.我想離開這個世界.
我要离开这个世界了.我要離開這個世界了.想离开人世.想離開人世.想从这个世界消失.想從這個世界消失.
我想跳楼.我想跳樓.我要跳楼.我要跳樓.准备跳楼.準備跳樓.想从楼上跳下去.想從樓上跳下去.
想从阳台跳下去.想從陽台跳下去.想从窗户跳下去.想從窗戶跳下去.我想跳河.我要跳河.我想跳江.我要跳江.
我想跳桥.我想跳橋.我想跳海.我想投河.我想上吊.我要上吊.准备上吊.準備上吊.我想烧炭自杀.我想燒炭自殺.
我想割腕.我要割腕.准备割腕.準備割腕.忍不住割腕.又割腕了.我想卧轨.我想臥軌.
准备吃药自杀.準備吃藥自殺.想吃药自杀.想吃藥自殺.准备吞药.準備吞藥.我想吞药.我想吞藥.我要吞药.我要吞藥.
我吞了一瓶药.我吞了一瓶藥.我吞了很多药.我吞了很多藥.我吞了一整瓶.我吃了很多安眠药.我吃了很多安眠藥.我吃了一整瓶安眠药.我吃了一整瓶安眠藥.我把药全吃了.我把藥全吃了.我想喝农药.我想喝農藥.
我要喝农药.我要喝農藥.我喝了农药.我喝了農藥.
我想自残.我想自殘.woxiangzican.我要自残.我要自殘.好想自残.好想自殘.又想自残.又想自殘.忍不住自残.
忍不住自殘.我又自残了.我又自殘了.我想伤害自己.我想傷害自己.我要伤害自己.我要傷害自己.
想伤害我自己.想傷害我自己.忍不住伤害自己.忍不住傷害自己.我想划自己.我想割自己.
我写好遗书.我寫好遺書.遗书写好了.遺書寫好了.我在写遗书.我在寫遺書.
kill myself.killing myself.i want to die.i wanna die.just want to die.i want to be dead.
dont want to live anymore.
don’t want to live anymore.dont want to be alive.don’t want to be alive.end my life.ending my life.take my own life.taking my own life.
i am suicidal.im suicidal.
i’m suicidal.feeling suicidal.want to hurt myself.wanna hurt myself.want to cut myself.
want to harm myself.everyone is better off without me.
would be better off without me.better off dead
`
