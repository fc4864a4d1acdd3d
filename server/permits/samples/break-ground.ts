/*
 * Fills the sample permits of the break-ground folder: the permits take the two works in turn,
 * `always` goes into each, and `number` begins numbers such as DT-<year>-0001. A checklist row
 * written as an object keeps its own fields.
 */
import type { Sample } from '../sampling'

export default {
  number: 'DT',
  works: [
    { WORK_PLACE: '合成车间东侧道路', JOB_CONTENT: '消防管线漏点开挖', WORK_CONTENT: '长 4m、宽 1.5m、深 1.8m，人工开挖，两侧放坡' },
    { WORK_PLACE: '污水处理站北侧', JOB_CONTENT: '新增检查井', WORK_CONTENT: '直径 2m、深 2.5m，机械开挖至 1.5m 后人工清底' },
  ],
  always: { HAZARD_IDENTIFICATION: '坍塌,触电,中毒和窒息', SPECIAL_WORK: '', CONTENT_IMG_PATH: '' },
  measures: [
    ['地下电力电缆已确认，保护措施已落实'],
    { PROTECTIVE_MEASURES: '已按施工方案图划线和立桩', SELECTIONA: '划线', SELECTIONB: '立桩' },
    ['地下供排水、消防管线、工艺管线已确认，保护措施已落实'],
    ['作业现场围栏、警戒线、警告牌、夜间警示灯已按要求设置'],
    ['已进行放坡处理和固壁支撑'],
    ['人员进出口和撤离安全措施已落实：梯子、修坡道'],
  ],
} satisfies Sample
