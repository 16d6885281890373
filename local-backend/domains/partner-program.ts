import type { CreateDomain } from '../context'

const PROGRAM = {
  title: 'Velmora合伙人计划',
  submitText: '提交',
  successText: '感谢提交！我们会在一周内联系你。',
  blocks: [
    { type: 'copy', text: '喜欢 Velmora，也愿意把它介绍给更多人？说说你自己。' },
    { type: 'input_text', key: 'about', label: '你在哪里分享内容', required: true, maxLength: 200 },
    {
      type: 'input_choice',
      key: 'followers',
      label: '有多少人关注你',
      options: [
        { value: 'few', label: '1000 以下' },
        { value: 'many', label: '1000 以上' },
      ],
    },
    { type: 'input_image', key: 'works', label: '你的作品', maxCount: 3 },
  ],
}

/** The form for those who want to spread the word. */
export const partnerProgram: CreateDomain = () => ({
  routes(app) {
    app.get('/v1/partner-program', (context) => context.json({ ...PROGRAM, submitted: false }))
  },
})
