import type { PermitMenu } from '@/components/session/permitKinds'
import Lightning from '~icons/ph/lightning-duotone'

export default { place: 6, text: '临时用电作业', entry: '临时用电作业管理', server: 'electricity', icon: Lightning, tone: 'orange' } satisfies PermitMenu
