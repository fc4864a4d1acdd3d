// The number on the app's icon.
import { platform } from './device'

export async function clearBadge(): Promise<void> {
  if (platform === 'web') return
  const { Badge } = await import('@capawesome/capacitor-badge')
  // An iPhone would ask the user for it, and then never again for the notifications themselves.
  if ((await Badge.checkPermissions()).display !== 'granted') return
  await Badge.clear().catch(() => { /* some phones show no numbers */ })
}
