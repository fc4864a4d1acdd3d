import type { PermitMenu } from '@/components/session/permitKinds'
import Tower from '~icons/ph/crane-tower-duotone'

export default { place: 5, text: '吊装作业', entry: '吊装作业管理', server: 'hoisting', icon: Tower, tone: 'green' } satisfies PermitMenu
