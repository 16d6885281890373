/** When this client was built, as an ISO time stamp; it names the build everywhere. */
export const clientBuildId: string = import.meta.env.VITE_BUILD_ID ?? ''
