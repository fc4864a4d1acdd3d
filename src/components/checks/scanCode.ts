// Reads a code that hangs on site; undefined when the user cancels.
import { scan } from '@/kit/phone/camera/scanner'
import { openAuth } from '../session/permission'

export const scanCode = async (): Promise<string | undefined> => (await openAuth('CAMERA') ? scan() : undefined)
