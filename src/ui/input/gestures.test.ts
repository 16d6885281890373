/*
 * Replays one-finger drags on a small mounted page and checks what the gesture composables make of
 * them. `show` mounts the page and hands its root element ref to the composable under test; `drag`
 * then sends the touches and returns, for each move, whether its default was prevented. The tests
 * share `page`, which is unmounted after each of them, so a test has to call `show` before it
 * ends.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import type { Ref } from 'vue'
import { drag } from './test-touch'
import { useEdgeSwipeBack } from './use-edge-swipe-back'
import { useHorizontalEdgeSwipeGuard } from './use-horizontal-edge-swipe-guard'
import { useVerticalPanLock } from './use-vertical-pan-lock'

let page: ReturnType<typeof mount>
afterEach(() => page.unmount())

/**
 * Runs `use` during setup, when the ref is still null, as a component would. Mounting fills the
 * ref, and the awaited tick lets watchers of it run before the first touch is sent.
 */
async function show(use: (element: Ref<HTMLElement | null>) => void): Promise<HTMLElement> {
  const Page = defineComponent(() => {
    const element = ref<HTMLElement | null>(null)
    use(element)
    return () => h('main', { ref: element }, [h('textarea'), h('nav', h('button'))])
  })
  page = mount(Page, { attachTo: document.body })
  await nextTick()
  return page.element as HTMLElement
}

test('a swipe from the left edge goes back, once and only when it is meant so', async () => {
  const onBack = vi.fn()
  let enabled = true
  const main = await show((element) => useEdgeSwipeBack(element, { enabled: () => enabled, onBack }))

  // With the defaults (edge 24, trigger 56, tolerance 10) each row fails one condition: 30 lies
  // beyond the edge, 60 - 10 = 50 is short of 56, 5 - 10 is negative, and 60 px down exceeds 20 px
  // sideways plus 10.
  const nothing: [string, Element, [number, number][]][] = [
    [
      'starts too far in',
      main,
      [
        [30, 100],
        [120, 100],
      ],
    ],
    [
      'ends too soon',
      main,
      [
        [10, 100],
        [60, 100],
      ],
    ],
    [
      'went left in between',
      main,
      [
        [10, 100],
        [5, 100],
        [90, 100],
      ],
    ],
    [
      'goes down',
      main,
      [
        [10, 100],
        [30, 160],
        [90, 160],
      ],
    ],
    [
      'starts in a field',
      main.querySelector('textarea')!,
      [
        [10, 100],
        [90, 100],
      ],
    ],
  ]
  for (const [name, target, points] of nothing) {
    drag(target, points)
    expect(onBack, name).not.toHaveBeenCalled()
  }

  // The first move is 8 px, within the tolerance, so it is left to the page. The second is 60 px
  // sideways and 4 down, 60 > 14, so it is taken and is also long enough to go back.
  expect(
    drag(main, [
      [10, 100],
      [18, 100],
      [70, 104],
    ]),
  ).toEqual([false, true])
  expect(onBack).toHaveBeenCalledTimes(1)

  // Permission goes away after the touch has begun. The swipe is long enough, but `enabled` is
  // asked again at the end, so the count stays at 1.
  main.addEventListener('touchmove', () => (enabled = false), { once: true })
  drag(main, [
    [10, 100],
    [90, 100],
  ])
  expect(onBack).toHaveBeenCalledTimes(1)
})

test('sideways swipes that start at either edge page the screen', async () => {
  // Used as the right edge when the body reports no width; the right zone then starts at 390 - 24
  // = 366.
  vi.stubGlobal('innerWidth', 390)
  const turns: string[] = []
  const main = await show((element) =>
    useHorizontalEdgeSwipeGuard(element, {
      onSwipeLeft: () => turns.push('left'),
      onSwipeRight: () => turns.push('right'),
    }),
  )
  expect(
    drag(main, [
      [370, 100],
      [300, 104],
    ]),
  ).toEqual([true])
  expect(
    drag(main, [
      [360, 100],
      [290, 100],
    ]),
  ).toEqual([false])
  // 60 px reaches the threshold of 48. The next drag stops at 40, and the last goes 80 px down for
  // 70 across, so neither adds a turn.
  drag(main, [
    [10, 100],
    [70, 100],
  ])
  drag(main, [
    [10, 100],
    [50, 100],
  ])
  drag(main, [
    [10, 100],
    [80, 180],
  ])
  expect(turns).toEqual(['left', 'right'])
  vi.unstubAllGlobals()
})

test('in a wide window the edges are those of the phone in its middle', async () => {
  // The phone spans 300 to 700, so the zones end at 324 on the left and begin at 676 on the right.
  // A start at 330 is in neither, though it would be a long enough swipe.
  const phone = vi
    .spyOn(document.body, 'getBoundingClientRect')
    .mockReturnValue(new DOMRect(300, 28, 400, 800))
  const seen: string[] = []
  const main = await show((element) => {
    useEdgeSwipeBack(element, { enabled: () => true, onBack: () => void seen.push('back') })
    useHorizontalEdgeSwipeGuard(element, { onSwipeLeft: () => seen.push('left') })
  })
  drag(main, [
    [310, 100],
    [390, 100],
  ])
  drag(main, [
    [690, 100],
    [600, 100],
  ])
  drag(main, [
    [330, 100],
    [420, 100],
  ])
  expect(seen).toEqual(['back', 'left'])
  phone.mockRestore()
})

test('a locked bar swallows vertical drags, except from what it leaves alone', async () => {
  const main = await show((element) => useVerticalPanLock(element, { ignoreSelector: 'nav' }))
  // Counted from the start, the moves are 20 px down with 1 across, 20 down with 30 across, and 6
  // down with 4 across; the lock is expected to take just the first.
  expect(
    drag(main, [
      [100, 100],
      [101, 120],
      [130, 120],
      [104, 106],
    ]),
  ).toEqual([true, false, false])
  expect(
    drag(main.querySelector('button')!, [
      [100, 100],
      [100, 160],
    ]),
  ).toEqual([false])
})
