/**
 * Runs in the page: its maps work, but draw nothing. Without a graphics card, drawing would cost more than the rest of
 * the application.
 */
export function drawNothing(): void {
  const { prototype } = WebGL2RenderingContext
  const answers: Record<string, unknown> = {
    getContextAttributes: {},
    getExtension: null,
    getParameter: 4096,
    getShaderParameter: true,
    // The map then takes each of its programs for one that could not be created, and goes on without it.
    getProgramParameter: 0,
    checkFramebufferStatus: prototype.FRAMEBUFFER_COMPLETE,
    isContextLost: false,
    getError: 0,
  }
  const idle = new Proxy(prototype, {
    get(_, name: string) {
      const constant = Object.getOwnPropertyDescriptor(prototype, name)?.value
      return typeof constant === 'number' ? constant : () => (name in answers ? answers[name] : {})
    },
    set: () => true,
  })
  const { getContext } = HTMLCanvasElement.prototype
  HTMLCanvasElement.prototype.getContext = function (
    this: HTMLCanvasElement,
    kind: string,
    ...rest: unknown[]
  ) {
    return kind.startsWith('webgl') ? idle : getContext.apply(this, [kind, ...rest] as never)
  } as typeof getContext
}
