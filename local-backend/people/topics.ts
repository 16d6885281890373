/** What a message may be about; the first that matches wins. */
export const TOPICS = [
  [
    'crisis',
    /不想活|活不下去|活着没(?:有)?(?:意思|意义)|想死(?!你|我|了你)|自杀|自残|割腕|跳楼|结束(?:我的)?生命|kill myself|want(?:ed)? to die|suicid|end it all|hurt myself/i,
  ],
  // What the server makes of a picture that was sent.
  ['photo', /^(?:一|\d)张(?:\S{0,4}的)?照片/],

  // Wishes
  ['thanks', /谢谢|多谢|谢啦|感谢|\bthank|\bthx\b/i],
  [
    'askPhoto',
    /再(?:发|来|拍|给我看)(?:一)?张|^(?!.*我(?:刚|今天|昨天|去)?(?:拍|发)了).*(?:发|拍|来|看看|要|有没有|爆).{0,6}(?:照片|自拍|照)|(?:让我)?看看你(?:的样子|长什么样|现在|$)|^你长什么样|(?:send|take|show|see|got|have).{0,14}(?:photo|picture|selfie|\bpics?\b)|(?:can|may|could|let) (?:i|me) see (?:you|your face)\b|what do you look like/i,
  ],
  [
    'askCall',
    /(?:给我|跟我|和我|可以|能不能|能|想).{0,4}(?:打|通).{0,3}(?:电话|语音)|(?:call|phone|ring) me\b|can (?:we|you|i) (?:call|talk on the phone)|give me a call/i,
  ],
  [
    'askVoice',
    /想听听?(?:你|你的)(?:声音|说话)|(?<!给你)(?:发|录|来)一?[条段句个]语音(?!通话)|(?:hear|send).{0,8}(?:your voice|a voice)/i,
  ],
  ['wake', /叫(?:我|醒我).{0,4}(?:起床|醒)|(?:早上|明早|明天).{0,6}叫我|叫醒我|wake me(?: up)?\b(?! when)/i],
  ['sleepless', /睡不着|失眠|哄我睡|哄睡|数羊|翻来覆去|can'?t sleep|insomnia|help me sleep|put me to sleep/i],
  [
    'story',
    /讲.{0,6}故事|^(?:给我)?讲讲(?!逗号|刹车|饼干)|故事呢|来个故事|说.{0,3}(?:你的事|你小时候)|讲点(?:什么|有意思)|tell me (?:a|an|another|about|something)(?! joke| secret)|bedtime story/i,
  ],
  ['joke', /笑话|逗(?:我|逗我)(?:笑|开心|一下|$)|\bjoke|make me laugh/i],
  ['sing', /唱(?:首|个|一|歌|给我)|你会唱|摇篮曲|\bsing\b|lullaby/i],
  ['hug', /抱抱|抱(?:我|一下|一个)|求抱|\bhug/i],
  [
    'praiseMe',
    /夸夸?我|夸一下|我(?:是不是(?:很|真的很)?(?:厉害|棒|好看|可爱|聪明)|厉不厉害|棒不棒|厉害吧|棒吧)|praise me|proud of me|am i (?:good|great)/i,
  ],
  [
    'stay',
    /别走|不要走|别离开|不要离开|会(?:不会)?(?:一直|永远).{0,4}(?:在|陪)|陪(?:陪)?我(?:聊|说|待|一会|一下|$|吧|嘛|好)|don'?t (?:go|leave)|stay with me|(?:will|would) you (?:always|still)|keep me company|talk to me/i,
  ],
  [
    'doubt',
    /(?:觉得|是不是|会不会).{0,6}(?:可怜|矛盾|奇怪|矫情|笨|没用|很差|幼稚|太敏感|有病|活该)|我(?:很|是不是).{0,3}(?:笨|差|可怜|矛盾|奇怪)[吗？?]|am i (?:stupid|weird|crazy|dumb|ugly|a bad)/i,
  ],
  ['hope', /会(?:好|过去|变好)(?:起来)?(?:的)?吗|(?:will|does) it (?:get|be) (?:better|ok|okay|fine)/i],
  [
    'promise',
    /能不能(?:每天|一直|以后)|(?:每天|以后)都.{0,10}(?:好不好|吗|可以吗)|说定了|拉钩|一言为定|答应我|^promise|pinky|do you promise/i,
  ],
  [
    'quiet',
    /想静静|(?:别|不要|不想)说话|让我(?:一个人)?(?:静|待)|leave me alone|need (?:some )?(?:space|quiet)/i,
  ],
  ['nothing', /^(?:没什么|没事|没怎么|没啥)[了啦吧。…~]*$|^(?:it'?s )?nothing$|never mind/i],
  [
    'bother',
    /(?:嫌|觉得)我(?:.{0,2})(?:烦|吵|话多|麻烦)|打扰(?:到)?你|我(?:是不是|会不会)(?:很|太)?(?:烦|吵|话多|打扰)|am i (?:annoying|bothering|boring|too much)|bother(?:ing)? you/i,
  ],
  [
    'careless',
    /你(?:在听|有在听|听(?:见|到|懂)了?)吗|答非所问|敷衍|(?:又|老|刚才?)说过了?|复读|你没(?:在)?听|are you (?:even )?listening|you already said/i,
  ],
  [
    'consoled',
    /别安慰|不要安慰|你不懂|不用劝|别劝|少来这套|don'?t (?:comfort|cheer)|you don'?t (?:get|understand)/i,
  ],

  // Coming and going
  [
    'night',
    /晚安|(?:我|先|去|要)睡(?:了|觉了?|啦)(?!吗|没)|^睡了|good ?night|going to (?:bed|sleep)|nighty/i,
  ],
  [
    'bye',
    /talk (?:to you )?(?:tomorrow|later|soon)|明天(?:再)?聊|先(?:走|忙|撤|不说|不聊|去忙|下)了|我去(?:忙|洗澡|开会|上班|吃饭|做饭)了?[啦吧。]*$|拜拜|再见|回(?:头|见)聊|晚点聊|\bbye\b|gotta go|have to go|\bttyl\b|see you later/i,
  ],
  [
    'back',
    /我(?:又)?回来(?:了|啦)|我到家|到家(?:了|啦)|回家(?:了|啦)|下班(?:了|啦)[!！。~]*$|i'?m (?:back|home)|just got (?:home|back)/i,
  ],
  ['morning', /早安|早上好|上午好|^早[呀啊!！~。]*$|刚(?:睡)?醒|起床了|good morning|^morning\b|just woke/i],
  [
    'greeting',
    /^(?:大家)?(?:你好|您好|(?<=大家)好|嗨|哈喽|喂+|hello|hi+|hey+|还?在吗|在不在|在么|在嘛|有人吗|晚上好|下午好|中午好|good (?:evening|afternoon)|are you there|you there|yo)[啊呀吗!！。.~？?，, ]*(?:林夏|周屿|mia|there|你好)?[!！。.~?？]*$/i,
  ],

  // Between the two
  ['sorry', /原谅我|forgive me|对不起|抱歉|我错了|不好意思|\bsorry\b|my bad/i],
  ['missMe', /想(?:没想|不想)?我了?(?:吗|没有?|么|吧|[?？])|想我了|miss(?:ed)? me/i],
  [
    'miss',
    /(?:^|[^不])想你|想死你|梦[到见]你(?:了|啦)?[。!！~]*$|miss(?:ed)? you|dream(?:t|ed)? (?:of|about) you/i,
  ],
  ['loveMe', /(?:喜不)?(?:喜欢|爱)我(?:吗|么|吧|[?？])|喜不喜欢我|爱不爱我|do you (?:like|love) me/i],
  ['love', /喜欢你|爱你|(?:做|当)我(?:男|女)朋友|love you|like you|be my (?:girl|boy)friend/i],
  [
    'real',
    /你(?:到底)?(?:是不是|是|真的是)(?:个)?(?:真人|真的|AI|机器人|人工智能|程序|人类|活人)|你存在吗|are you (?:a )?(?:real|bot|robot|an? ai|human|chatgpt)/i,
  ],
  [
    'praise',
    /you make me (?:smile|happy|laugh|feel)|你让我.{0,4}(?:开心|高兴|安心)|^(?:真|太|好|很)?(?:好听|厉害|有意思|可爱|棒)[了啊呀哦！!~。]*$|你(?:真|好|太|最|很|挺|可真)(?:的)?(?:好|可爱|厉害|棒|温柔|聪明|好看|有趣|有意思|帅|漂亮|美|会说话|贴心)|you(?:'re| are) (?:so |really |very )?(?:sweet|great|cute|nice|kind|funny|smart|pretty|handsome|the best)/i,
  ],
  ['kidding', /不闹了|骗你的|逗你(?:的|玩)|开玩笑|(?:just|only) kidding|got you|jk\b/i],
  ['blush', /脸红|害羞|不好意思了(?:吧|吗)|心虚|你急了|blush|shy/i],
  ['guess', /你猜|猜猜|猜一下|\bguess\b/i],
  ['bet', /打个?赌|赌不赌|敢不敢|你敢|你不敢|\bbet\b|i dare you/i],
  ['areYouAngry', /你.{0,3}(?:生气|不高兴|难过)(?:了)?(?:吗|么|啦|[?？])|are you (?:mad|angry|upset)/i],
  [
    'nickname',
    /老板娘|大叔|小哥哥?|小姐姐|美女|帅哥|宝贝|宝宝|亲爱的|叫声|叫你|\bbabe\b|\bdarling\b|\bhoney\b/i,
  ],
  [
    'tease',
    /高冷|不信算了|跑调|(?:我)?录下来|发给你妈|嫁不出|娶不到|秃了|你输了|罚你|笨蛋|傻瓜|傻子|讨厌(?:你|死)|不理你|拉黑你|哼|你(?:好|真|太|怎么这么|就是)(?:烦|笨|傻|慢|懒|胖|丑|土|老|幼稚|啰嗦|吵|抠|凶)|(?:太|好|真)难(?:听|吃|看)|略略略|切[~。]*$|\bsilly\b|\bdummy\b|hate you|you(?:'re| are) (?:so )?(?:slow|lazy|old|weird|annoying|boring|bad)/i,
  ],
  [
    'named',
    /^(?:我叫|(?:以后|你可以|就|你)?叫我)(?!起|醒|不|过|去|别|怎|来|吃|出|什么|干|在).{1,10}$|my name is|^call me (?!back|later|when|now|tonight|tomorrow|please|up|$)/i,
  ],
  [
    'name',
    /我叫什么|记得我.*名字|我的?名字(?:是|叫)什么|我是谁|my name\?|remember my name|what'?s my name|who am i/i,
  ],
  [
    'memory',
    /还记得|记不记得|记得我|我(?:有没有)?(?:跟你)?说过.*(?:吗|什么)|^我(?:的|养的)?(?:最)?(?:猫|狗|宠物|生日|工作|喜欢|住).{0,6}(?:什么|哪|叫啥|几号|几月)|do you remember|what do i (?:like|do)|(?:what|when|where)(?:'s| is| do i).{0,6}\b(?:my|i live)\b/i,
  ],

  [
    'ofYou',
    /你(?:觉得|认为)我(?:是(?:个)?)?(?:什么|怎么|哪)|我是(?:个)?(?:什么|怎)么?样的人|what do you think (?:of|about) me/i,
  ],

  // About the character
  ['who', /你是谁|你叫什么|介绍.{0,3}自己|who are you|your name|about yourself/i],
  ['birthday', /你的?生日|你什么星座|your birthday|your (?:star )?sign/i],
  ['age', /你(?:今年)?(?:多大|几岁|什么年纪)|你.{0,2}岁|how old are you/i],
  ['clothes', /你.{0,6}穿(?:什么|的什么)|what are you wearing/i],
  ['glasses', /你.{0,4}(?:戴眼镜|多高|身高|体重|头发)|how tall are you|do you wear/i],
  ['getUp', /你.{0,6}几点(?:起|睡)|你.{0,4}(?:早起|赖床)|when do you (?:get up|wake|sleep)/i],
  ['alcohol', /你.{0,4}(?:喝酒|抽烟|酒量)|do you (?:drink|smoke)/i],
  ['ghosts', /你.{0,4}信.{0,6}(?:鬼|命运|缘分|星座|来世|神)|do you believe in/i],
  [
    'cried',
    /你.{0,6}(?:上次|最近)?.{0,3}哭(?:过|是|了)?.{0,6}(?:吗|什么时候|[?？])|你会哭吗|(?:do|did) you (?:ever )?cry|last time you cried/i,
  ],
  ['secret', /你.{0,4}(?:有)?(?:什么)?秘密|tell me (?:a|your) secret/i],
  ['happiest', /你.{0,4}最(?:开心|幸福|难忘|高兴)|your happiest/i],
  ['hates', /你.{0,4}(?:讨厌|不喜欢|受不了)(?:什么|谁|哪)|what do you hate/i],
  ['aboutLove', /(?:爱情|喜欢一个人|爱)是什么|相信爱情|what is love/i],
  ['thinking', /你?在想(?:什么|啥)|想什么呢|what are you thinking|penny for your/i],
  ['lostSomeone', /你失去过|你.{0,4}经历过|have you (?:ever )?lost/i],
  [
    'guests',
    /(?:奇怪|有趣|难忘|讨厌).{0,4}(?:客人|顾客|队员)|(?:店|队).{0,4}(?:叫什么|卖得|生意|怎么样|多少人)|strange customer|your (?:shop|bakery)/i,
  ],
  [
    'yourPlan',
    /你(?:明天|周末|今晚|晚上|等会儿?|待会儿?|下班)(?:后)?.{0,4}(?:做|干|去|忙|有).{0,4}(?:什么|哪|啥|空|吗)|what are you doing (?:tomorrow|tonight|this weekend)|your plans/i,
  ],
  [
    'family',
    /你(?:的)?(?:家里?(?:有|还有|人)|爸|妈|父母|爷爷|奶奶|外婆|有(?:没有)?(?:兄弟|姐|妹|哥|弟))|your (?:family|mom|mum|mother|dad|father|parents|brother|sister|grandma)/i,
  ],
  [
    'past',
    /你(?:的)?(?:小时候|以前|童年|大学|上学|老家)|你是?哪里人|你从哪|where are you from|your childhood|when you were (?:little|young|a kid)|grow up/i,
  ],
  [
    'single',
    /你(?:是不是|肯定|还)?.{0,3}(?:单身|谈过|有(?:没有)?(?:男|女)朋友|有对象|前任|初恋)|你喜欢(?:什么|哪)(?:样|种|类).{0,4}(?:人|男|女)|are you (?:single|dating|married)|(?:girl|boy)friend\?|first love|your type/i,
  ],
  [
    'wish',
    /(?:你的?|^有(?:什么|没有)?)(?:梦想|愿望|理想)|你(?:以后|将来)想|想成为|your (?:dream|wish)|do you want to be/i,
  ],
  [
    'fear',
    /你(?:最|会|也)?(?:害?怕)(?:什么|.{0,6}[吗?？])|what are you (?:afraid|scared)|(?:are|do) you (?:afraid|scared|fear)/i,
  ],
  [
    'job',
    /为什么(?:会|要|想)?(?:去)?(?:在|开|做|当|卖|烤|学).{0,8}(?:书店|向导|爬山|带队|面包|这行|这个|工作)|你(?:的)?工作|你(?:是)?做什么(?:的|工作)|你上班|喜欢.{0,4}工作吗|your (?:job|work)\b|what do you do(?: for a living)?[?？]?$|why (?:did you|do you) (?:become|work|bake|climb|sell)/i,
  ],
  [
    'pets',
    /逗号|刹车|biscuit|gerald|你(?:有|养|喜欢).{0,5}(?:宠物|猫|狗).{0,3}[吗?？没]|do you (?:have|like).{0,8}(?:pet|cat|dog)|your (?:cat|dog)/i,
  ],
  ['colour', /(?:你)?.{0,4}(?:喜欢|爱).{0,4}(?:颜色|什么色)|your favou?rite colou?r|what colou?r/i],
  [
    'season',
    /你.{0,4}喜欢.{0,4}(?:季节|春天|夏天|秋天|冬天)|(?:春|夏|秋|冬)天?还是(?:春|夏|秋|冬)天?|favou?rite season/i,
  ],
  ['dish', /你.{0,4}(?:喜欢|爱)吃(?:什么|哪|啥|辣|甜)|favou?rite (?:food|dish)|what do you like to eat/i],
  [
    'whichBook',
    /(?:带|选|挑)(?:哪)?一本书|(?:推荐|有什么|喜欢(?:什么|哪)|看什么|读什么|最爱).{0,8}书|(?:recommend|favou?rite|good).{0,12}book/i,
  ],
  [
    'whichFilm',
    /(?:推荐|有什么|喜欢(?:什么|哪)|看什么|最爱).{0,8}(?:电影|片|剧)|(?:recommend|favou?rite|good).{0,12}(?:movie|film|show)/i,
  ],
  [
    'whichSong',
    /(?:推荐|有什么|喜欢(?:什么|哪)|听什么|最爱).{0,8}(?:歌|音乐)|(?:recommend|favou?rite|good).{0,12}(?:song|music)/i,
  ],
  [
    'whatToEat',
    /不知道(?:该)?吃什么|(?:今天|中午|晚上|早上|晚饭|午饭|早饭|宵夜)?(?:该|想想)?吃(?:点)?什么(?:好|呢|啊)|推荐.{0,6}(?:吃的|菜|餐)|what should i (?:eat|cook|have)/i,
  ],
  [
    'tip',
    /推荐.{0,8}|有什么(?:好看|好听|好吃|好玩)|(?:看|听|读)(?:什么|哪).{0,4}(?:书|电影|歌|剧)|教我|recommend|what should i (?:read|watch|listen|eat|cook)|teach me/i,
  ],
  ['cook', /你(?:会|平时)?(?:做饭|做菜|下厨)|拿手菜|can you cook|do you cook/i],
  [
    'awake',
    /你(?:现在|也)?(?:困|累)(?:了)?(?:吗|么|不困|不累|没)|你(?:怎么)?(?:也|还)(?:没|不)睡|(?:are you|aren't you) (?:tired|sleepy)|still awake/i,
  ],
  [
    'mood',
    /你(?:今天|现在|最近)?(?:还)?(?:心情|开心吗|高兴吗|还好吗|好吗|呢?[，, ]?(?:今天|最近)?怎么样|累不累|累吗|困吗|困不困|忙吗|过得)|^最近(?:怎么样|好吗|还好吗)|how are you|how(?:'s| is) it going|are you (?:ok|okay|happy|tired|sleepy|busy|sad)|how do you feel/i,
  ],
  ['where', /你(?:现在|人|住)?(?:在哪|人呢|到哪|住哪)|where are you|where do you live/i],
  [
    'eaten',
    /吃(?:了|过|饭了|过饭了|的什么|什么了|早饭了?|午饭了?|晚饭了?)?(?:吗|没|没有|么|什么|[?？])[？?]*$|did you eat|have you eaten|what did you (?:eat|have)/i,
  ],
  [
    'likes',
    /(?:do|you) for fun|平时.{0,4}(?:玩什么|做什么|干什么)|你(?:最|平时)?(?:喜欢|爱)(?:什么|吃什么|吃|哪|听什么|看什么|干什么|做什么|去哪|哪个).*|what do you like|your favou?rite|your hobb/i,
  ],
  [
    'today',
    /今天(?:都|一天|你)?(?:都)?(?:做|干|忙|发生)了?(?:些)?(?:什么|啥)|你今天.{0,4}(?:做|干|忙|去)|你(?:的)?今天(?:过得)?|你这一天|(?:how was|tell me about) your day|what did you do|what happened today|anything new/i,
  ],
  [
    'doing',
    /在干(?:嘛|吗|啥|什么)|干(?:嘛|吗)呢|在做(?:什么|啥)|做什么呢|忙什么|在忙|what are you (?:doing|up to)|what'?s up|\bwyd\b|you busy/i,
  ],
  [
    'date',
    /今天(?:是)?(?:星期|周|礼拜)几|今天(?:是)?几(?:号|月)|what day is|today'?s date|what(?:'s| is) the date/i,
  ],
  ['time', /几点(?:了|啦|钟)?[?？]?$|现在几点|现在(?:是)?什么时(?:候|间)|what time is it|what'?s the time/i],
  [
    'choice',
    /^[^，。！？,.!?]{1,10}(?<![我你他她它是])还是(?![怕想很要会不没觉挺有好在])[^，。！？,.!?]{1,10}$|\w+ or \w+\?/,
  ],

  [
    'ahead',
    /(?:明天|后天|今天|下周|待会儿?|一会儿).{0,8}(?:面试|考试|答辩|演讲|上台|汇报|比赛|手术|体检|牙医|医院|相亲|约会|见家长)|(?:tomorrow|today|next week).{0,20}(?:interview|exam|test|dentist|doctor|date|presentation)|(?:interview|exam|test|dentist|doctor|date|presentation)\b.{0,12}(?:tomorrow|today|next week)/i,
  ],

  // Any other question to the character
  ['askMe', /^(?:那)?你(?!们).{1,12}(?:吗|么|没有|[?？])[?？~]*$|^(?:do|can|are|did|have|would|will) you\b/i],

  // How the user is
  [
    'illness',
    /(?:爸|妈|爷爷|奶奶|外公|外婆|他|她|老公|老婆).{0,6}(?:住院|手术|病了|病重|查出|确诊|晕倒)|(?:医生|大夫)说.{0,8}(?:手术|住院|不好|严重|肿瘤)|(?:my|his|her) .{0,14}(?:hospital|surgery|cancer|ill\b)|去医院(?:了|陪)/i,
  ],
  [
    'loss',
    /去世|过世|(?:就是|也是)这样走的|离开(?:了)?我们|(?:猫|狗|奶奶|爷爷|外婆|外公|爸|妈)(?:它|他|她)?(?:今天|昨天)?走了|passed away|\bdied\b|funeral/i,
  ],
  ['breakup', /分手|失恋|离婚|前任|前男友|前女友|甩了我|broke up|break ?up|\bmy ex\b|dumped me/i],
  [
    'quarrel',
    /(?:boss|he|she|they|teacher|mom|dad)\b.{0,8}(?:was|were|is) (?:so )?(?:mean|rude|angry) |shouted at me|吵(?:架|了一架|起来)|冷战|骂(?:了)?我|凶我|被.{0,6}(?:骂|批评|说了一顿|训)|argu(?:ed|ment)|had a fight|yelled at me|fight with/i,
  ],
  [
    'failed',
    /没考好|考砸|挂科|没过|搞砸|失败|被拒|没用|做不好|废物|没天赋|比不上|不够好|\bfail(?:ed|ure)?\b|useless|screwed up|messed up|not good enough|rejected/i,
  ],
  [
    'advice',
    /怎么办|该不该|要不要(?!喝|吃|来)|该怎么|应该怎么|帮我想|给(?:我|点|个).{0,3}建议|how (?:do|can|should) i|should i|what (?:should|would|can) (?:i|you) do|any advice|need (?:your |some )?advice/i,
  ],
  [
    'better',
    /好(?:一?点|多)(?:儿)?了|没那么(?:难受|难过|烦|累)|舒服多了|feel(?:ing)? (?:a (?:bit|little) )?better/i,
  ],
  ['aboutPeople', /(?:人|我们|大家)(?:为什么|怎么)(?:会|要|总)|why (?:do|are) people/i],
  [
    'lonely',
    /孤独|孤单|寂寞|没(?:有)?人(?:陪|理|在乎|懂|关心|找|爱|说话)|(?:我|又|是|只有|剩|^)一个人(?:吃|在家|过|待|住|睡|回家|看|$)|家里(?:好|很|太)(?:安静|空)|没(?:有)?(?:什么)?朋友|朋友都没有|没(?:有)?(?:一个)?认识的|\blonely\b|\balone\b|nobody (?:care|like|love|call|text|ask)|no friends|by myself/i,
  ],
  [
    'sleepy',
    /困(?:了|死|啊|$)|好困|想睡|睁不开|哈欠|昏昏|zzz|\bsleepy\b|falling asleep|yawn|can'?t keep my eyes/i,
  ],
  ['tired', /好累|太累|很累|累死|累了|累坏|加班|熬夜|没力气|撑不住|\btired\b|exhausted|worn out|overtime/i],
  ['angry', /气死|生气|好气|火大|太过分|受不了|\bangry\b|so mad|pissed|furious/i],
  ['scared', /害怕|(?:有点|好|很|真|太|我)怕|紧张|担心|焦虑|不敢|慌|scared|nervous|worried|anxious|afraid/i],
  [
    'sad',
    /难过|难受|伤心|不开心|不高兴|想哭|哭|好烦|烦死|心烦|郁闷|委屈|低落|emo|心情(?:不|很差|好差)|\bsad\b|upset|\bcry|\bdown\b|depressed|bad day|awful/i,
  ],
  ['bored', /无聊|没事干|没意思|好闲|\bbored?\b|boring|nothing to do/i],
  [
    'laugh',
    /^[^哈]{0,6}哈哈+[!！~。]*$|\bhaha+\b|^(?:哈{2,}|嘿{2,}|嘻{2,}|hh+|233+|笑死|haha|lol|lmao|hehe)/i,
  ],
  [
    'happy',
    /开心|高兴|太好了|成功了|通过了|考过了|中奖|升职|拿到(?:了)?offer|涨工资|好消息|\bhappy\b|great news|good news|\byay\b|i passed|got the job|promoted/i,
  ],
  [
    'hurts',
    /疼死|(?:牙|好|很|太|真|腰|脚|膝盖)(?:疼|痛)|(?:割|烫|摔|磕)(?:到|伤|了一跤)|\b(?:hurts|aches)\b|toothache|in pain/i,
  ],
  [
    'sick',
    /生病|发烧|感冒|头疼|头痛|头晕|胃疼|肚子疼|嗓子|咳嗽|不舒服|\bsick\b|headache|fever|\bflu\b|stomach ?ache/i,
  ],

  // Things of every day
  [
    'dream',
    /(?:weird|strange|bad|funny|nice) dream|had a .{0,12}dream|做(?:了个?)?(?:梦|噩梦)|梦[到见]|nightmare|had a dream|dreamt|dreamed/i,
  ],
  [
    'myPet',
    /我(?:家|养)?(?:的|了)?(?:一只|只|条)?(?:小)?(?:猫|狗|兔子|仓鼠|鹦鹉)|my (?:cat|dog|puppy|kitten|rabbit)/i,
  ],
  ['money', /没钱|工资|房租|好贵|穷|花呗|省钱|存钱|\bbroke\b|\brent\b|salary|expensive/i],
  ['bought', /(?:我)?(?:刚|今天)?(?:买了|下单|剁手|快递到)|\bi bought\b|new (?:shoes|phone|dress|bag)/i],
  ['commute', /地铁|公交|堵车|打车|在路上|挤(?:死|爆)|晚高峰|subway|\bbus\b|traffic|on my way/i],
  ['bath', /洗(?:个)?(?:澡|头|脸|漱|碗|衣服)|刷牙|\bshower|\bbath\b|laundry|dishes/i],
  [
    'phone',
    /刷(?:视频|手机|剧|到)|看手机|手机.{0,4}(?:看|玩|停不下)|眼睛(?:酸|疼|花)|scrolling|on my phone/i,
  ],
  [
    'cooking',
    /(?:我|在|刚|那我?)?(?:煮|炒|炖|煎|烤|蒸)(?:了|个|点|好|一|面|饭|汤|馄饨|糊)|做(?:饭|菜|了.{0,4}菜)|有点(?:咸|淡|糊|辣)|(?:i'?m )?cooking|burn(?:t|ed) (?:it|the)/i,
  ],
  ['earlyDay', /明(?:天|早).{0,5}(?:点.{0,2}起|早起|要早|点要起)|up (?:early|at \w+) tomorrow/i],
  ['late', /^(?:我)?还没睡|这么晚了|都(?:半夜|凌晨|这个点)了|still up|so late/i],
  ['cozy', /(?:被子|被窝|沙发|屋里|太阳).{0,4}(?:暖|舒服|软)|好暖|好舒服|cozy|cosy|so warm/i],
  [
    'moved',
    /搬(?:来|家|到|走)|新(?:城市|家|房子|公司|同事|室友)|moved (?:here|to)|new (?:job|flat|city|colleague)/i,
  ],
  [
    'sport',
    /跑(?:了)?步|跑了|健身|瑜伽|游泳|打球|骑车|爬山|散步|走了.*步|\bgym\b|\brun(?:ning)?\b|workout|yoga|hik(?:e|ing)|\bwalk/i,
  ],
  ['book', /看书|读书|在读|那本书|小说|诗|\breading\b|\bbook|novel|poem/i],
  ['film', /电影|追剧|看剧|综艺|动漫|\bmovie|\bfilm|netflix|series/i],
  ['music', /听歌|音乐|这首歌|演唱会|单曲循环|吉他|钢琴|\bmusic\b|\bsong|concert|guitar|piano/i],
  ['game', /打游戏|游戏|开黑|上分|\bgam(?:e|ing)/i],
  [
    'travel',
    /旅[行游]|海边|机票|坐.{0,3}(?:飞机|火车|高铁)|在(?:飞机|火车|高铁)上$|出差|山里|露营|\btravel|\btrip\b|\bbeach|\bflight|vacation|holiday/i,
  ],
  [
    'noAppetite',
    /吃不下|没胃口|不想吃|不能吃|没(?:怎么)?吃(?:饭|东西)|not hungry|can'?t eat|no appetite|haven'?t eaten/i,
  ],
  [
    'food',
    /吃|饿|饭|奶茶|咖啡|泡面|火锅|喝|面包|蛋糕|\beat|\bi (?:had|ate)\b|hungry|coffee|lunch|dinner|breakfast|bread|cake|\btea\b/i,
  ],
  [
    'weather',
    /下雨|天气|好冷|很冷|好热|很热|下雪|刮风|打雷|太阳|月亮|星星|\brain|weather|\bcold\b|hot today|snow|\bmoon|\bstars\b/i,
  ],
  [
    'come',
    /来找我|来接我|(?:你)?过来(?!了|人)|见个面|见面吧|见一面|陪我去|出来玩|come over|see you soon|meet up|can we meet/i,
  ],
  [
    'work',
    /上班|工作|老板(?!娘)|同事|开会|作业|考试|论文|面试|上课|学习|复习|客户|\bwork|\bboss\b|\bexam|homework|study|meeting|interview|deadline/i,
  ],
  ['plan', /周末|明天|今晚|一起|出去(?:玩|走|吃|逛)|weekend|tomorrow|tonight|together/i],

  // Only a turn of the talk
  [
    'more',
    /^(?:然后|后来|接着)(?:呢|怎么样了?|发生什么|怎么了)?[?？~。]*$|^继续|^还有(?:吗|呢)|再(?:讲|来|说|唱)(?:一)?[个点首]|^(?:and )?then(?: what)?\??$|go on|what happened next|one more|another one|^more\b/i,
  ],
  ['opinion', /好看吗|好不好[？?]*$|怎么样[？?]*$|你觉得|你说呢|你认为|what do you think|your opinion/i],
  [
    'really',
    /^(?:真的吗?|真的假的|不会吧|是吗|真假|认真的吗?|你确定吗?)[?？!！~。]*$|^(?:really|seriously|are you sure|no way)[?!.]*$/i,
  ],
  ['why', /^(?:那)?(?:为什么|为啥|怎么会|凭什么)|为什么.*[?？]$|为什么(?:呢|啊|呀)?$|\bwhy\b.*\?|^why\b/i],
  ['you', /^你呢|^那你|and you\?|how about you|what about you/i],
  [
    'ack',
    /^(?:嗯+|哦+|噢+|喔+|唔+|好+[的吧啊呀]*|行|可以|ok|okay|是的?|对|知道了|没有|没|不是|不|yes|yeah|yep|no|nope|hm+|mm+|sure|fine|i see|[.。…~]+)[吧呀啊啦~。.!！…]*$/i,
  ],
  ['accused', /^你(?:是不是|肯定|一定|就是|该不会|不会是)/],
  [
    'openQuestion',
    /(?:什么|怎么|哪|谁|多少|几|多久|多远|多高|多重).*(?:[?？呢啊]|$)$|^(?:what|how|where|who|when|which)\b/i,
  ],
  ['question', /[?？]$|[吗么]$|呢$|(.)不\1|有没有|^(?:can|do|does|did|is|are|will|would|could|have)\b/i],
  ['toMe', /^(?:那|但是?|可是|所以|其实|我觉得|我看)?你(?!妈|们)|^you\b/i],
  ['leaving', /^(?:那)?我(?:先)?去.{1,8}(?:了|啦|一下|吧)?$|^brb\b|be right back/i],
  ['done', /^(?:.{0,4})(?:好了|完了|搞定|做完|到了|弄好了?)[啦呀~！!。]*$|^(?:done|finished|i'?m here)\b/i],
  ['willDo', /^(?:那|好)?(?:我|就).{1,12}吧[~。]*$|^(?:ok|okay|fine),? i(?:'ll| will)|^i(?:'ll| will)\b/i],
  [
    'aboutThem',
    /(?:^|[，。,. ])(?:他们?|她们?|我(?:妈|爸|哥|姐|弟|妹|奶奶|爷爷|朋友|室友|闺蜜|男朋友|女朋友|老公|老婆|老师|邻居))|\b(?:he|she|they|my (?:mom|mum|dad|friend|sister|brother|boyfriend|girlfriend|roommate))\b/i,
  ],
  [
    'nice',
    /好(?:看|吃|喝|玩|听|香|美|甜|可爱|漂亮)|赢|买到|中了|喜欢|终于|幸运|有趣|笑|nice|lovely|beautiful|finally|won\b|love|delicious|funny|smile/i,
  ],
  [
    'bad',
    /不(?:想|会|敢|好|行|能|顺)|没(?:有|带|赶上|睡|抢到|人)|丢|坏|忘|迟到|输|糟|惨|救命|倒霉|烦|差|破|酸|冷清|动不了|\b(?:bad|mean|lost|broke|forgot|late|terrible|ugh|can'?t|didn'?t)\b/i,
  ],
] as const satisfies readonly (readonly [string, RegExp])[]

/**
 * Built from the first element of each entry in `TOPICS`, so a new entry extends the union without
 * a second list to maintain. This depends on the `as const` there: without it the names would
 * widen to plain `string` and misspelt topics would compile. `satisfies` checks the shape of the
 * entries while keeping those literal names. Renaming or removing an entry makes any leftover
 * mention of it in `WIDER` a type error. `other` is added by hand because no pattern stands for
 * it; it is what `topicOf` answers when nothing matches.
 */
export type Topic = (typeof TOPICS)[number][0] | 'other'

/** What a topic is a case of, for whoever has nothing special to say to it. */
const WIDER: Partial<Record<Topic, Topic>> = {
  askCall: 'stay',
  askVoice: 'stay',
  wake: 'night',
  sleepless: 'night',
  hug: 'love',
  praiseMe: 'happy',
  stay: 'miss',
  bother: 'sorry',
  careless: 'sorry',
  consoled: 'sad',
  bye: 'night',
  back: 'greeting',
  missMe: 'miss',
  loveMe: 'love',
  kidding: 'tease',
  blush: 'tease',
  bet: 'tease',
  mood: 'you',
  today: 'you',
  date: 'time',
  loss: 'sad',
  breakup: 'sad',
  quarrel: 'sad',
  failed: 'sad',
  better: 'happy',
  lonely: 'sad',
  sleepy: 'tired',
  more: 'story',
  toMe: 'tease',
  openQuestion: 'question',
  why: 'question',
  guess: 'question',
  areYouAngry: 'askMe',
  nickname: 'tease',
  aboutPeople: 'openQuestion',
  doubt: 'bother',
  promise: 'stay',
  nothing: 'ack',
  illness: 'scared',
  glasses: 'askMe',
  clothes: 'askMe',
  getUp: 'askMe',
  alcohol: 'askMe',
  ghosts: 'askMe',
  cried: 'askMe',
  secret: 'openQuestion',
  happiest: 'openQuestion',
  hates: 'openQuestion',
  aboutLove: 'openQuestion',
  thinking: 'doing',
  lostSomeone: 'askMe',
  guests: 'job',
  yourPlan: 'doing',
  late: 'sleepy',
  earlyDay: 'sleepy',
  phone: 'tired',
  askMe: 'question',
  colour: 'likes',
  season: 'likes',
  dish: 'likes',
  whichBook: 'tip',
  whichFilm: 'tip',
  whichSong: 'tip',
  whatToEat: 'tip',
  hurts: 'sick',
  noAppetite: 'sick',
  awake: 'mood',
  accused: 'toMe',
  named: 'greeting',
  ofYou: 'praise',
  ahead: 'work',
}

/**
 * Runs the patterns from the top and stops at the first hit, so a text that fits several topics
 * gets the earliest: 晚安，我好累 is `night`, though 好累 would also fit `tired`. Put a narrow pattern
 * above the broad one that would swallow it, and keep `crisis` first so that no everyday word
 * outranks it: 上班累得想死 is `crisis`, not `work`. Trimming matters because many patterns are
 * anchored: with a leading space, 你呢 would miss `you` and end up as `question`. Blank text matches
 * nothing and gives `other`. No pattern has the `g` flag, so calls don't influence each other.
 */
export function topicOf(text: string): Topic {
  return TOPICS.find(([, pattern]) => pattern.test(text.trim()))?.[0] ?? 'other'
}

/** The topic of a text, then what it is a case of. */
export function topicsOf(text: string): Topic[] {
  // The exact topic always goes in first, so the array is never empty and the `!` on `topics[0]`
  // below holds. For `other` it is also the last, as `WIDER` has no entry for it: an unrecognised
  // text gives just `['other']`.
  const topics = [topicOf(text)]
  // Climbs `WIDER` one step at a time until a topic has no wider one. For 答应我 the start is
  // `promise`, which leads to `stay`, then `miss`, where it stops: `['promise', 'stay', 'miss']`.
  // With the present table no chain is longer than three topics. The loop has no guard against
  // circles, and the types don't catch one: if `miss` were mapped back to `stay`, or a topic to
  // itself, this would push forever. Before adding a pair to `WIDER`, follow its target to the end
  // and make sure it doesn't come back.
  for (let wider = WIDER[topics[0]!]; wider; wider = WIDER[wider]) topics.push(wider)
  // Ordered from the narrowest topic to the widest, so a caller looking for something to say can
  // go through it from the front and take the first topic it has lines for. Sorting it would lose
  // that meaning. The array is built anew on each call, so changing it leaves `TOPICS` and `WIDER`
  // untouched.
  return topics
}
