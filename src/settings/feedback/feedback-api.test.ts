/*
 * Checks how the feedback calls report a refusal and which of them need a token. The access module
 * is replaced by a token that each test can change, and `fetch` by a mock, so the real request
 * code runs in between.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DEFAULT_FEEDBACK_REMINDER, feedbackFetch, fetchFeedbackPageConfig } from './feedback-api'

/**
 * `vi.mock` is moved above the imports, so what its factory uses has to be hoisted too.
 */
const access = vi.hoisted(() => ({ token: 'T' as string | null }))
vi.mock('@/core/session/access', () => ({ getAccessToken: () => access.token }))
const request = vi.fn<typeof fetch>()
beforeEach(() => {
  access.token = 'T'
  request.mockReset()
  vi.stubGlobal('fetch', request)
})

// The rows follow the order of fallback backwards: the status code, the raw text, `error`, and
// `message`, which wins unless blank.
test.each([
  ['', 'feedback_http_502'],
  ['Bad gateway', 'Bad gateway'],
  ['{"message":"","error":"too_long"}', 'too_long'],
  ['{"message":"太长了","error":"too_long"}', '太长了'],
])('a refusal with the body %j says %j', async (body, said) => {
  request.mockResolvedValue(new Response(body, { status: 502 }))
  await expect(feedbackFetch('/v1/feedbacks')).rejects.toThrow(said)
})

test('nothing is sent without a token, but the reminder needs none', async () => {
  access.token = null
  await expect(feedbackFetch('/v1/feedbacks')).rejects.toThrow('尚未登录')
  expect(request).not.toHaveBeenCalled()
  // The ' ' is trimmed to nothing, so the default reminder must appear.
  request.mockResolvedValue(Response.json({ config: { enabled: true, reminderText: ' ' } }))
  expect(await fetchFeedbackPageConfig()).toEqual({ enabled: true, reminderText: DEFAULT_FEEDBACK_REMINDER })
})
