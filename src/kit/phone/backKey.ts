// Connects the phone's back key, and the swipe from the left edge of an iPhone, to the page stack.
import { platform } from './device'

export async function onBackKey(act: () => void): Promise<void> {
  if (platform === 'web') return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', act)
}
