import type { PermitMenu } from '@/components/session/permitKinds'
import Ladder from '~icons/ph/ladder-duotone'

export default { place: 4, text: '高处作业', entry: '高处作业管理', server: 'highwork', icon: Ladder, tone: 'blue' } satisfies PermitMenu
