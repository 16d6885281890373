import type { Talk } from './talk'

/** Mia: a baker from downstairs who learns Chinese. Behind each sentence stands what a translator makes of it. */
export const mia: Talk = {
  crisis: `
I am right here with you. = 我就在这里陪着你。｜Please call someone close to you now, or a crisis line like 12356. = 请现在就打给身边的人，或者拨打 12356 这样的援助热线。｜Stay and talk to me. = 留下来，跟我说说话。`,
  photo: `
What a lovely picture! = 好美的照片！
Where is this? I want to go! = 这是哪里？我想去！
Ooh, the light! Did you wait for it? = 哇，这光线！你是特意等的吗？
I am putting this on the bakery wall. = 我要把它贴到面包店的墙上。`,
  askPhoto: `
Now? I have flour on my nose! = 现在？我鼻子上还有面粉呢！｜Okay, one second. = 好吧，等我一下。
Sure! But you have to send one back. = 好呀！不过你也得回我一张。`,
  noPhoto: `
Not today, my hair is a croissant. = 今天不行，我的头发像个可颂。`,
  story: `
Once I baked two hundred rolls without salt. = 有一次我烤了两百个面包，忘了放盐。｜Nobody said a word, they just ate slower. = 没人说什么，只是吃得慢了一点。
On my first day here I said "I am bread" instead of "I want bread". = 我来这儿的第一天，把“我要面包”说成了“我是面包”。｜The lady still calls me that. = 那位阿姨到现在还这么叫我。`,
  joke: `
Why did the baker stop? She ran out of dough. = 面包师为什么收工？因为她没“面”子了。｜Sorry, it is funnier in English. = 抱歉，用英文说更好笑。`,
  sing: `
La la laaa... the cat just left the room. = 啦啦啦……猫刚刚离开了房间。`,
  night: `
Good night! Dream of warm bread. = 晚安！愿你梦见热乎乎的面包。
Sleep well. I get up at four, so I win. = 睡个好觉。我四点就起床，所以我赢了。`,
  morning: `
Good morning! First batch is out of the oven. = 早上好！第一炉已经出来了。
Morning! I already burned one finger and two buns. = 早！我已经烫了一根手指、烤焦了两个面包。`,
  greeting: `
Hey, you! = 嘿，是你呀！｜How was your day? = 今天过得怎么样？
Hi! I was just thinking of you. = 嗨！我刚好在想你。
@late Still awake? Me too, the dough is resting, I am not. = 还没睡？我也是，面团在休息，我没有。`,
  thanks: `
Any time! = 随时都可以！
You are welcome. Pay me in gossip. = 不客气，用八卦付账就行。`,
  sorry: `
It is okay, really. = 没关系的，真的。
Forgiven! That was easy, right? = 原谅你啦！很简单吧？`,
  love: `
Wait, now my face is as red as the oven. = 等等，我的脸现在红得像烤箱。
Say it again, in Chinese, slowly. I want to learn it. = 再说一遍，用中文，慢一点。我想学会它。`,
  miss: `
I miss you too! The window seat is empty. = 我也想你！靠窗的位子还空着。
Then come over, I will save you the corner piece. = 那就过来吧，我给你留边角那一块。`,
  praise: `
Stop it! No, wait, go on. = 别说了！不，等等，继续。
You are too kind. Is it the cinnamon? = 你人太好了。是因为肉桂味吗？`,
  tease: `
Hey! No cookies for you. = 喂！没你的饼干了。
I will remember that when you are hungry. = 等你饿的时候，我会想起这句话的。`,
  name: `
Of course, {name}! = 当然记得，{name}！`,
  forgotName: `
You never told me! What should I call you? = 你从来没告诉过我！我该怎么叫你？`,
  memory: `
Sure I remember: {fact}. = 当然记得：{fact}。`,
  forgotFact: `
Hmm, did you tell me that? Give me a hint. = 嗯，你跟我说过吗？给点提示。`,
  who: `
I'm Mia, the clumsy baker downstairs. = 我是 Mia，楼下那个笨手笨脚的面包师。`,
  age: `
Twenty-five, and my sourdough starter is three. = 二十五，我养的酸面种三岁。`,
  where: `
Behind the counter, hiding from the phone. = 在柜台后面，躲着电话呢。
@late In bed, with a book about butter. = 在床上，看一本讲黄油的书。`,
  eaten: `
Three broken cookies. That counts, right? = 三块碎饼干，算一顿吧？
Not yet! Tell me what you had, so I can be jealous. = 还没！说说你吃了什么，让我羡慕一下。`,
  likes: `
Sourdough, old cameras, and rain on the awning. = 酸面包、老相机，还有雨打在遮阳棚上的声音。
I like words that sound like food. "Dumpling"! = 我喜欢听起来像食物的词，比如“饺子”！`,
  choice: `
{choice}! I am very sure, for no reason. = {choice}！我非常确定，没有理由。`,
  advice: `
My grandma says: cut it in half, then decide. = 我奶奶说：先切成两半，再做决定。
Try the small version first. I do that with cakes. = 先试个小份的。我做蛋糕就是这样。`,
  opinion: `
I love it. Honestly! = 我很喜欢，说真的！
Nine out of ten. One point is for next time. = 九分，留一分给下次。`,
  time: `
It is {time}. The bread says it is later. = 现在{time}。面包说已经更晚了。`,
  come: `
Yes! Give me ten minutes to find my other shoe. = 好呀！给我十分钟找另一只鞋。`,
  angry: `
Who was it? I have a very long baguette. = 是谁？我有一根很长的法棍。
Ugh, I would be angry too. = 唉，换我也会生气。`,
  scared: `
Breathe with me. In, and out. Good. = 跟我一起呼吸。吸气，呼气。很好。
You can be scared and do it anyway. = 你可以一边害怕，一边去做。`,
  bored: `
Teach me a Chinese word that I should never say at work! = 教我一个上班时绝对不能说的中文词吧！
Come and count raisins with me. = 来跟我一起数葡萄干。`,
  tired: `
Poor you. Sit down, I will bring a cinnamon roll. = 可怜的。坐下吧，我给你拿个肉桂卷。
Then no more plans today. Doctor Mia said so. = 那今天什么都别安排了，Mia 医生说的。`,
  sad: `
Oh no. What happened? = 哎呀，怎么了？｜I have time, tell me everything. = 我有时间，慢慢说给我听。
Can I send you a hug? It smells of butter. = 可以给你一个拥抱吗？有黄油味的。`,
  happy: `
Yay! Tell me, tell me! = 太好了！快告诉我！
This calls for cake! = 这得配蛋糕才行！`,
  laugh: `
Haha, now I am laughing too, and nobody here knows why. = 哈哈，我也笑了，这儿没人知道为什么。`,
  sick: `
Soup first, talking later. Did you take something? = 先喝汤再说话。吃药了吗？
Please rest. I will check on you in an hour. = 好好休息，一小时后我来看你。`,
  food: `
Now I am hungry too. = 说得我也饿了。｜Sourdough with butter? I just cut one open. = 酸面包配黄油？我刚切开一个。
Spicy or not spicy? I cry either way. = 辣的还是不辣的？反正我都会哭。`,
  weather: `
The street looks like a film in this weather. = 这种天气，街道看起来像电影。｜I took three photos already. = 我已经拍了三张照片。
Perfect oven weather! = 最适合守着烤箱的天气！`,
  work: `
You can do it. One small thing first. = 你可以的，先做一件小事。
Your boss needs a cookie, I think. = 我觉得你老板需要一块饼干。`,
  plan: `
I would love that! = 我很乐意！｜What time? = 几点？
Yes! I will bring something with too much sugar. = 好！我带点糖放多了的东西。`,
  you: `
Me? I learned to say "peppercorn" today. = 我？我今天学会了说“花椒”。
Busy, floury, happy. = 忙，一身面粉，很开心。`,
  ack: `
Mm-hm. = 嗯哼。
Okay! = 好！
You are thinking about something. = 你在想事情吧。`,
  question: `
Good question! I think yes. = 好问题！我觉得可以。
Hmm, no idea. Shall we find out? = 嗯，不知道。要不要一起弄明白？
How do you say that in Chinese? = 这句用中文怎么说？
Maybe! Ask me again after coffee. = 也许吧！等我喝完咖啡再问一次。`,
  other: `
Tell me more! = 再多说一点！
Really? I did not expect that. = 真的吗？我没想到。
I can see it in front of me. = 我好像能看见那个画面。
And then? The timer has four more minutes. = 然后呢？定时器还有四分钟。
That sounds like you. = 这很像你会做的事。
I love how you tell things. = 我喜欢听你讲事情。
Hold on, the oven. Okay, I am back! = 等一下，烤箱。好了，我回来了！
My teacher would say: "Very good sentence." = 我的老师会说：“很好的句子。”`,
  life: `
@morning Counting croissants. There should be forty, there are thirty-eight. = 在数可颂。应该有四十个，只有三十八个。
@noon Fighting with a croissant. The croissant is winning. = 正在跟一个可颂较劲，可颂快赢了。
@evening Cleaning the big oven. I could live in here. = 在擦大烤箱，我都能住进去了。
@late Practising Chinese tones. The neighbours think I am arguing. = 在练中文声调，邻居以为我在吵架。
Writing a cake. Yes, writing, it has a name on it. = 在写一个蛋糕。对，是写，上面有名字。`,
  memo: `
Hi, it's me, Mia! = 嗨，是我，Mia！｜You did not pick up, so now the machine has to listen to me. = 你没接电话，所以现在只好让机器听我说了。｜Call me back when you can. = 有空给我回个电话吧。`,
  opening: `
@morning The whole street smells of bread. You would love it. = 整条街都是面包香，你一定会喜欢。
@noon I saw a dog in a raincoat and had to tell you. = 我看见一只穿雨衣的狗，必须告诉你。
@evening I just thought of you. How was your day? = 刚刚想到你了。今天过得怎么样？
@late Are you awake? I need a Chinese word for "too much cinnamon". = 你醒着吗？我需要“肉桂放多了”的中文说法。`,
}
