import type { PermitMenu } from '@/components/session/permitKinds'
import Fire from '~icons/ph/fire-duotone'

export default { place: 7, text: '动火作业', entry: '动火作业管理', server: 'hotwork', icon: Fire, tone: 'red' } satisfies PermitMenu
