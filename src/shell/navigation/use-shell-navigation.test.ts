/*
 * Drives the shared navigator through its public calls and checks the stack, the transition and
 * the calls to the browser history. `history.back` and `history.go` are stubbed, so the browser
 * never answers by itself: a test plays the answer by handing a state to the popstate handler. The
 * stack outlives a test, which is why the setup takes it back to the home screen. Two refs and a
 * flag stand for the phone app's version and drive the stack guards.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { registerApp } from './app-registry'
import { chatPageStack } from './chat-page-stack'
import { handleHistoryPopState } from './history-handler'
import { counterOf } from './route-entry'
import { useShellNavigation } from './use-shell-navigation'

/**
 * Vitest lifts `vi.mock` above the imports, so what its factory uses must exist earlier still. Vue
 * is therefore loaded inside the hoisted block.
 */
const phone = await vi.hoisted(async () => {
  const vue = await import('vue')
  return { meetsMinimum: vue.ref<boolean | null>(null), version: vue.ref(''), hasArchive: false }
})
vi.mock('@/platform/native-app-info', () => ({
  nativeAppVersionMeetsMinimum: phone.meetsMinimum,
  nativeAppVersion: phone.version,
  // Read at each call, because `hasArchive` is a plain flag: changing it wakes no watcher.
  isUnifiedArchiveNativeVersion: () => phone.hasArchive,
}))

const navigation = useShellNavigation()
const { navigate, openPage, goBack, openDockApp, currentRoute, routeStack, transitionDirection } = navigation
const pages = () => routeStack.value.map(({ appId, pageName }) => (appId ? `${appId}/${pageName}` : 'home'))
/**
 * Hands over the state the browser would bring back. The real history doesn't move.
 */
const stepBackTo = (state: unknown = null) => handleHistoryPopState({ state })

// tarvo names no dock home pages, so the dock is expected to open its default page, Shell.
for (const [appId, dockHomePages] of [
  ['rerazozivuriv', ['Layout']],
  ['settings', ['SettingsHome']],
  ['tarvo', undefined],
] as const) {
  registerApp({ appId, defaultPage: dockHomePages?.[0] ?? 'Shell', dockHomePages, pages: {} })
}

// An unanswered back from the test before would swallow the next `goBack`, so it is released
// first. The tick lets the stack watchers finish before the test changes anything.
beforeEach(async () => {
  phone.meetsMinimum.value = null
  phone.version.value = ''
  phone.hasArchive = false
  navigation.releaseBackInFlight()
  navigation.resetToHome()
  await nextTick()
  vi.spyOn(history, 'back').mockImplementation(() => undefined)
  vi.spyOn(history, 'go').mockImplementation(() => undefined)
})

describe('the shop', () => {
  it('opens until the phone turns out to be too old for it, and closes then', async () => {
    navigate('tarvo', 'Shell')
    navigate('settings', 'SettingsHome')
    // Null, the value until now, means not known yet and closes nothing; the guard acts on false
    // alone. It then resets the whole stack, so the settings page above the shop goes too.
    phone.meetsMinimum.value = false
    await nextTick()
    expect(pages()).toEqual(['home'])
    navigate('tarvo', 'Shell')
    expect(openDockApp('tarvo')).toEqual({ opened: false })
    expect(pages()).toEqual(['home'])
  })
})

describe('creation pages that the phone has outgrown', () => {
  it('are taken out of the stack, and the jump back over them closes nothing', async () => {
    navigate('tuijian', 'Layout')
    navigate('tuijian', 'CreateAi')
    phone.hasArchive = true
    // The new version wakes the guard, which then finds CreateAi blocked. Two of three entries are
    // kept, so it asks the history for 2 - 3 = -1.
    phone.version.value = '1.10.7'
    await nextTick()
    expect(pages()).toEqual(['home', 'tuijian/Layout'])
    expect(history.go).toHaveBeenCalledWith(-1)
    // Plays the popstate that the guard's own jump causes. The guard has marked it to be ignored;
    // otherwise it would count as the reader's step and close Layout as well.
    stepBackTo(currentRoute.value)
    expect(pages()).toEqual(['home', 'tuijian/Layout'])
    navigate('tuijian', 'CreateAi')
    openPage('tuijian', 'CreateV2')
    navigate('tuijian', 'CreateWish')
    expect(pages()).toEqual(['home', 'tuijian/Layout', 'tuijian/CreateWish'])
  })
})

describe('the dock', () => {
  const chat = ['rerazozivuriv', 'Layout'] as const
  const settings = ['settings', 'SettingsHome'] as const
  // Each row holds the pages opened beforehand, the app tapped, whether that opens something, the
  // stack afterwards and the transition. In the row where the page is already there, 'app-open' is
  // left from opening it beforehand, as the tap changes nothing.
  it.each([
    ['an app from home', [], 'settings', true, ['home', 'settings/SettingsHome'], 'app-open'],
    ['another app', [chat, settings], 'tarvo', true, ['home', 'tarvo/Shell'], 'app-open'],
    [
      'the first page of the same app',
      [settings, ['settings', 'Feedback']],
      'settings',
      true,
      ['home', 'settings/SettingsHome'],
      'slide-backward',
    ],
    ['the page that is there', [settings], 'settings', false, ['home', 'settings/SettingsHome'], 'app-open'],
    [
      'the list under an open chat',
      [chat, ['rerazozivuriv', 'ChatRoom']],
      'rerazozivuriv',
      true,
      ['home', 'rerazozivuriv/Layout'],
      'slide-backward',
    ],
  ] as const)('opens %s', (_, open, appId, opened, expected, direction) => {
    for (const [app, page] of open) openPage(app, page)
    expect(openDockApp(appId)).toEqual({ opened })
    expect(pages()).toEqual(expected)
    expect(transitionDirection.value).toBe(direction)
    // ChatRoom is kept in the chat app's own stack, so the route stack alone wouldn't show that it
    // was closed.
    expect(chatPageStack.value).toEqual([])
  })

  it('tells which app is missing', () => {
    expect(() => openDockApp('nowhere')).toThrow('shell_app_missing_registry:nowhere')
  })
})

describe('going back', () => {
  it('works again when the browser has not answered for 1.2 seconds', () => {
    vi.useFakeTimers()
    navigate('settings', 'SettingsHome')
    goBack()
    // Swallowed, because the first back still waits for its popstate, which the stub never sends.
    goBack()
    expect(history.back).toHaveBeenCalledTimes(1)
    vi.advanceTimersByTime(1200)
    goBack()
    expect(history.back).toHaveBeenCalledTimes(2)
    vi.useRealTimers()
  })

  it('counts the reader’s own step when what lies above a page closes it, and pages below', () => {
    for (const name of ['SettingsHome', 'Feedback', 'Report', 'Sent']) openPage('settings', name)
    const [home, settings, , report] = routeStack.value
    const closeTo = (toRouteKey?: string) =>
      navigation.registerBackInterceptor(currentRoute.value.routeKey, () => {
        goBack({ toRouteKey })
        return true
      })
    // Sent is on top at index 4 and the target at index 1, three steps down. The browser has
    // already made one by moving to Report, so only two are left to ask for.
    closeTo(settings!.routeKey)
    stepBackTo(report)
    expect(history.go).toHaveBeenLastCalledWith(-2)
    stepBackTo(settings)
    expect(pages()).toEqual(['home', 'settings/SettingsHome'])
    closeTo()
    // Here the reader's single step is all that closing needs, so no further `history.back` may
    // follow.
    stepBackTo(home)
    expect(pages()).toEqual(['home'])
    expect(history.back).not.toHaveBeenCalled()
  })

  it('never gives a new page the key of one that the history remembers', () => {
    stepBackTo({ routeKey: 'home:HomeScreen:9000', appId: null, pageName: 'HomeScreen' })
    expect(currentRoute.value.routeKey).toBe('home:HomeScreen:9000')
    navigate('settings', 'SettingsHome')
    expect(counterOf(currentRoute.value.routeKey)).toBeGreaterThan(9000)
    navigate('rerazozivuriv', 'Layout')
    // The inner stack comes from the history and may hold anything: the 7 is no entry and is
    // dropped. The 9000 lifts the counter for inner keys, so the next chat page gets 9001.
    stepBackTo({
      ...currentRoute.value,
      wechatInnerStack: [{ innerKey: 'wechat:ChatRoom:9000', pageName: 'ChatRoom' }, 7],
    })
    navigate('rerazozivuriv', 'ChatRoom')
    expect(chatPageStack.value.map(({ innerKey }) => innerKey)).toEqual([
      'wechat:ChatRoom:9000',
      'wechat:ChatRoom:9001',
    ])
  })
})

it('writes the way to the conversation list even when the browser never reports the jump back', () => {
  vi.useFakeTimers({ toFake: ['performance', 'requestAnimationFrame', 'setTimeout'] })
  vi.spyOn(history, 'length', 'get').mockReturnValue(9)
  navigate('rerazozivuriv', 'Layout')
  navigate('settings', 'SettingsHome')
  const push = vi.spyOn(history, 'pushState')
  // The chat is to lie above the list, so the jump back has to come before the new entries. With
  // `history.go` stubbed its popstate never arrives: nothing is written in the first 400 ms, and
  // by 600 ms the waiting is given up.
  navigation.openWechatChatAboveList('a')
  vi.advanceTimersByTime(400)
  expect(push).not.toHaveBeenCalled()
  vi.advanceTimersByTime(200)
  // The first entry has no inner page and is the list, the second has the chat on it, so a step
  // back from the chat leads to the list.
  expect(
    push.mock.calls.map(([state]) => (state as typeof currentRoute.value).wechatInnerStack?.length),
  ).toEqual([0, 1])
  vi.useRealTimers()
})
