// The calls around the patrols of special equipment.
import { attach, attachedTo } from '../enterprise/attachments'
import { periodAgo } from '../enterprise/periods'
import { type Calls, Refusal } from '../http/call'
import { type Equipment, equipments, FAULT, nextStart, PATROL, record, REPAIRED } from './equipment'

/**
 * Answers the calls on special equipment and its patrols from the shared `equipments`. The list
 * shows each item with its next start and its number of patrols, and from there the calls lead to
 * its patrols or missed periods and to a single patrol with its pictures. `add` checks the whole
 * form before `record` stores the patrol, then attaches the pictures under the new id, by which
 * `goEdit` finds them.
 */
function found(id?: string): Equipment {
  const equipment = equipments.find(({ SPECIALEQUIPMENT_ID }) => SPECIALEQUIPMENT_ID === id)
  if (!equipment) throw new Refusal('设备不存在或已停用')
  return equipment
}

export const calls: Calls = {
  /** What has been done in its period stays listed. */
  'app/specialequipmentaqxj/list'({ query }) {
    const [count, currentPage] = [Number(query.showCount), Number(query.currentPage)]
    return {
      page: { totalPage: Math.ceil(equipments.length / count), currentPage },
      varList: equipments.slice((currentPage - 1) * count, currentPage * count).map(equipment => {
        // The nested arrays are taken out of the row; of the patrols only their number is sent.
        const { patrols, missed: _, ...row } = equipment
        return { ...row, PERIOD_START_DATE: nextStart(equipment), XJCOUNT: patrols.length }
      }),
    }
  },

  'app/specialequipmentaqxj/listByEquipment'({ fields }) {
    const { patrols, missed, PERIOD_NAME } = found(fields.SPECIALEQUIPMENT_ID)
    if (fields.IS_CHECKED === '0') return { varList: patrols.map(({ INSPECTIONCONTENT: _, ...row }) => row) }
    // `missed` holds how many periods back each gap lies, and `periodAgo` turns that into a start
    // and an end date.
    return { varList: missed.map(ago => periodAgo(PERIOD_NAME, ago)).map(([PERIOD_START_DATE, PERIOD_END_DATE]) => ({ PERIOD_START_DATE, PERIOD_END_DATE })) }
  },

  'app/specialequipmentaqxj/goEdit'({ fields }) {
    const id = fields.SPECIALEQUIPMENTAQXJ_ID ?? ''
    const pd = equipments.flatMap(({ patrols }) => patrols).find(({ SPECIALEQUIPMENTAQXJ_ID }) => SPECIALEQUIPMENTAQXJ_ID === id)
    if (!pd) throw new Refusal('巡检记录不存在')
    return { pd, faultImgs: attachedTo(id, FAULT), handleImgs: attachedTo(id, REPAIRED), inspectionImgs: attachedTo(id, PATROL) }
  },

  'app/specialequipmentaqxj/add'({ fields, files }) {
    const equipment = found(fields.SPECIALEQUIPMENT_ID)
    const { INSPECTOR = '', INSPECTIONTIME = '', INSPECTIONCONTENT = '', ISFAULT = '' } = fields
    const types = (fields.TYPES ?? '').split(',').filter(Boolean).map(Number)
    if (!INSPECTOR || !/^\d{4}-\d\d-\d\d$/.test(INSPECTIONTIME) || !INSPECTIONCONTENT || !['是', '否'].includes(ISFAULT)) throw new Refusal('巡检记录不完整')
    // TYPES names one type per picture, by place: three types need exactly `file0`, `file1` and
    // `file2`.
    if (types.length !== Object.keys(files).length || !types.every((_, place) => files[`file${place}`])) throw new Refusal('图片与类型不一致')
    // With a fault ("是") each of the three kinds needs a picture; without one, a patrol picture is
    // enough.
    if (!(ISFAULT === '是' ? [FAULT, REPAIRED, PATROL] : [PATROL]).every(type => types.includes(type))) throw new Refusal('缺少巡检图片')
    const { SPECIALEQUIPMENTAQXJ_ID } = record(equipment, { INSPECTOR, INSPECTIONTIME, INSPECTIONCONTENT, ISFAULT })
    types.forEach((type, place) => attach(SPECIALEQUIPMENTAQXJ_ID, type, files[`file${place}`]!))
  },
}
