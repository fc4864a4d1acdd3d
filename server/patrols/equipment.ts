// The special equipment that is patrolled, and the patrols made so far.
import { attach } from '../enterprise/attachments'
import { periodAgo } from '../enterprise/periods'
import { photo, type Scene } from '../enterprise/sampleFiles'
import { newId } from '../http/call'

export const FAULT = 24
export const REPAIRED = 25
export const PATROL = 26

export interface Patrol {
  SPECIALEQUIPMENTAQXJ_ID: string
  INSPECTOR: string
  INSPECTIONTIME: string
  INSPECTIONCONTENT: string
  ISFAULT: string
  PERIOD_START_DATE: string
  PERIOD_END_DATE: string
}

export interface Equipment {
  SPECIALEQUIPMENT_ID: string
  EQUIPMENTNAME: string
  EQUIPMENTTYPENAME: string
  PERIOD_NAME: string
  /** Newest first. */
  patrols: Patrol[]
  /** How many periods ago nobody came. */
  missed: number[]
}

/** A patrol counts for the period in which it is recorded. */
export function record({ patrols, PERIOD_NAME }: Equipment, made: Pick<Patrol, 'INSPECTOR' | 'INSPECTIONTIME' | 'INSPECTIONCONTENT' | 'ISFAULT'>, ago = 0): Patrol {
  // The bounds come from the period name and `ago`, not from INSPECTIONTIME, so a patrol made late
  // still counts for the period named here. With the default 0 that is the current period.
  const [PERIOD_START_DATE, PERIOD_END_DATE] = periodAgo(PERIOD_NAME, ago)
  const patrol = { SPECIALEQUIPMENTAQXJ_ID: newId(), ...made, PERIOD_START_DATE, PERIOD_END_DATE }
  // Patrols go in at the front, so whoever records several must start with the oldest to keep the
  // list newest first.
  patrols.unshift(patrol)
  return patrol
}

/** The next period in which someone has to come. */
export const nextStart = ({ patrols, PERIOD_NAME }: Equipment) => {
  // Compares period starts as text. If a patrol already bears the start of the current period, the
  // answer is the start of the period after it (`-1`); otherwise the current one is still due and
  // its own start is returned.
  const [start] = periodAgo(PERIOD_NAME)
  return patrols.some(({ PERIOD_START_DATE }) => PERIOD_START_DATE === start) ? periodAgo(PERIOD_NAME, -1)[0] : start
}

function equipment(EQUIPMENTNAME: string, EQUIPMENTTYPENAME: string, PERIOD_NAME: string, made: number[] = [], missed: number[] = [], fault?: Scene): Equipment {
  const added: Equipment = { SPECIALEQUIPMENT_ID: newId(), EQUIPMENTNAME, EQUIPMENTTYPENAME, PERIOD_NAME, patrols: [], missed }
  // Oldest first, since `record` puts each one in front: `[1, 2, 4]` is recorded as 4, 2, 1 and
  // ends up as 1, 2, 4. The copy leaves `made` in its given order, which `made[0]` below relies
  // on.
  for (const ago of [...made].sort((one, other) => other - one)) {
    // At most one patrol finds the fault: the one listed first in `made`. For `[0, 1]` with a
    // scene that is the patrol of the current period.
    const hasFault = Boolean(fault) && ago === made[0]
    const { SPECIALEQUIPMENTAQXJ_ID: id } = record(added, {
      INSPECTOR: hasFault ? '李国强' : '陈大勇', INSPECTIONTIME: periodAgo(PERIOD_NAME, ago)[0].slice(0, 10), ISFAULT: hasFault ? '是' : '否',
      INSPECTIONCONTENT: hasFault ? '外观、仪表、密封点逐项检查，发现一处故障，已当场处理' : '外观、仪表、密封点逐项检查，运行正常',
    }, ago)
    attach(id, PATROL, photo(fault ?? 'flange', true))
    if (fault && hasFault) {
      attach(id, FAULT, photo(fault))
      attach(id, REPAIRED, photo(fault, true))
    }
  }
  return added
}

export const equipments: Equipment[] = [
  equipment('R-201 加氢反应釜', '压力容器', '每日', [1, 2, 4], [3, 5], 'flange'),
  equipment('装卸台 2 号鹤管', '压力管道元件', '每日', [0, 1], [], 'cabinet'),
  equipment('3 号叉车', '场（厂）内专用机动车辆', '每日'),
  equipment('T-102 甲醇储罐', '压力容器', '每周', [1, 2], [3]),
  equipment('20 t 桥式起重机', '起重机械', '每周', [0, 1], [], 'railing'),
  equipment('液氨管道 LA-3', '压力管道', '每旬', [1], [2]),
  equipment('导热油炉', '锅炉', '每旬', [0, 1]),
  equipment('1 号客货电梯', '电梯', '每月', [1]),
  equipment('燃气锅炉', '锅炉', '每季度', [1]),
  ...Array.from({ length: 120 }, (_, place) => equipment(`安全阀 SV-${String(place + 1).padStart(3, '0')}`, '安全附件', '每月')),
]
