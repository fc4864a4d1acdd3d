// The phone itself: which one it is, which version of the app it runs, and what lies outside the app.
import { Capacitor } from '@capacitor/core'
import { stores } from '@/common/settings'

export const platform = Capacitor.getPlatform() as 'android' | 'ios' | 'web'

/** Height in px of the phone's status bar, under which the pages are drawn. */
export async function statusBarHeight(): Promise<number> {
  if (platform === 'web') return 0
  const { StatusBar } = await import('@capacitor/status-bar')
  return (await StatusBar.getInfo()).height
}

/** The phone's maker in upper case. */
export async function brand(): Promise<string> {
  if (platform === 'web') return 'OTHER'
  const { Device } = await import('@capacitor/device')
  const { manufacturer } = await Device.getInfo()
  return manufacturer.toUpperCase() || 'OTHER'
}

/** A browser's tab can't be ended, nor an iPhone's app. */
export const canQuit = platform === 'android'

export async function quitApp(): Promise<void> {
  const { App } = await import('@capacitor/app')
  await App.exitApp()
}

/** Hands an address to the phone's system; false when it may not or can't be opened. */
export async function openOutside(address: string): Promise<boolean> {
  if (!/^https?:\/\//i.test(address) && address !== stores.market) return false
  if (platform === 'web') {
    window.open(address, '_blank', 'noopener')
    return true
  }
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return AppLauncher.openUrl({ url: address }).then(({ completed }) => completed, () => false)
}
