import type { PermitMenu } from '@/components/session/permitKinds'
import Hole from '~icons/ph/cylinder-duotone'

export default { place: 1, text: '受限空间\n安全作业', entry: '受限空间作业管理', server: 'confinedspace', icon: Hole, tone: 'violet' } satisfies PermitMenu
