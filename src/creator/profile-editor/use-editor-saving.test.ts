/*
 * Tests what the editor keeps or gives back when a step after the save fails, or when blocked
 * words hold up an avatar. open() builds a small reactive character and joins it with the real
 * sections, words sheet and saving code, while the manager, dialog, own texts and term lists are
 * mocked. Each test queues the answers of saveCharacter, drives the saving methods and compares
 * the state that is left.
 */
import { reactive, ref, shallowRef } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { useSensitiveSaveSheet } from '@/ui/sensitive-save/use-sensitive-save-sheet'
import type { EditedCharacter } from './use-edited-character'
import { useEditorSaving } from './use-editor-saving'
import { useEditorSections } from './use-editor-sections'
import type { useRelationshipStep } from './use-relationship-step'

/**
 * vi.mock factories are moved above the imports, so the mocks that they use have to be created by
 * vi.hoisted.
 */
const { alert, saveCharacter } = vi.hoisted(() => ({ alert: vi.fn(), saveCharacter: vi.fn() }))
// With this single term, cleaning turns 爱坏词儿笑 into 爱笑.
vi.mock('@/core/guard/sensitive-terms', () => ({ BLOCK_TERMS: ['坏词儿'], CRISIS_TERMS: [] }))
vi.mock('@/ui/dialog/use-dialog', () => ({ useDialog: () => ({ alert }) }))
vi.mock('./save-own-texts', () => ({ saveOwnTexts: () => Promise.resolve(true) }))
// The list stays empty, so saveAvatar finds no stored picture there and adopts the preview address
// instead.
vi.mock('@/characters/manager/use-character-manager', () => ({
  useCharacterManager: () => ({ saveCharacter, errorMsg: ref(''), items: ref([]) }),
}))

function open(profile: Record<string, unknown>) {
  const rp = reactive({
    displayName: '林夏',
    profile,
    personalityDrafts: { entries: [], selectedId: null },
    ttsVoiceId: null,
    template: null,
  })
  const character = shallowRef({ id: 'a', avatarUrl: 'stored.png', cultivationType: 'cultivate' })
  const portrait = reactive({
    avatarFile: null as File | null,
    avatarPreviewUrl: 'stored.png',
    // Setting a preview also drops the picked file, so going back to stored.png leaves nothing
    // waiting for upload.
    setPreviewUrl: (_kind: string, url: string) =>
      Object.assign(portrait, { avatarPreviewUrl: url, avatarFile: null }),
  })
  const edited = {
    rp,
    portrait,
    character,
    bond: reactive({ enabled: true, restoreEditable: () => undefined }),
    savedProfile: shallowRef({ ...profile }),
    // A copy, so that the saved profile never becomes the same object as the edited one.
    submission: () => ({ ...rp.profile }),
    summaryMaxLength: () => undefined,
    adoptAvatar: ({ avatarUrl }: { avatarUrl: string }) => portrait.setPreviewUrl('avatar', avatarUrl),
  } as unknown as EditedCharacter
  const sections = useEditorSections(edited)
  const sheet = useSensitiveSaveSheet()
  const relationship = { decide: vi.fn(), invite: vi.fn(), hideInviting: vi.fn() }
  const saving = useEditorSaving({
    edited,
    sections,
    sheet,
    relationship: relationship as unknown as ReturnType<typeof useRelationshipStep>,
    onSaved: () => undefined,
  })
  return { rp, portrait, sections, sheet, relationship, saving }
}

// Takes away the answers and recorded calls of the test before.
beforeEach(() => vi.resetAllMocks())

it('leaving after a failed invitation keeps what was saved before it', async () => {
  const { rp, sections, relationship, saving } = open({ relationship: '好友', mbti: 'INFJ' })
  relationship.decide.mockResolvedValue({ kind: 'invite', savedRelationship: '好友' })
  // A false answer ends saveProfile before it closes the section, although the texts have been
  // stored by then.
  relationship.invite.mockResolvedValue(false)
  saveCharacter.mockResolvedValue(true)
  sections.open('relationship')
  rp.displayName = '林秋'
  rp.profile = { relationship: '恋人', mbti: 'ENFP' }
  await saving.saveSection()
  expect(sections.section.value).toBe('relationship')
  sections.exit()
  // The new name and mbti were saved and survive exit(). The relationship goes back to 好友, because
  // 恋人 was only asked for.
  expect([rp.displayName, rp.profile]).toEqual(['林秋', { relationship: '好友', mbti: 'ENFP' }])
})

// Each row gives the title, the answer to the second save, then the expected personality, avatar
// and alerts.
it.each([
  ['saves the avatar with the texts cleaned', true, '爱笑', 'new.png', []],
  [
    'gives back both when the server still refuses',
    'sensitive',
    '爱坏词儿笑',
    'stored.png',
    [/头像这次没有保存/],
  ],
])('a blocked word in the stored profile: cleaning %s', async (_, second, personality, avatar, told) => {
  const { rp, portrait, sheet, saving } = open({ personality: '爱坏词儿笑' })
  Object.assign(portrait, { avatarFile: new File([], 'a.png'), avatarPreviewUrl: 'new.png' })
  // The first refusal opens the sheet and holds the avatar; the second answer belongs to the save
  // after cleaning.
  saveCharacter.mockResolvedValueOnce('sensitive').mockResolvedValueOnce(second)
  await saving.changeAvatar()
  expect(sheet.open.value).toBe(true)
  await saving.cleanAndContinue()
  expect([sheet.open.value, rp.profile.personality, portrait.avatarPreviewUrl]).toEqual([
    false,
    personality,
    avatar,
  ])
  expect(alert.mock.calls.flat()).toEqual(told.map((text) => expect.stringMatching(text)))
})
