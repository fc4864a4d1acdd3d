/*
 * Supplies the sample data for blind-board permits: the works, the fields they have in common, the
 * parts and the checklist. The picture is stored once, when the module loads, and its path is
 * shared through `always`. `satisfies` checks the shape while keeping the exact types of the
 * literals.
 */
import { keepFile } from '../../enterprise/files'
import { photo } from '../../enterprise/sampleFiles'
import type { Sample } from '../sampling'

const BOARD_PATH = keepFile(photo('flange'))

export default {
  number: 'MB',
  works: [
    { NAME: 'R-102 反应釜甲苯进料线', WORK_USER: '陈大勇、丁伟', MEDIUM: '甲苯', TEMPERATURE: '35℃', PRESSURE: '0.3MPa' },
    { NAME: 'V-201 甲醇储罐出料线', WORK_USER: '丁伟', MEDIUM: '甲醇', TEMPERATURE: '常温', PRESSURE: '0.1MPa' },
  ],
  always: { BOARD_HARM: '火灾,中毒和窒息', SPECIAL_WORK: '', BOARD_PATH },
  parts: [
    { BOARD_MATERIAL: 'Q235B', BOARD_SPECIFICATION: 'DN80 PN16', BOARD_NO: 'MB-01' },
    { BOARD_MATERIAL: '304', BOARD_SPECIFICATION: 'DN50 PN16', BOARD_NO: 'MB-02' },
  ],
  measures: [
    ['在管道、设备上作业时，降低系统压力，作业点应为常压'],
    ['在有毒介质的管道、设备上作业时，穿戴适合的防护用具'],
    ['火灾爆炸场所，作业人员穿防静电工作服、工作鞋，作业时使用防爆灯具和防爆工具'],
    ['火灾爆炸场所的气体管道，距作业地点 30m 内无其他动火作业'],
    ['在强腐蚀性介质的管道、设备上作业时，作业人员采取防止酸碱灼伤的措施'],
    // A template may carry a mark.
    { PROTECTIVE_MEASURES: '同一管道上不同时进行两处以上的盲板抽堵作业', STATUS: '1' },
  ],
} satisfies Sample
