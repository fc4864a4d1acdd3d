// The phone itself: which one it is, how high its status bar stands, and leaving the app.
import { Capacitor } from '@capacitor/core'

export const platform = Capacitor.getPlatform() as 'android' | 'ios' | 'web'
