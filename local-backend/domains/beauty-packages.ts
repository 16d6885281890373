/*
 * Saves the look of a persona as a named package, applies it again and lets others import it by
 * code. Packages belong to a user's collection, while the look belongs to a character and
 * remembers the id of the package it came from. Capture, import and apply copy the snapshot in
 * between, so a package and a look never share objects. Changes are made to the stored objects in
 * place and then reported to the state.
 */
import { randomBytes, randomUUID } from 'node:crypto'
import type { CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { collectionOf, lookOf, themesIn, type Look, type PackageRecord } from '../themes/theme-state'
import { ownCharacter } from './characters'

const PACKAGES = '/v1/themes/beauty-packages'
const GROUPS = [
  'shell.icons',
  'shell.typography',
  'wechat.chat',
  'wechat.page',
  'jianmian.chat',
  'jianmian.page',
  'friendcircle.page',
]

/**
 * A deep copy, so later edits of the look don't reach into the package. A group that the look
 * hasn't set is stored as an empty object, so a snapshot has all the groups listed above.
 */
const snapshotOf = ({ appearances, backgrounds }: Look): PackageRecord['snapshot'] =>
  structuredClone({
    appearances: Object.fromEntries(GROUPS.map((group) => [group, appearances[group] ?? {}])),
    backgrounds,
  })

/** A persona's whole look, kept under a name and passed on by a code. */
export const beautyPackages: CreateDomain = (backend) => {
  const userOf = (context: RequestContext) => context.get('session').userId
  const ownPackages = (context: RequestContext) => collectionOf(backend, userOf(context)).packages
  // Searches just the user's own packages, so somebody else's id gives the same 404 as an unknown
  // one.
  const opened = (context: RequestContext): PackageRecord => {
    const found = ownPackages(context).find(({ id }) => id === context.req.param('id'))
    if (!found) throw new ApiFailure(404, 'beauty_package_not_found', '美化包不存在')
    return found
  }
  const lookFor = (context: RequestContext, characterId: unknown) =>
    lookOf(backend, ownCharacter(backend, userOf(context), text(characterId)).id)
  // Searches the collections of all users, since a code is meant for others. Codes are made in
  // upper case, so typing one in lower case works too. Imported copies are passed over.
  const sharedAs = (given: unknown): PackageRecord => {
    const code = text(given).toUpperCase()
    const all = Object.values(themesIn(backend).collections).flatMap(({ packages }) => packages)
    const shared = all.find(({ shareCode, source }) => shareCode === code && source === 'created')
    if (!shared) throw new ApiFailure(404, 'share_code_not_found', '分享码不存在')
    return shared
  }
  // Puts the new package at the front, so lists show the newest first.
  const keep = (context: RequestContext, given: Omit<PackageRecord, 'id'>): PackageRecord => {
    const kept = { id: randomUUID(), ...given }
    ownPackages(context).unshift(kept)
    backend.state.changed()
    return kept
  }
  // isCurrent is worked out for each answer and not stored. Without a look it is false.
  const shown = (each: PackageRecord, look?: Look) => ({ ...each, isCurrent: look?.packageId === each.id })

  return {
    routes(app) {
      app.get(PACKAGES, (context) => {
        const look = lookFor(context, context.req.query('characterId'))
        const items = ownPackages(context).map((each) => shown(each, look))
        return context.json({ items, current: items.find(({ isCurrent }) => isCurrent) ?? null })
      })
      app.get(`${PACKAGES}/current-snapshot`, (context) =>
        context.json({ snapshot: snapshotOf(lookFor(context, context.req.query('characterId'))) }),
      )
      app.get(`${PACKAGES}/import-preview/:code`, (context) =>
        context.json(shown(sharedAs(context.req.param('code')))),
      )
      app.post(`${PACKAGES}/capture`, async (context) => {
        const { characterId, displayName } = await readJson(context)
        // Checked before the snapshot is taken, so a package without a title is never kept.
        if (!text(displayName)) throw new ApiFailure(400, 'display_name_required', '请输入美化包标题')
        const snapshot = snapshotOf(lookFor(context, characterId))
        const given = {
          displayName: text(displayName),
          source: 'created',
          shareCode: null,
          snapshot,
        } as const
        return context.json(shown(keep(context, given)))
      })
      app.post(`${PACKAGES}/import`, async (context) => {
        const { displayName, snapshot } = sharedAs((await readJson(context)).shareCode)
        const given = { displayName, source: 'imported', shareCode: null } as const
        // Copied again, so the importer's package stays as it is when the one who shared it
        // deletes theirs.
        return context.json(shown(keep(context, { ...given, snapshot: structuredClone(snapshot) })))
      })
      app.post(`${PACKAGES}/remove-current`, async (context) => {
        const look = lookFor(context, (await readJson(context)).characterId)
        // The look is emptied in place, because it is the stored object. The package itself stays
        // in the collection.
        Object.assign(look, { appearances: {}, backgrounds: {}, packageId: null })
        backend.state.changed()
        return context.json({ ok: true })
      })
      app.get(`${PACKAGES}/:id`, (context) => context.json(shown(opened(context))))
      app.delete(`${PACKAGES}/:id`, (context) => {
        const { id } = opened(context)
        const collection = collectionOf(backend, userOf(context))
        // Looks aren't touched: one that was made from this package keeps its appearance, and the
        // list then finds no current package for it.
        collection.packages = collection.packages.filter((each) => each.id !== id)
        backend.state.changed()
        return context.body(null, 204)
      })
      app.post(`${PACKAGES}/:id/share`, (context) => {
        const shared = opened(context)
        // A code, once given, stays, so sharing again answers with the same one. Four random bytes
        // make eight hex digits, such as 9F03A1C4.
        shared.shareCode ??= randomBytes(4).toString('hex').toUpperCase()
        backend.state.changed()
        return context.json(shown(shared))
      })
      app.post(`${PACKAGES}/:id/apply`, async (context) => {
        const applied = opened(context)
        const look = lookFor(context, (await readJson(context)).characterId)
        // Replaces appearances and backgrounds as a whole instead of merging them. The copy keeps
        // later edits of the look out of the package.
        Object.assign(look, structuredClone(applied.snapshot), { packageId: applied.id })
        backend.state.changed()
        return context.json(shown(applied, look))
      })
    },
  }
}
