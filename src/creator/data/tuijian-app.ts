export function createTuijianApp() {
  return { actions: {} }
}
