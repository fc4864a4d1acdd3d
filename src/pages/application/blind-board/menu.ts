import type { PermitMenu } from '@/components/session/permitKinds'
import Pipe from '~icons/ph/pipe-duotone'

export default { place: 2, text: '盲板抽堵作业', entry: '盲板抽堵作业管理', server: 'blindboard', icon: Pipe, tone: 'teal' } satisfies PermitMenu
