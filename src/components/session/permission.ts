// Says what a permission is for, before the phone asks for it.
import { dialog } from '@/kit/feedback'

const reasons = {
  CAMERA: ['相机和相册权限说明', '用于拍摄和选择现场照片、视频，以及扫描二维码'],
  ACCESS_FINE_LOCATION: ['位置权限说明', '用于记录隐患、检查和风险点所在的位置'],
} as const
const names = { CAMERA: 'camera', ACCESS_FINE_LOCATION: 'geolocation' } as const

const explained = new Set<string>()

async function isGranted(permission: keyof typeof names) {
  const status = await navigator.permissions?.query({ name: names[permission] as PermissionName }).catch(() => undefined)
  return status?.state === 'granted'
}

/** Resolves true when the use may go on. Explains each permission once a run, and never one that is granted. */
export async function openAuth(permission: keyof typeof names): Promise<boolean> {
  if (explained.has(permission) || await isGranted(permission)) return true
  const [title, message] = reasons[permission]
  const goesOn = await dialog.ask({ title, message, confirm: '继续' })
  if (goesOn) explained.add(permission)
  return goesOn
}
