// The packaged phone app, as Capacitor builds it. `npm run phone` prepares the projects for Android and iOS.
import type { CapacitorConfig } from '@capacitor/cli'
import { dependencies } from './package.json'

const config: CapacitorConfig = {
  appId: 'com.valdro.safety',
  appName: 'Valdro安全',
  webDir: 'dist/app',
  backgroundColor: '#0081ff',
  // What the pages hand to the phone holds passwords, so none of it goes into the phone's log.
  loggingBehavior: 'none',
  android: {
    // Pictures, films and web pages come from wherever the enterprise keeps them, also from servers without a certificate.
    allowMixedContent: true,
  },
  ios: {
    // An iPhone moves its page above the keyboard by itself; the plugin would keep it from doing so.
    includePlugins: Object.keys(dependencies).filter(name => name !== '@capacitor/keyboard'),
  },
  plugins: {
    // Android leaves a page that lies under the status bar as high as it was, with the keyboard over its lower half.
    Keyboard: { resizeOnFullScreen: true },
    // The pages are drawn under the status bar, whose text is light.
    StatusBar: { overlaysWebView: true, style: 'DARK' },
  },
}

export default config
