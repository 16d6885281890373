/*
 * Serves group chats under one base path: creating a group, changing its name or avatar, and
 * listing, inviting and removing members. Requests name characters by id, while the conversation
 * keeps its members as virtual account ids, so ids are first resolved to the user's own characters
 * and then reduced to accounts. Changes of membership alter memberAccounts first and then go
 * through announce, which puts a system line into the chat and signals the creator's conversation
 * list.
 */
import { randomUUID } from 'node:crypto'
import { dataChanged } from '../chat/data-changed'
import { conversationFor, deliver } from '../chat/delivery'
import { accountOf } from '../chat/message-routes'
import { chatIn, membersOf, preciseNow, type Conversation } from '../chat/records'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { findByVirtualAccount, ownCharacter, type CharacterRecord } from './characters'
import { mediaUrl, onMediaUseAsked, ownMediaKey } from './media'

const BASE = '/v1/rerazozivuriv/groups'

/** Conversations of a persona with several characters. */
export const groups: CreateDomain = (backend) => {
  // A conversation of another kind gets the same answer as a missing group, so callers can rely on
  // memberAccounts and groupName belonging to a group.
  const groupOf = (context: RequestContext, account: string): Conversation => {
    const group = conversationFor(backend, account, context.req.param('id') ?? '')
    if (group.kind !== 'group') throw new ApiFailure(404, 'group_not_found_or_deleted')
    return group
  }
  // Anything but an array counts as an empty list. Blank ids are dropped and the Set removes
  // repeats, so ['a', 'a', ''] leads to one lookup of 'a'.
  const charactersFrom = (context: RequestContext, ids: unknown): CharacterRecord[] =>
    [...new Set(Array.isArray(ids) ? ids.map(text).filter(Boolean) : [])].map((id) =>
      ownCharacter(backend, context.get('session').userId, id),
    )

  // A falsy key becomes null, which is how PATCH clears the avatar; other keys pass ownMediaKey
  // first.
  const avatarUrl = (userId: string, objectKey: unknown) =>
    objectKey ? mediaUrl(ownMediaKey(backend, userId, objectKey)) : null

  // Groups store the avatar's URL and not its key, so the key asked about is turned into a URL the
  // same way before comparing. Both sides must keep using mediaUrl, or an avatar in use would not
  // be recognised.
  onMediaUseAsked(backend, (key) =>
    Object.values(chatIn(backend).conversations).some((each) => each.groupAvatarUrl === mediaUrl(key)),
  )

  return {
    routes(app) {
      app.post(BASE, async (context) => {
        const body = await readJson(context)
        const account = accountOf(backend, context, body)
        // The inviting persona is put first in memberAccounts below, so it is taken out here to
        // keep it from being listed twice.
        const guests = charactersFrom(context, body.memberCharacterIds).filter(
          ({ virtualAccountId }) => virtualAccountId !== account,
        )
        // Checked after the filter: a request that names nobody but the persona itself fails too.
        if (guests.length < 1) throw new ApiFailure(400, 'group_members_required', '请选择群成员')
        const group: Conversation = {
          conversationLocalId: randomUUID(),
          conversationId: randomUUID(),
          kind: 'group',
          memberAccounts: [account, ...guests.map(({ virtualAccountId }) => virtualAccountId)],
          groupName: text(body.name),
          groupAvatarUrl: null,
          createdByUserId: context.get('session').userId,
          lastOrder: 0,
          createdAt: preciseNow(),
        }
        // The key is conversationLocalId, the same id the client receives as groupId and sends
        // back in later paths.
        chatIn(backend).conversations[group.conversationLocalId] = group
        announce(backend, group, `${nameOf(backend, account)}邀请${namesOf(guests)}加入了群聊`)
        return context.json({ groupId: group.conversationLocalId, name: group.groupName })
      })

      app.patch(`${BASE}/:id`, async (context) => {
        const { userId } = context.get('session')
        // Looked up directly and not through groupOf, because editing depends on which user
        // created the group, not on which persona is a member.
        const group = chatIn(backend).conversations[context.req.param('id')]
        if (!group || group.kind !== 'group' || group.createdByUserId !== userId || group.deletedAt) {
          throw new ApiFailure(404, 'group_not_found_or_deleted')
        }
        const body = await readJson(context)
        // Only fields present in the body are touched; a missing name or avatarObjectKey leaves
        // the old value.
        if ('name' in body) group.groupName = text(body.name)
        if ('avatarObjectKey' in body) group.groupAvatarUrl = avatarUrl(userId, body.avatarObjectKey)
        dataChanged(backend, userId, 'conversations')
        return context.json({ name: group.groupName, groupAvatarUrl: group.groupAvatarUrl })
      })

      app.get(`${BASE}/:id/members`, (context) => {
        const group = groupOf(context, accountOf(backend, context))
        return context.json({
          items: membersOf(backend, group).map((member) => ({
            characterId: member.id,
            virtualAccountId: member.virtualAccountId,
            displayName: member.displayName,
            characterType: member.characterType,
            avatarUrl: member.avatarUrl || null,
          })),
          groupName: group.groupName,
          groupAvatarUrl: group.groupAvatarUrl,
          createdByUserId: group.createdByUserId,
        })
      })

      app.post(`${BASE}/:id/members`, async (context) => {
        const body = await readJson(context)
        const account = accountOf(backend, context, body)
        const group = groupOf(context, account)
        // People already in the group are skipped, so repeating an invitation adds nobody,
        // announces nothing and answers with added: 0.
        const guests = charactersFrom(context, body.characterIds).filter(
          ({ virtualAccountId }) => !group.memberAccounts.includes(virtualAccountId),
        )
        if (guests.length) {
          group.memberAccounts.push(...guests.map(({ virtualAccountId }) => virtualAccountId))
          announce(backend, group, `${nameOf(backend, account)}邀请${namesOf(guests)}加入了群聊`)
        }
        return context.json({ added: guests.length })
      })

      app.delete(`${BASE}/:id/members`, (context) => {
        const account = accountOf(backend, context)
        const group = groupOf(context, account)
        // The query names a character id, but removal works on its account, hence the lookup among
        // the members. Without the parameter nothing matches and the answer is 404.
        const leaving = membersOf(backend, group).find(({ id }) => id === context.req.query('characterId'))
        if (!leaving) throw new ApiFailure(404, 'group_member_not_found')
        // Done before announce, which therefore hands deliver a group that no longer lists the one
        // who left.
        group.memberAccounts = group.memberAccounts.filter((each) => each !== leaving.virtualAccountId)
        // Removing oneself is worded as leaving, removing someone else as being taken out by the
        // acting persona.
        const isLeaving = leaving.virtualAccountId === account
        const remover = nameOf(backend, account)
        announce(
          backend,
          group,
          isLeaving ? `${remover}退出了群聊` : `${remover}将${leaving.displayName}移出了群聊`,
        )
        return context.json({ ok: true })
      })
    },
  }
}

const nameOf = (backend: Backend, account: string) =>
  findByVirtualAccount(backend, account)?.displayName ?? ''
const namesOf = (people: CharacterRecord[]) => people.map(({ displayName }) => displayName).join('、')

/**
 * The line has no sender and the kind 'system'. The change signal goes to the group's creator,
 * whichever persona acted, and is skipped when no creator is recorded.
 */
function announce(backend: Backend, group: Conversation, body: string): void {
  deliver(backend, group, { senderVirtualAccountId: null, messageKind: 'system', body })
  if (group.createdByUserId) dataChanged(backend, group.createdByUserId, 'conversations')
}
