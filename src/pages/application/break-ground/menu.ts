import type { PermitMenu } from '@/components/session/permitKinds'
import Shovel from '~icons/ph/shovel-duotone'

export default { place: 3, text: '动土作业', entry: '动土作业管理', server: 'breakground', icon: Shovel, tone: 'orange' } satisfies PermitMenu
