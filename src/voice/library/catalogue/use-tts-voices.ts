/*
 * Keeps the voices in module-level refs, so every caller of the composable sees the same lists.
 * The official and the own list are fetched separately, and the combined list is either fetched
 * whole or rebuilt from those two when one of them changes. Requests note the user number before
 * they wait and write to the lists only if it still matches afterwards. Confirming or updating a
 * voice puts the returned record straight into the lists.
 */
import { ref, shallowRef, type Ref, type ShallowRef } from 'vue'
import { forgetOnUserChange } from '@/core/session/access'
import {
  confirmDraft,
  createMyCloneMaterialDraftFromPrepared,
  loadMyCloneMaterialDraft,
  recloneMyCloneMaterialDraft,
} from './clone-draft'
import { prepareCloneMaterialForDraft, uploadCloneMaterial } from './clone-material'
import { ttsRecord, ttsRequest } from './tts-request'
import {
  isTtsVoice,
  readEditorOptions,
  readTtsVoices,
  voiceTitle,
  type TtsEditorOptions,
  type TtsVoice,
} from './tts-voice'

interface VoiceList {
  path: string
  /**
   * Shallow, so a change is noticed only when the whole array is replaced, not when a voice inside
   * it is altered.
   */
  items: ShallowRef<TtsVoice[]>
  loading: Ref<boolean>
  loaded: Ref<boolean>
  /** Shared by all who ask meanwhile. */
  request: Promise<TtsVoice[]> | null
}

const newList = (path: string): VoiceList => ({
  path: `/v1/tts/voices${path}`,
  items: shallowRef([]),
  loading: ref(false),
  loaded: ref(false),
  request: null,
})

const all = newList('')
const official = newList('/official')
const mine = newList('/my')
const lists = [all, official, mine]
const editorOptions = shallowRef<TtsEditorOptions | null>(null)
/** Answers meant for the user before this one are dropped. */
let user = 0

forgetOnUserChange(() => {
  user += 1
  for (const list of lists) {
    list.items.value = []
    list.loaded.value = list.loading.value = false
    // Once this is null, the `finally` of a load still under way no longer matches and leaves the
    // flags alone.
    list.request = null
  }
})

async function loadList(list: VoiceList, force: boolean): Promise<TtsVoice[]> {
  if (list.loaded.value && !force) return list.items.value
  if (list.request && !force) return list.request
  const request = requestList(list)
  // Set before the first await, so a second caller in the same tick finds the request and shares
  // it.
  list.request = request
  list.loading.value = true
  try {
    return await request
  } finally {
    // A forced load or a change of user may have taken over meanwhile. Only the request still on
    // record may clear the flag, or a newer load would look finished.
    if (list.request === request) {
      list.request = null
      list.loading.value = false
    }
  }
}

async function requestList(list: VoiceList): Promise<TtsVoice[]> {
  // Read before the wait; afterwards it would always equal the current number.
  const own = user
  const { answer } = await ttsRequest(list.path, { literal: list === all })
  const items = readTtsVoices(answer.items)
  // The earlier user's caller gets an empty list, and the shared refs stay untouched.
  if (own !== user) return []
  list.items.value = items
  list.loaded.value = true
  if (list !== all) mergeLists()
  return items
}

/** A voice in both lists keeps its official place and takes the user's own record. */
function mergeLists(): void {
  const both = [...official.items.value, ...mine.items.value]
  // A Map keeps the place of a key's first insertion but the value of its last: official [a, b]
  // and own [a', c] give [a', b, c].
  all.items.value = [...new Map(both.map((voice) => [voice.voiceId, voice])).values()]
}

async function loadEditorOptions(force = false): Promise<TtsEditorOptions> {
  if (editorOptions.value && !force) return editorOptions.value
  const options = readEditorOptions(await ttsRecord('/v1/tts/voices/editor-options', 'config'))
  editorOptions.value = options
  return options
}

/** Keeps the new voice. It stands first among the user's own. */
async function confirmMyCloneMaterialDraft(draftId: string, body: object): Promise<TtsVoice> {
  const own = user
  const voice = readVoice(await confirmDraft(draftId, body))
  // The caller still gets the voice that was made, but it doesn't enter the next user's lists.
  if (own !== user) return voice
  mine.items.value = [voice, ...mine.items.value.filter(({ voiceId }) => voiceId !== voice.voiceId)]
  mine.loaded.value = true
  mergeLists()
  // Makes the next `load()` ask the server again, while the merged list can be shown until then.
  all.loaded.value = false
  return voice
}

async function updateVoice(path: string, patch: object): Promise<TtsVoice> {
  const own = user
  const item = await ttsRecord(`/v1/tts/voices/${path}`, 'item', { method: 'PATCH', body: patch })
  const voice = readVoice(item)
  // Replaces the record wherever its id occurs and adds it nowhere. After a change of user the
  // loop runs over nothing.
  for (const { items } of own === user ? lists : []) {
    items.value = items.value.map((each) => (each.voiceId === voice.voiceId ? voice : each))
  }
  return voice
}

function readVoice(item: unknown): TtsVoice {
  if (!isTtsVoice(item)) throw new Error('暂时无法获取声音')
  return item
}

/** Empty for no voice. */
function findName(voiceId: string | null | undefined): string {
  const id = voiceId?.trim()
  // An id that is in no list gets the title for unnamed voices, through the empty object.
  return id ? voiceTitle(all.items.value.find((voice) => voice.voiceId === id) ?? {}) : ''
}

const catalogue = {
  voices: all.items,
  loading: all.loading,
  loaded: all.loaded,
  officialVoices: official.items,
  officialLoading: official.loading,
  officialLoaded: official.loaded,
  myVoices: mine.items,
  myLoading: mine.loading,
  myLoaded: mine.loaded,
  editorOptions,

  load: (force = false) => loadList(all, force),
  loadOfficial: (force = false) => loadList(official, force),
  loadMy: (force = false) => loadList(mine, force),
  loadEditorOptions,

  uploadCloneMaterial,
  prepareCloneMaterialForDraft,
  createMyCloneMaterialDraftFromPrepared,
  loadMyCloneMaterialDraft,
  recloneMyCloneMaterialDraft,
  confirmMyCloneMaterialDraft,
  // The id is encoded to remain one segment of the path: 'a/b' becomes 'a%2Fb'.
  updateMyTtsVoice: (voiceId: string, patch: object) =>
    updateVoice(`my/${encodeURIComponent(voiceId)}`, patch),
  updateOfficialTtsVoiceMySpeed: (voiceId: string, patch: object) =>
    updateVoice(`official/${encodeURIComponent(voiceId)}/my-speed`, patch),

  findName,
  voiceTitle,
}

/** The voices that characters can speak with. Every page shares the one catalogue. */
export function useTtsVoices(): typeof catalogue {
  return catalogue
}
