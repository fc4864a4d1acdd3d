// The packaged phone app, as Capacitor builds it. `npm run phone` prepares the projects for Android and iOS.
import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = {
  appId: 'com.valdro.safety',
  appName: 'Valdro安全',
  webDir: 'dist/release',
  backgroundColor: '#0081ff',
  // What the pages hand to the phone holds passwords, so none of it goes into the phone's log.
  loggingBehavior: 'none',
  android: {
    // Pictures, films and web pages come from wherever the enterprise keeps them, also from servers without a certificate.
    allowMixedContent: true,
  },
  plugins: {
    // The app's own MainActivity keeps the pages clear of the keyboard and of the phone's keys.
    SystemBars: { insetsHandling: 'disable', style: 'DARK' },
    // The pages are drawn under the status bar, whose text is light.
    StatusBar: { overlaysWebView: true, style: 'DARK' },
  },
}

export default config
