/*
 * Serves a fixed form and keeps one application per user, holding the read mark and the submitted
 * answers. Reading clears the settings badge, and submitting stores the answers once, after which
 * the form reports itself as submitted. The stored answers also tell the media domain which
 * pictures are still in use.
 */
import type { CreateDomain } from '../context'
import { onBadgesAsked } from '../engagement/summary'
import { ApiFailure, isRecord, readJson, text } from '../http'
import { onPeopleGone } from './characters'
import { onMediaUseAsked, ownMediaKey } from './media'

const FORM = {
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

interface Application {
  isRead?: boolean
  answers?: Record<string, unknown>
}

/** The form for those who want to spread the word, filled in once. */
export const partnerProgram: CreateDomain = (backend) => {
  const state = backend.state.slice<Record<string, Application>>('partnerProgram', () => ({}))
  // Creates the entry on first access, so callers can set fields on the result directly and have
  // them land in the state.
  const of = (userId: string) => (state[userId] ??= {})
  // Accepts a missing, single or listed value: undefined becomes [undefined], which isRecord then
  // filters out.
  const picturesIn = ({ answers }: Application) => [answers?.works].flat().filter(isRecord)
  onPeopleGone(backend, (userId) => void delete state[userId])
  onBadgesAsked(backend, (userId) => ({ 'settings.partner-program': of(userId).isRead ? 0 : 1 }))
  onMediaUseAsked(backend, (key) =>
    Object.values(state).some((each) => picturesIn(each).some(({ objectKey }) => objectKey === key)),
  )

  return {
    routes(app) {
      app.get('/v1/partner-program', (context) =>
        context.json({ ...FORM, submitted: Boolean(of(context.get('session').userId).answers) }),
      )
      app.post('/v1/partner-program/me/read', (context) => {
        of(context.get('session').userId).isRead = true
        backend.state.changed()
        return context.json({})
      })
      app.post('/v1/partner-program/submit', async (context) => {
        const { userId } = context.get('session')
        const { answers } = await readJson(context)
        // This check and the write below run without an await between them, so two submissions at
        // once cannot both pass.
        if (of(userId).answers) throw new ApiFailure(409, 'already_submitted', '已经提交过了')
        // Mirrors the one block that FORM marks as required.
        if (!isRecord(answers) || !text(answers.about))
          throw new ApiFailure(400, 'answer_required', '还有必填的内容')
        // Checked before anything is stored, so a throw here leaves the user free to submit again.
        for (const { objectKey } of picturesIn({ answers })) ownMediaKey(backend, userId, objectKey)
        of(userId).answers = answers
        backend.state.changed()
        return context.json({})
      })
    },
  }
}
