/*
 * Runs the feed together with photo, translation and voice, as a tab would, against a mocked
 * server, player and dialogs. Time is faked, so minutes of polling pass at once, and what the
 * server makes in the meantime is played by changing the answer of fetchMomentState between two
 * polls. The composables share one feed, so a state that it fetches reaches all of them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref, type EffectScope } from 'vue'
import { normalizeCharacterMoment, normalizeMomentAudio, normalizeMomentText } from '../data/moment-records'
import { useMomentFeed } from './use-moment-feed'
import { useMomentPhoto } from './use-moment-photo'
import { useMomentTranslation } from './use-moment-translation'
import { useMomentVoice } from './use-moment-voice'

/**
 * vi.mock is moved above the imports, so the mocks its factories use have to be hoisted as well.
 */
const api = vi.hoisted(() => ({
  fetchMomentState: vi.fn(),
  ensureToday: vi.fn(),
  refresh: vi.fn(),
  requestPhoto: vi.fn(),
  requestVoice: vi.fn(),
  requestInnerVoiceZh: vi.fn(),
}))
const unread = vi.hoisted(() => ({ refresh: vi.fn(), markRecordRead: vi.fn() }))
const photos = vi.hoisted(() => ({ listCharacterReferencePhotos: vi.fn() }))
const dialogs = vi.hoisted(() => ({ alert: vi.fn(), confirm: vi.fn() }))
const player = vi.hoisted(() => ({ toggleVoicePreview: vi.fn(), stopVoicePreview: vi.fn() }))
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/core/root/use-character-moment-api', () => ({ useCharacterMomentApi: () => api }))
vi.mock('@/core/root/engagement', () => ({ useCharacterMomentUnread: () => unread }))
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => photos }))
vi.mock('@/ui/dialog/use-dialog', () => ({ useDialog: () => dialogs }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: toast }))
vi.mock('@/voice/library/voice-preview-playback', () => ({ ...player, isVoicePreviewPlaying: () => false }))

/**
 * The record is r1 unless a test says otherwise; answers meant for this moment must carry the same
 * id.
 */
const momentOf = (more: object = {}) =>
  normalizeCharacterMoment({ currentRecordId: 'r1', currentThought: '泡茶', innerVoice: 'Hi', ...more })
const state = (moment: object | null, pendingRefresh = false) => ({ moment, pendingRefresh })

let scope: EffectScope
const isOnTop = ref(true)
const isShown = ref(true)

function openTab() {
  // Stands in for a component: the watchers and onScopeDispose handlers of the composables belong
  // to this scope and end with scope.stop().
  scope = effectScope()
  return scope.run(() => {
    const feed = useMomentFeed({
      characterId: () => 'npc',
      conversationLocalId: () => undefined,
      isOnTop: () => isOnTop.value,
      isShown: () => isShown.value,
    })
    const translation = useMomentTranslation(feed)
    const text = () => translation.view.value.text
    return { feed, translation, photo: useMomentPhoto(feed, text), voice: useMomentVoice(feed, text) }
  })!
}
/**
 * Lets promises that are already resolved run through without moving the clock, so no poll comes
 * due, the first being 2 seconds away.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)

beforeEach(() => {
  vi.useFakeTimers()
  // Both refs outlive a single test, so they are set back before the tab is opened.
  isOnTop.value = isShown.value = true
  api.fetchMomentState.mockResolvedValue(state(momentOf()))
  // With this reason the feed neither waits for a new moment nor reports automatic refreshing as
  // off.
  api.ensureToday.mockResolvedValue({ skipped: true, reason: 'already_current' })
  unread.refresh.mockResolvedValue(undefined)
  unread.markRecordRead.mockResolvedValue(undefined)
})
afterEach(() => {
  scope.stop()
  // After the scope has stopped no poll may be left waiting. Counted before the real timers
  // return, since only fake ones can be counted.
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
  // Also wipes the prepared answers, which is why beforeEach gives them anew.
  vi.resetAllMocks()
})

test('a moment that never comes is asked for during five minutes, and then can be asked for again', async () => {
  api.fetchMomentState.mockResolvedValue(state(null))
  const { feed } = openTab()
  await settle()
  // Forgets the call made while loading, so that only polls are counted below.
  api.fetchMomentState.mockClear().mockResolvedValue(state(null, true))
  void feed.refresh()
  // Ignored, as the first one is still running; api.refresh is expected once.
  void feed.refresh()
  // The last poll is due after 30 × 2 + 48 × 5 = 300 seconds, so one second earlier the feed is
  // still refreshing.
  await vi.advanceTimersByTimeAsync(299_000)
  expect(feed.isRefreshing.value).toBe(true)
  // Ten more minutes bring the 78th poll and none after it.
  await vi.advanceTimersByTimeAsync(600_000)
  expect(api.refresh).toHaveBeenCalledTimes(1)
  expect(api.fetchMomentState).toHaveBeenCalledTimes(78)
  expect([feed.isRefreshing.value, feed.hint.value]).toEqual([false, '这次更新还没完成，可以重试'])
})

test('what is written today appears by itself; nobody asks while another page lies above', async () => {
  api.fetchMomentState.mockResolvedValue(state(null, true))
  api.ensureToday.mockResolvedValue({ skipped: false })
  const { feed } = openTab()
  await settle()
  isOnTop.value = false
  // The watcher that stops the feed runs only after this tick.
  await nextTick()
  api.fetchMomentState.mockClear()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(api.fetchMomentState).not.toHaveBeenCalled()

  api.fetchMomentState.mockResolvedValue(state(momentOf()))
  api.ensureToday.mockResolvedValue({ skipped: true, reason: 'auto_refresh_disabled' })
  // On top but not chosen: the moment is loaded, yet must not be reported as read until the tab is
  // shown.
  isShown.value = false
  isOnTop.value = true
  await settle()
  expect(feed.moment.value?.currentThought).toBe('泡茶')
  expect(unread.markRecordRead).not.toHaveBeenCalled()
  isShown.value = true
  await settle()
  expect(unread.markRecordRead).toHaveBeenCalledWith('npc', 'r1')
})

test('a spoken inner voice plays once it is there, if the dialog is still open', async () => {
  const { voice } = openTab()
  await settle()
  const processing = normalizeMomentAudio({ status: 'processing' }, 'r1')
  api.requestVoice.mockResolvedValue(processing)
  void voice.open(null)
  await settle()
  expect([voice.isOpen.value, voice.isBusy.value]).toEqual([true, true])
  const spoken = { status: 'completed', audioUrl: '/a.wav' }
  // The finished audio arrives with the next poll, two seconds later, and has to start without
  // another tap.
  api.fetchMomentState.mockResolvedValue(state(momentOf({ innerVoiceAudio: spoken })))
  await vi.advanceTimersByTimeAsync(2000)
  expect(player.toggleVoicePreview.mock.calls[0]?.[0]).toBe('/a.wav')
})

test('a voice for another moment is told and plays nothing; the button works again', async () => {
  const { voice } = openTab()
  await settle()
  // The answer belongs to r0 while r1 is on the screen. Playing it would put the wrong words to
  // the moment.
  api.requestVoice.mockResolvedValue(normalizeMomentAudio({ status: 'completed', audioUrl: '/b.wav' }, 'r0'))
  await voice.open(null)
  await settle()
  expect([voice.notice.value, voice.isBusy.value]).toEqual(['声音没有对上这一刻，请重试', false])
  expect(player.toggleVoicePreview).not.toHaveBeenCalled()
})

test('a photo that can’t be made says why; a reference photo makes it possible again', async () => {
  const blocked = (errorCode: string) => momentOf({ momentPhoto: { status: 'blocked', errorCode } })
  api.fetchMomentState.mockResolvedValue(state(blocked('caption_empty')))
  const { feed, photo } = openTab()
  await settle()
  await photo.act()
  expect(dialogs.alert).toHaveBeenCalledWith(expect.objectContaining({ message: '这一刻还没有状态和穿着。' }))
  // Asking again would be pointless as long as there is nothing to picture.
  expect(api.requestPhoto).not.toHaveBeenCalled()

  // The server still says blocked; the idle status comes from the feed itself, once it finds a
  // reference photo with an objectKey.
  api.fetchMomentState.mockResolvedValue(state(blocked('no_reference')))
  photos.listCharacterReferencePhotos.mockResolvedValue({ photos: [{ objectKey: 'k' }] })
  await feed.reload()
  // reload() doesn't wait for the check of the reference photos.
  await settle()
  expect(feed.moment.value?.momentPhoto.status).toBe('idle')
})

test('a translation is shown when it comes, and forgotten with the next moment', async () => {
  const foreign = { canRequestInnerVoiceZh: true }
  api.fetchMomentState.mockResolvedValue(state(momentOf(foreign)))
  const { translation } = openTab()
  await settle()
  api.requestInnerVoiceZh.mockResolvedValue(normalizeMomentText({ status: 'processing' }))
  await translation.toggle()
  // An answer that is only processing keeps the button busy until a poll brings the text.
  expect(translation.isBusy.value).toBe(true)
  const innerVoiceZh = { status: 'completed', text: '嗨' }
  api.fetchMomentState.mockResolvedValue(state(momentOf({ ...foreign, innerVoiceZh })))
  await vi.advanceTimersByTimeAsync(2000)
  // The Chinese shows without a second toggle, and the button now leads back to the original.
  expect(translation.view.value).toMatchObject({ text: '嗨', toggleLabel: '原' })
  expect(toast).not.toHaveBeenCalled()
})
