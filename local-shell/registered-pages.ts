/** "app/Page" of everything that can be opened; for the developer's door. */
export async function registeredPages(): Promise<string[]> {
  const { apps } = await import('@/shell/registrations')
  return apps.flatMap(({ appId, pages }) => Object.keys(pages).map((name) => `${appId}/${name}`))
}
