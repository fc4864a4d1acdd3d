// The number on the app's icon.
import { platform } from './device'

export async function clearBadge(): Promise<void> {
  if (platform === 'web') return
  const { Badge } = await import('@capawesome/capacitor-badge')
  await Badge.clear().catch(() => { /* some phones show no numbers */ })
}
