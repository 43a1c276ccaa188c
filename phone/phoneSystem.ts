// The service worker runs this, too.

type Browser = { userAgent: string; maxTouchPoints?: number }

/**
 * Whether the browser runs on an iPhone or an iPad. An iPad may call itself a Macintosh, but unlike one it has touch
 * points. A service worker is not told of these, so there the browser of a Macintosh counts as that of an iPad: it is the
 * same one.
 */
export const isIPhone = ({ userAgent, maxTouchPoints = 5 }: Browser = navigator): boolean =>
  /iPhone|iPad|iPod/.test(userAgent) ||
  (maxTouchPoints > 1 && /Macintosh(?!.* (Chrome|Firefox)\/)/.test(userAgent))
