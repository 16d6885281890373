/*
 * Loads notebooks and entries into the app's store and submits the user's changes as signals. A
 * change is submitted first; only after its acknowledgement is the store patched or reloaded, so a
 * failed submission leaves the store alone and rejects to the caller. Follow-up reloads swallow
 * their errors, because the change has already been accepted. Counters and the inherited `epoch`
 * keep late answers from overwriting newer state. The handling of each notebook's loaded entries
 * comes from `ItemWindows`.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { SignalAck } from '@/core/gateway/signal-types'
import type {
  AudienceReadyInput,
  CollectFolderInput,
  CreateCommentInput,
  ItemBodyInput,
  ManualItemInput,
} from './change-inputs'
import type { CollectApi, FolderItemsQuery } from './collect-api'
import { COLLECT_APP_ID, type CollectItem, type CollectItemAppearance } from './collect-records'
import { COLLECT_INITIAL_STATE, type CollectState } from './collect-state'
import { editedFolder } from './edited-folder'
import { audiencePair, ingestPayload, relatedPair, type CollectIngestInput } from './ingest-input'
import { ItemWindows } from './item-windows'
import { textOfError } from './read-errors'

/**
 * Kinds that make something new; they are submitted with `once: true`, the others with `once:
 * false`.
 */
const CREATING = ['folder.create', 'ingest', 'comment.create']
const ignore = (): void => undefined

/** Loads what the notebook pages show, and sends what the user does there. */
export class CollectActions extends ItemWindows {
  /**
   * Numbers the loads, so that an answer can tell whether a later load or a reset has overtaken
   * it.
   */
  private folderLoads = 0
  private itemLoads = 0

  constructor(
    private readonly signal: Pick<SignalSubmitter, 'submit'>,
    private readonly state: MiniAppStore<CollectState>,
    private readonly reader: CollectApi,
  ) {
    super(state, reader)
  }

  async loadFolders(): Promise<void> {
    const load = ++this.folderLoads
    const isLatest = () => load === this.folderLoads
    this.state.update({ loading: true, lastError: null })
    try {
      const folders = await this.reader.fetchFolders()
      // If load 1 answers after load 2 has begun, 1 no longer equals the counter and the answer is
      // dropped.
      if (isLatest()) this.state.update({ folders, loading: false })
    } catch (error) {
      if (isLatest()) this.state.update({ loading: false, lastError: textOfError(error) })
      // Thrown even when the load was overtaken, so each caller has to handle the rejection.
      throw error
    }
  }

  async loadItem(itemId: string): Promise<void> {
    const load = ++this.itemLoads
    const { epoch } = this
    // Only the latest load switches the flag off. For an older one this is `false`, and spreading
    // that adds nothing.
    const done = () => load === this.itemLoads && { itemLoading: false }
    this.state.update({ itemLoading: true, lastError: null })
    try {
      const item = await this.reader.fetchItem(itemId)
      // After a change of `epoch` the entry is not stored and the promise simply resolves.
      if (epoch !== this.epoch) return
      // An entry is kept even if another load began meanwhile, because entries are stored by id
      // and don't displace one another.
      this.state.update({ ...done(), itemsById: { ...this.state.getState().itemsById, [itemId]: item } })
    } catch (error) {
      if (epoch === this.epoch) this.state.update({ ...done(), lastError: textOfError(error) })
      throw error
    }
  }

  async searchFolderItems(
    folderId: string,
    { q, occurredFrom, occurredTo }: Pick<FolderItemsQuery, 'q' | 'occurredFrom' | 'occurredTo'>,
  ): Promise<{ items: CollectItem[]; hasMore: boolean }> {
    // Asks for at most 80 matches. The result goes to the caller alone and leaves the store
    // untouched.
    const query = { q, occurredFrom, occurredTo, limit: 80 }
    const { items, hasMore } = await this.reader.fetchFolderItems(folderId, query)
    return { items, hasMore }
  }

  /** For another persona, who has other notebooks. */
  resetLocal(): void {
    // Raising the counters makes a running folder load stale, so the former persona's notebooks
    // can't reappear after the reset.
    this.folderLoads++
    this.itemLoads++
    this.forgetAll()
    this.state.update(COLLECT_INITIAL_STATE)
  }

  async createFolder(input: CollectFolderInput, clientEventId?: string): Promise<SignalAck> {
    const ack = await this.submit('folder.create', input, clientEventId)
    // Not awaited: the caller has the acknowledgement before the new notebook is necessarily in
    // the store.
    this.reloadFolders()
    return ack
  }

  async updateFolder(folderId: string, input: CollectFolderInput, clientEventId?: string) {
    const ack = await this.submit('folder.update', { folderId, ...input }, clientEventId)
    // Shows the edit straight away from the input, and the state is read after the wait so that
    // changes made meanwhile aren't lost. The reloads then fetch the stored version.
    this.state.update(editedFolder(this.state.getState(), folderId, input))
    this.reloadFolders()
    this.reloadItems(folderId)
    return ack
  }

  async setDefaultFolder(folderId: string, clientEventId?: string): Promise<SignalAck> {
    const ack = await this.submit('folder.set_default', { folderId }, clientEventId)
    const { folders, folderMetaById } = this.state.getState()
    // Sets the flag on the chosen notebook and clears it on the others, in both the list and the
    // map.
    const mark = <T extends { id: string }>(folder: T) => ({ ...folder, isDefault: folder.id === folderId })
    this.state.update({
      folders: folders.map(mark),
      folderMetaById: Object.fromEntries(
        Object.entries(folderMetaById).map(([id, folder]) => [id, mark({ ...folder, id })]),
      ),
    })
    this.reloadFolders()
    return ack
  }

  async deleteFolder(folderId: string, clientEventId?: string): Promise<SignalAck> {
    const ack = await this.submit('folder.delete', { folderId }, clientEventId)
    this.forgetFolder(folderId)
    // Takes the notebook off the list before the reload, so it stays gone even if that fails.
    this.state.update({ folders: this.state.getState().folders.filter(({ id }) => id !== folderId) })
    // Awaited, unlike the reloads after other changes, because the default notebook is looked up
    // in its result.
    await this.loadFolders().catch(ignore)
    // Its entries have moved there.
    const home = this.state.getState().folders.find(({ isDefault }) => isDefault)
    // With no default notebook in the list, nothing more is loaded.
    if (home) await this.loadFolderItems(home.id).catch(ignore)
    return ack
  }

  /** With `refreshPrefix` false the reader's place in the notebook stays as it is. */
  async ingest(
    input: CollectIngestInput,
    clientEventId?: string,
    { refreshPrefix = true }: { refreshPrefix?: boolean } = {},
  ): Promise<SignalAck> {
    const ack = await this.submit('ingest', ingestPayload(input), clientEventId)
    this.reloadFolders()
    // The notebook named in the acknowledgement goes before the requested one. If neither is
    // known, only the folder list is reloaded.
    const folderId = ack.collectionFolderId ?? input.folderId
    // Fetching the single entry needs its id; without one the whole notebook is reloaded, whatever
    // `refreshPrefix` says.
    if (folderId && !refreshPrefix && ack.collectionItemId) await this.refresh(ack.collectionItemId, folderId)
    else if (folderId) this.reloadItems(folderId)
    return ack
  }

  async createComment(input: CreateCommentInput, clientEventId?: string): Promise<SignalAck> {
    const { hostItemId, bodyText, parentCommentItemId } = input
    // An absent or empty parent id is left out altogether, since spreading `undefined` or an empty
    // string adds no key.
    const payload = {
      hostItemId,
      bodyText,
      ...(parentCommentItemId && { parentCommentItemId }),
      ...relatedPair(input),
      ...audiencePair(input),
    }
    const ack = await this.submit('comment.create', payload, clientEventId)
    const folderId = ack.collectionFolderId ?? input.folderId
    // The new comment is an entry of its own, so its id is refreshed and not the host's.
    if (folderId && ack.collectionItemId) await this.refresh(ack.collectionItemId, folderId)
    else if (folderId) this.reloadItems(folderId)
    return ack
  }

  async markAudienceReady(input: AudienceReadyInput, clientEventId?: string): Promise<SignalAck> {
    const { itemId, transcript, descriptions } = input
    // An empty transcript and an empty list of descriptions are both left out of the payload.
    const payload = {
      itemId,
      ...(transcript && { transcript }),
      ...(descriptions?.length && { descriptions }),
    }
    const ack = await this.submit('audience.ready', payload, clientEventId)
    const folderId = ack.collectionFolderId ?? input.folderId
    // Unlike a new comment, this has no fallback: without an entry id in the acknowledgement
    // nothing is refreshed.
    if (folderId && ack.collectionItemId) await this.refresh(ack.collectionItemId, folderId)
    return ack
  }

  async updateManualItem(input: ManualItemInput, clientEventId?: string): Promise<SignalAck> {
    const { itemId, folderId, title = '', bodyText, occurredAt } = input
    const related = relatedPair(input)
    const payload = { itemId, title, bodyText, occurredAt, ...related }
    const ack = await this.submit('item.manual.update', payload, clientEventId)
    // Used only if the entry can't be fetched again. A blank title is kept as null here, though
    // the payload carries the text as typed.
    const change = { title: title.trim() || null, bodyText, occurredAt, ...related }
    await this.refreshOrPatch(itemId, folderId, () => change)
    return ack
  }

  async updateItemBody(input: ItemBodyInput, clientEventId?: string): Promise<SignalAck> {
    const { itemId, folderId, bodyText } = input
    const ack = await this.submit('item.body.update', { itemId, bodyText }, clientEventId)
    // The old text is needed to decide about the translation: saving the same words keeps it,
    // other words clear it.
    await this.refreshOrPatch(itemId, folderId, (old) => ({
      bodyText,
      // It translated other words.
      ...(old.bodyText !== bodyText && { zhTranslation: null }),
    }))
    return ack
  }

  async deleteItem(itemId: string, folderId?: string, clientEventId?: string): Promise<SignalAck> {
    const ack = await this.submit('delete', { itemId }, clientEventId)
    this.reloadFolders()
    // With `||`, an empty folder id also gives way to the acknowledged one.
    const home = folderId || ack.collectionFolderId
    if (!home) {
      // With no notebook known there is no list to correct, so only the copy stored by id is
      // dropped.
      const { [itemId]: _gone, ...itemsById } = this.state.getState().itemsById
      this.state.update({ itemsById })
      return ack
    }
    // Comments are entries that point to their host, so they have to leave the list with it. They
    // are gathered before the loop starts removing.
    const comments = this.itemsOf(home).filter(({ hostItemId }) => hostItemId === itemId)
    for (const id of [itemId, ...comments.map((comment) => comment.id)]) {
      this.removeItemFromLoadedPrefix(id, home)
    }
    // Awaited, so the caller continues after the attempt to refill; a failure doesn't undo the
    // deletion.
    await this.refillPrefixIfEmptied(home).catch(ignore)
    return ack
  }

  async moveItem(itemId: string, toFolderId: string, fromFolderId?: string | null, clientEventId?: string) {
    const ack = await this.submit('item.move', { itemId, folderId: toFolderId }, clientEventId)
    this.reloadFolders()
    this.reloadItems(toFolderId)
    // A move within one notebook reloads it just once.
    if (fromFolderId && fromFolderId !== toFolderId) this.reloadItems(fromFolderId)
    return ack
  }

  async updateItemAppearance(
    itemId: string,
    appearance: CollectItemAppearance,
    folderId?: string,
    clientEventId?: string,
  ): Promise<SignalAck> {
    const ack = await this.submit('item.appearance.update', { itemId, appearance }, clientEventId)
    const home = folderId || ack.collectionFolderId
    const { itemsByFolderId } = this.state.getState()
    // Patches the appearance only where the notebook's entries are loaded; otherwise there is no
    // list to correct.
    if (home && itemsByFolderId[home]) {
      const items = this.itemsOf(home).map((item) => (item.id === itemId ? { ...item, appearance } : item))
      this.state.update({ itemsByFolderId: { ...itemsByFolderId, [home]: items } })
    }
    return ack
  }

  private submit(kind: string, payload: object, clientEventId?: string): Promise<SignalAck> {
    const options = { mode: 'interactive', once: CREATING.includes(kind) } as const
    // The kind gets its prefix here, so `item.move` goes out as `collection.item.move`.
    return this.signal.submit(COLLECT_APP_ID, `collection.${kind}`, payload, clientEventId, options)
  }

  /** Reloads after a change: the change stands, whatever becomes of them. */
  private reloadFolders(): void {
    this.loadFolders().catch(ignore)
  }

  private reloadItems(folderId: string): void {
    this.loadFolderItems(folderId).catch(ignore)
  }

  /**
   * A failed refresh is ignored, so callers still return their acknowledgement.
   */
  private async refresh(itemId: string, folderId: string): Promise<void> {
    await this.refreshItemIntoLoadedPrefix(itemId, folderId).catch(ignore)
  }

  /**
   * Prefers the entry as fetched again. If that fails, the accepted change is applied to the copy
   * at hand, and with no copy the notebook is reloaded.
   */
  private async refreshOrPatch(
    itemId: string,
    folderId: string,
    changeOf: (old: CollectItem) => Partial<CollectItem>,
  ): Promise<void> {
    try {
      await this.refreshItemIntoLoadedPrefix(itemId, folderId)
    } catch {
      const shown = this.itemsOf(folderId).find(({ id }) => id === itemId)
      // The copy stored by id goes before the one in the notebook's list.
      const old = this.state.getState().itemsById[itemId] ?? shown
      if (old) this.adoptItemIntoLoadedPrefix({ ...old, ...changeOf(old) }, folderId)
      else this.reloadItems(folderId)
    }
  }
}
