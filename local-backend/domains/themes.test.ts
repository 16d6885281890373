// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import type { LocalBackend } from '../server'
import { startLocalServer } from '../test-server'

let server: LocalBackend
// Each test gets its own server, which is why both can register the name anna.
beforeEach(() => {
  server = startLocalServer()
})

/**
 * One loose shape for the answers of many routes. It is only a cast, so apart from status a field
 * is there only if the route called sends it.
 */
interface Answer {
  status: number
  id: string
  accessToken: string
  shareCode: string
  resolvedSlots: Record<string, string>
  affected: { name: string }[]
}

/** Somebody with one persona. */
async function person(username: string) {
  // Empty for the registration itself. The closure below reads the variable at each call, so
  // requests made after the assignment carry the real token.
  let token = ''
  const call = async (route: string, body?: object): Promise<Answer> => {
    const [method, address] = route.split(' ') as [string, string]
    const response = await server.fetch(
      new Request(`http://localhost/v1/${address}`, {
        method,
        headers: { 'content-type': 'application/json', authorization: `Bearer ${token}` },
        body: body && JSON.stringify(body),
      }),
    )
    // An answer without a JSON body, such as the 204 of a delete, would make json() reject; it
    // becomes an empty object instead.
    const answer = (await response.json().catch(() => ({}))) as Answer
    // The status comes after the spread, so the HTTP status wins over a body field of the same
    // name.
    return { ...answer, status: response.status }
  }
  const registered = await call('POST auth/register', { username, password: 'warm paper 1', deviceId: 'd' })
  token = registered.accessToken
  const world = await call('POST worldbooks', { name: '日常' })
  const structuredProfile = { gender: '女', role_summary: '写字的人' }
  const { id } = await call('POST characters', {
    characterType: 'persona',
    displayName: username,
    worldbookId: world.id,
    structuredProfile,
  })
  return { call, id, home: () => call(`GET characters/${id}/shell/profile?surface=web`) }
}

test('a persona wears a theme with icons of its own, until the theme is gone', async () => {
  const { call, id, home } = await person('anna')
  const icons = (values: object) =>
    call('PATCH themes/appearance-preferences/shell.icons', { characterId: id, values })
  const preset = await call('POST themes/presets', {
    displayName: '我的',
    values: { 'system.color.primary': '#36f' },
  })
  await call(`PATCH characters/${id}/shell/profile?surface=web`, { themePresetId: preset.id })
  await icons({ 'system.icon.app.tarvo': 'image:bag.png' })
  await icons({ 'system.icon.dock.home': 'image:home.png' })
  // Both icon patches have to show here: the second one names only the dock icon and must not wipe
  // the first. The stored "image:bag.png" comes out as "bag.png", without its prefix.
  expect((await home()).resolvedSlots).toEqual({
    'system.color.primary': '#36f',
    'system.icon.app.tarvo': 'bag.png',
    'system.icon.dock.home': 'home.png',
  })
  // Has to be asked before the delete below, while the persona still wears the preset.
  expect((await call(`GET themes/presets/${preset.id}/impact`)).affected).toEqual([{ name: 'anna' }])

  await icons({})
  await call(`DELETE themes/presets/${preset.id}`)
  expect(await home()).toMatchObject({ themePresetId: null, resolvedSlots: {} })
  // A preset that isn't the user's own is refused with 403 on editing.
  expect((await call('PATCH themes/presets/official-pink', { displayName: 'x' })).status).toBe(403)
})

test('a whole look passes from one person to another by its code', async () => {
  const anna = await person('anna')
  const ben = await person('ben')
  const sea = { characterId: anna.id, wallpaperId: 'official-sea' }
  await anna.call('PATCH themes/background-preferences/shell.desktop', sea)
  // The capture takes the look as it is now, so the wallpaper has to be set before it.
  const { id } = await anna.call('POST themes/beauty-packages/capture', {
    characterId: anna.id,
    displayName: '海',
  })
  const { shareCode } = await anna.call(`POST themes/beauty-packages/${id}/share`)
  const refused = await ben.call('POST themes/beauty-packages/import', { shareCode: 'nothing' })
  expect(refused).toMatchObject({ status: 404, message: '分享码不存在' })
  const imported = await ben.call('POST themes/beauty-packages/import', { shareCode })
  const target = { characterId: anna.id }
  // The package is Ben's own by now, but the character is Anna's. He can't dress her, and the
  // answer is 404.
  expect((await ben.call(`POST themes/beauty-packages/${imported.id}/apply`, target)).status).toBe(404)
  await ben.call(`POST themes/beauty-packages/${imported.id}/apply`, { characterId: ben.id })
  expect(await ben.home()).toMatchObject({ wallpaperUrl: '/media/wallpapers/sea.svg' })
  await ben.call('POST themes/beauty-packages/remove-current', { characterId: ben.id })
  // Removing the current package also takes off the wallpaper that came with it.
  expect(await ben.home()).toMatchObject({ wallpaperUrl: null })
})
