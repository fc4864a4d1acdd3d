// Keeps the screen upright. The packaged app is locked by its own settings, a browser only when it fills the screen.
export async function lockPortrait(): Promise<void> {
  const orientation = screen.orientation as { lock?: (to: string) => Promise<void> } | undefined
  await orientation?.lock?.('portrait-primary').catch(() => { /* a browser's window stays free */ })
}
