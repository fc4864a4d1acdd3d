/*
 * Fills the sample permits for work at height, numbered from GC; with three works the fourth
 * permit starts again at the first. Heights are text, and all three exceed the 30 m that the last
 * measure speaks of.
 */
import type { Sample } from '../sampling'

export default {
  number: 'GC',
  works: [
    { WORK_CONTENT: '精馏塔 T-301 塔顶平台护栏修复', WORK_PLACE: '精馏装置区 T-301 塔顶', PROJECT_MANAGER: '高磊、丁伟', WORK_HIGH: '42' },
    { WORK_CONTENT: '火炬塔架航标灯更换', WORK_PLACE: '火炬区', PROJECT_MANAGER: '高磊', WORK_HIGH: '58.5' },
    { WORK_CONTENT: '锅炉烟囱爬梯防腐补漆', WORK_PLACE: '公用工程锅炉房烟囱', PROJECT_MANAGER: '马永刚、丁伟', WORK_HIGH: '35' },
  ],
  always: { HAZARD_IDENTIFICATION: '高处坠落,物体打击', SPECIAL_WORK: '' },
  measures: [
    ['作业人员身体条件符合要求'],
    ['作业人员着装符合作业要求'],
    ['作业人员佩戴符合标准要求的安全帽，系安全带，有可能散发有毒气体的场所携带正压式空气呼吸器或面罩备用'],
    ['作业人员携带有工具袋及安全绳'],
    ['现场搭设的脚手架、防护网、围栏符合安全规定'],
    ['垂直分层作业中间有隔离设施'],
    ['30m 以上高处作业配备通讯、联络工具'],
  ],
} satisfies Sample
