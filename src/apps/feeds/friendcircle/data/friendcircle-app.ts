export function createFriendCircleApp() {
  return { actions: {}, api: {} }
}
