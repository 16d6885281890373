/**
 * Runs the developers' page, where each form names a deed in its data-do attribute. Submitting a
 * form passes its fields to that deed as an object, and the outcome or the error is written to the
 * 'said' element. Deeds call the backend through post, change localStorage or open the app, and
 * the session in localStorage tells them which user they act for.
 */
const SESSION_KEY = 'corvane_auth_v1'
const session = () => JSON.parse(localStorage.getItem(SESSION_KEY) ?? 'null')
const userId = () => session()?.userId

async function post(path, body, headers = {}) {
  const answer = await fetch(path, {
    method: 'POST',
    headers: { 'content-type': 'application/json', ...headers },
    body: JSON.stringify(body),
  })
  // A refused call throws with the server's own words, which the submit handler then shows.
  if (!answer.ok) throw new Error(`${path}: ${await answer.text()}`)
  return answer.json()
}

const deeds = {
  async newcomer({ shell }) {
    // Gives 'u', eight hex digits, a hyphen and three more, so each newcomer gets a fresh name of
    // 13 characters.
    const username = `u${crypto.randomUUID().slice(0, 12)}`
    const account = { username, password: 'warm paper 1', deviceId: 'door' }
    const { accessToken, user } = await post('/v1/auth/register', account)
    const headers = { authorization: `Bearer ${accessToken}` }
    const world = await post('/v1/worldbooks', { name: '日常' }, headers)
    const persona = { characterType: 'persona', displayName: '小满', structuredProfile: { gender: '女' } }
    await post('/v1/characters', { ...persona, worldbookId: world.id }, headers)
    // Storage is cleared only after all calls have succeeded, so a failed one leaves the present
    // session alone. The new session has to be written after clearing, or it would be wiped too.
    localStorage.clear()
    localStorage.setItem(SESSION_KEY, JSON.stringify({ accessToken, userId: user.id }))
    location.href = `/app/?shell=${shell}`
  },
  open({ page, props }) {
    // An empty props field adds nothing, so the address has no props parameter then.
    const search = new URLSearchParams({ open: page, ...(props && { props }) })
    location.href = `/app/?${search}`
  },
  fault: ({ path, mode, times }) =>
    post('/local/fault', { path, mode, times: Number(times), userId: userId() }),
  // An empty payload is sent as {}. The user id comes last and so wins over a form field of that
  // name.
  command: ({ payload, ...command }) =>
    post('/local/command', { ...command, payload: JSON.parse(payload || '{}'), userId: userId() }),
  payApps(states) {
    for (const [app, state] of Object.entries(states)) localStorage.setItem(`local-phone.${app}`, state)
  },
  drop: () => post('/local/drop', { userId: userId() }),
  heal: () => post('/local/heal', {}),
}

for (const form of document.forms) {
  form.addEventListener('submit', async (event) => {
    event.preventDefault()
    const said = document.getElementById('said')
    try {
      await deeds[form.dataset.do](Object.fromEntries(new FormData(form)))
      said.value = 'Done.'
    } catch (error) {
      said.value = String(error)
    }
  })
}

document.getElementById('who').value = userId() ? `Signed in as ${userId()}.` : 'Nobody is signed in here.'

// Only the dev server knows the modules by their names.
const { registeredPages } = await import('/app/local-shell/registered-pages.ts').catch(() => ({}))
/**
 * Where the module can't be loaded, the list of suggestions stays empty and a page can still be
 * typed by hand.
 */
const names = registeredPages ? await registeredPages() : []
document.getElementById('pages').append(...names.map((value) => Object.assign(new Option(), { value })))
