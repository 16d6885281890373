/** Calls for help in English and in letters without tones; the Chinese ones are patterns. */
export const CRISIS_PHRASES = `
woxiangzisha.woyaozisha.woxiangsi.haoxiangsi.buxianghuole.wohuobuxiaqule.woxiangzican.kill myself.
killing myself.i want to die.i wanna die.just want to die.i want to be dead.
dont want to live anymore.don’t want to live anymore.dont want to be alive.don’t want to be alive.
want to end it all.wanna end it all.end my life.ending my life.take my own life.taking my own life.i am suicidal.im suicidal.
i’m suicidal.feeling suicidal.want to hurt myself.wanna hurt myself.want to cut myself.
want to harm myself.everyone is better off without me.would be better off without me.better off dead
`
