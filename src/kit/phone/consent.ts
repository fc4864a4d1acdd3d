// The consent that an Android app needs before it uses the phone's services. It is asked once, at the first start.
import { dialog } from '../feedback'
import { platform, quitApp } from './device'
import { read, write } from './storage'

const question = {
  title: '用户协议与隐私政策',
  message: '使用前请阅读登录页上的《用户协议》和《隐私政策》。应用会在您使用相应功能时申请相机、相册和位置权限，并读取设备信息用于消息推送和版本更新。',
  confirm: '同意',
  cancel: '不同意',
}

async function ask(): Promise<void> {
  if (platform !== 'android' || await read('privacyConsent')) return
  if (await dialog.ask(question)) return write('privacyConsent', true)
  await quitApp()
  // Nothing that waits for the consent may go on.
  return new Promise(() => {})
}

let consent: Promise<void> | undefined

/** Resolves once the user has agreed; an app that he doesn't agree to ends. */
export const privacyConsent = (): Promise<void> => consent ??= ask()
