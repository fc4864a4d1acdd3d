import type { PermitMenu } from '@/components/session/permitKinds'
import Road from '~icons/ph/traffic-cone-duotone'

export default { place: 8, text: '断路作业', entry: '断路作业管理', server: 'cutroad', icon: Road, tone: 'teal' } satisfies PermitMenu
