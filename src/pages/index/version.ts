// Whether the server asks for a newer app, and where this phone gets it.
import { stores } from '@/common/tool'
import type { platform } from '@/kit/phone/device'

/** Compares two versions number by number: 2.4.10 comes after 2.4.9. */
export function isNewer(version: string, installed: string): boolean {
  const [theirs, ours] = [version, installed].map(text => text.split('.').map(part => Number.parseInt(part, 10) || 0)) as [number[], number[]]
  for (let place = 0; place < Math.max(theirs.length, ours.length); place += 1) {
    const difference = (theirs[place] ?? 0) - (ours[place] ?? 0)
    if (difference) return difference > 0
  }
  return false
}

export function downloadAddress(on: typeof platform, brand: string): string {
  if (on !== 'android') return stores.apple
  if (brand === 'XIAOMI') return stores.xiaomi
  if (brand === 'VIVO') return stores.vivo
  return ['OPPO', 'ONEPLUS', 'HUAWEI'].includes(brand) ? stores.market : encodeURI(stores.package)
}
