// A page that holds nothing but the phone services, for their tests.
import '@/styles/base.css'
import { openDocument } from '@/kit/phone/documents'
import { captureFace } from '@/kit/phone/face'
import { pickPictures, pickVideo } from '@/kit/phone/pictures'
import { fromBaidu, position, toBaidu } from '@/kit/phone/position'
import { scan } from '@/kit/phone/scanner'
import { send } from '@/kit/phone/send'

const services = { captureFace, fromBaidu, openDocument, pickPictures, pickVideo, position, scan, send, toBaidu }

declare global {
  interface Window { services: typeof services }
}
window.services = services
