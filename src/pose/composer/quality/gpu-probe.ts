/**
 * Asks the browser through a throwaway canvas which graphics card it draws with and whether WebGL
 * 2 is available. probeGpu tries WebGL 2 first and WebGL 1 after it; with no context or after an
 * error it returns empty names and false, so callers needn't catch anything. Both probes hand
 * their context back before they return.
 */
export interface GpuProbe {
  readonly renderer: string
  readonly vendor: string
  readonly webgl2: boolean
}

type Context = WebGLRenderingContext | WebGL2RenderingContext

/** Phones allow few drawing contexts at a time: a probe gives its own back at once. */
function release(context: Context): void {
  try {
    // Where the extension is missing nothing is released here, and the browser frees the context
    // in its own time.
    context.getExtension('WEBGL_lose_context')?.loseContext()
  } catch (error) {
    console.info('[quality] the probe kept its drawing context', error)
  }
}

export function probeGpu(): GpuProbe {
  try {
    const canvas = document.createElement('canvas')
    const second = canvas.getContext('webgl2')
    const context: Context | null = second ?? canvas.getContext('webgl')
    if (!context) return { renderer: '', vendor: '', webgl2: false }
    // Without this extension the plain names are read, which may be more general.
    const names = context.getExtension('WEBGL_debug_renderer_info')
    const read = (parameter: number): string => String(context.getParameter(parameter) ?? '')
    const probe = {
      renderer: read(names ? names.UNMASKED_RENDERER_WEBGL : context.RENDERER),
      vendor: read(names ? names.UNMASKED_VENDOR_WEBGL : context.VENDOR),
      webgl2: second !== null,
    }
    // Must follow the reads, because a lost context answers getParameter with null.
    release(context)
    return probe
  } catch (error) {
    console.info('[quality] the graphics card told nothing', error)
    return { renderer: '', vendor: '', webgl2: false }
  }
}

export function hasWebGL2(): boolean {
  try {
    const context = document.createElement('canvas').getContext('webgl2')
    if (!context) return false
    release(context)
    return true
  } catch {
    return false
  }
}
