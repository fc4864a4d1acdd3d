// Which web pages the app shows within its own, and what they may do there.

/** What a frame gets for an address; undefined unless it is a web address or a page of the app's own. */
export function framed(address: string, app = location.href): { sandbox: string, src: string } | undefined {
  // An empty address would show the app within itself.
  if (!address) return undefined
  let url: URL
  try {
    url = new URL(address, app)
  } catch {
    return undefined
  }
  // Not the origin: of an iPhone's app, which stands at capacitor:, not every web view can tell one.
  const { protocol, host } = new URL(app)
  const isOwn = url.protocol === protocol && url.host === host
  if (!isOwn && !['http:', 'https:'].includes(url.protocol)) return undefined
  // A page of the app's own would reach into the app if it kept its origin.
  return { sandbox: `allow-scripts allow-forms allow-popups${isOwn ? '' : ' allow-same-origin'}`, src: url.href }
}
