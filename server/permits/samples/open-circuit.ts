/*
 * Fills the sample road-closure permits and gives them a drawing. The drawing is stored while the
 * module loads, before the samples are built, and its path reaches each permit through `always`.
 */
import routes from '../../samples/escape-routes.svg?raw'
import { keepFile } from '../../enterprise/files'
import { drawing } from '../../enterprise/sampleFiles'
import type { Sample } from '../sampling'

/**
 * Stored once per load, so all samples of this kind point to the same file; a call per permit
 * would store it again each time.
 */
const CONTENT_IMG_PATH = keepFile(drawing('road', routes))

export default {
  number: 'DL',
  works: [
    { OTHER_DEPT: '消防气防站、储运车间', WORK_REASON: '3 号路地下消防管线更换', WORK_CONTENT: '3 号路罐区至合成车间段封闭，车辆绕行 5 号路' },
    { OTHER_DEPT: '消防气防站', WORK_REASON: '管廊吊装占道', WORK_CONTENT: '2 号路单侧封闭，留 4m 消防通道' },
  ],
  always: { HAZARD_IDENTIFICATION: '车辆伤害,坍塌', SPECIAL_WORK: '', CONTENT_IMG_PATH },
  measures: [
    ['作业前，制定交通组织方案，并已通知相关部门或单位'],
    { PROTECTIVE_MEASURES: '作业前，在断路的路口和相关道路上设置交通警示标志', SELECTIONA: '警示标志', SELECTIONB: '警示标志和交通疏导人员' },
    ['在作业区附近设置路栏、道路作业警示灯、导向标等交通警示设施'],
    ['夜间作业设置警示红灯'],
  ],
} satisfies Sample
