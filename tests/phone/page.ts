// A page that holds nothing but the phone services, for their tests.
import { createApp, reactive } from 'vue'
import '@/styles/base.css'
import { type Page, pageKey } from '@/kit/pages'
import { openDocument } from '@/kit/phone/documents'
import { download } from '@/kit/phone/download'
import FaceCamera from '@/kit/phone/camera/FaceCamera.vue'
import { pickPictures, pickVideo } from '@/kit/phone/album/pictures'
import { fromBaidu, position, toBaidu } from '@/kit/phone/position'
import { scan } from '@/kit/phone/camera/scanner'
import { send } from '@/kit/phone/send'

/**
 * Reactive and shared through window.services, so a test can switch visible and the mounted camera
 * can follow.
 */
const page = reactive({ visible: true })

const services = {
  download, fromBaidu, openDocument, pickPictures, pickVideo, position, scan, send, toBaidu,
  page,
  // Each call mounts a new app on the body and returns its instance. The page it provides has
  // nothing but visible, hence the cast.
  showFaceCamera: () => createApp(FaceCamera, { hint: '请将人脸置于圆圈内' }).provide(pageKey, page as Page)
    .mount(document.body) as InstanceType<typeof FaceCamera>,
}

declare global {
  interface Window { services: typeof services }
}
// Code that a test runs in the browser can reach these functions through window alone.
window.services = services
