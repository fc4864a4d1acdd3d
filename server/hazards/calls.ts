// The calls around a hazard: report, lists, rectification, review and acceptance.
import { attachedTo, detachAll } from '../enterprise/attachments'
import { type Calls, newId, now, Refusal } from '../http/call'
import { records } from '../checks/record'
import { people } from '../enterprise/people'
import {
  type Acceptance, foundHazard, hazards, isMajor, kinds, passesFilters, passOnRectified, saveReport, type Scheme, schemeFields, selected, shownAcceptance,
  shownHazard, waitingFor,
} from './record'
import './samples'

/** What the photo identification finds; which of them, depends on the photo. */
const findings = [
  ['消防通道内堆放物料，影响人员疏散和消防救援', '立即清理通道，划定禁止堆放区域并定期巡查', '《中华人民共和国消防法》第二十八条'],
  ['配电箱门未关闭，存在触电和短路风险', '关闭并锁好箱门，检查箱内接线', '《用电安全导则》GB/T 13869 第 6 条'],
  ['临边防护缺失，存在高处坠落风险', '恢复防护栏杆，恢复前设置警戒线', '《固定式钢梯及平台安全要求》GB 4053.3'],
]

/** The enterprise principal accepts what has been done about a major hazard. */
const principal = people.find(({ NAME }) => NAME === '沈博文')!

/**
 * Only id and description leave here; both check lists at the end use it, so they send no names
 * and no state.
 */
const listed = (list: typeof hazards) => list.map(({ HIDDEN_ID, HIDDENDESCR }) => ({ HIDDEN_ID, HIDDENDESCR }))

/**
 * Each handler gets the user that `run` has looked up. What it returns is spread over `result:
 * 'success'`, and a thrown Refusal becomes the reply's result and message. Handlers check first
 * and change afterwards, so a refused call leaves the hazard as it was.
 */
export const calls: Calls = {
  'app/hidden/appAdd': ({ fields, user }) => ({ pd: { HIDDEN_ID: saveReport(fields, '1', user).HIDDEN_ID } }),
  'app/hidden/add': ({ fields, user }) => ({ pd: { HIDDEN_ID: saveReport(fields, fields.SOURCE === '2' ? '2' : '3', user).HIDDEN_ID } }),
  'app/hidden/edit'({ fields, user }) {
    // The stored source is used, whatever the client sends, because saveReport acts on it: '1'
    // goes through passOnReported again, while '2' and '3' keep their state.
    const { HIDDEN_ID, SOURCE } = foundHazard(fields.HIDDEN_ID, user)
    saveReport(fields, SOURCE, user)
    return { pd: { HIDDEN_ID } }
  },

  'app/hidden/delete'({ fields, user }) {
    const hazard = foundHazard(fields.HIDDEN_ID, user)
    // The finder is compared as an object, so `user` has to be the very Person that was saved with
    // the report.
    if (hazard.state !== '0' || hazard.finder !== user) throw new Refusal('该隐患已提交，不能删除')
    // Removed in place, because other modules hold this same array.
    hazards.splice(hazards.indexOf(hazard), 1)
    detachAll(hazard.HIDDEN_ID)
    // The check item that led to this hazard loses its ISNORMAL answer too, or it would still
    // point to a hazard that is gone.
    const item = records.flatMap(({ items }) => items).find(({ RECORDITEM_ID }) => RECORDITEM_ID === hazard.RECORDITEM_ID)
    if (item) item.ISNORMAL = undefined
  },

  'app/hidden/identifyImg'({ files }) {
    if (!files.FFILE) throw new Refusal('没有收到照片')
    // The size in bytes chooses the finding, so the same photo gets the same answer each time:
    // 100000 % 3 is 1, the second entry.
    const [hiddenDescr, rectificationSuggestions, legalBasis] = findings[files.FFILE.content.length % findings.length]!
    // Each entry is itself JSON text inside the JSON reply, so the receiver has to parse it once
    // more.
    return { aiHiddens: [JSON.stringify({ hiddenDescr, rectificationSuggestions, legalBasis })] }
  },

  'app/hidden/list'({ fields, user }) {
    // An unknown or missing selector matches no entry in `selections` and gives an empty list, not
    // an error.
    const found = selected(fields.DISPOSESTATE ?? '', user).filter(hazard => passesFilters(hazard, fields))
    const showCount = Number(fields.showCount || 10)
    // Pages count from 1: page 3 with 10 a page starts at index 20. A page past the end is empty,
    // while totalResult still tells the full number.
    const start = (Number(fields.currentPage || 1) - 1) * showCount
    return { page: { totalResult: found.length }, varList: found.slice(start, start + showCount).map(shownHazard) }
  },

  'app/hidden/goEdit'({ fields, user }) {
    const hazard = foundHazard(fields.HIDDEN_ID, user)
    const { HIDDEN_ID, scheme, acceptances } = hazard
    // Each acceptance has photos under its own id. Below, cImgs joins those of the last acceptance
    // to those kept under the hazard's id, and sImgs is looked up under the scheme's id.
    const checkList = acceptances.map(shownAcceptance)
    return {
      pd: { ...shownHazard(hazard), HIDDENTYPE: hazard.HIDDENTYPE.split(',') }, hs: scheme ?? null, checkList,
      hImgs: attachedTo(HIDDEN_ID, kinds.photo), rImgs: attachedTo(HIDDEN_ID, kinds.rectified), pImgs: attachedTo(HIDDEN_ID, kinds.plan),
      sImgs: scheme ? attachedTo(scheme.HIDDENSCHEME_ID, kinds.scheme) : [],
      cImgs: [...attachedTo(HIDDEN_ID, kinds.accepted), ...checkList.at(-1)?.cImgs ?? []],
    }
  },

  'app/corpinfo/goqyzzh': () => ({
    deppd: { DEPARTMENT_ID: principal.DEPARTMENT_ID, NAME: principal.DEPARTMENT_NAME }, userpd: { USER_ID: principal.USER_ID, USERNAME: principal.NAME },
  }),

  'app/hidden/rectify'({ fields, user }) {
    // An overdue hazard passes too: '-1' is only worked out for display, and the stored state is
    // still '1'.
    const hazard = waitingFor('rectify', fields.HIDDEN_ID, user)
    const { RECTIFYDESCR = '', RECTIFICATIONTIME = '', HAVESCHEME = '0', HAVEPLAN = '0' } = fields
    if (!RECTIFYDESCR || !RECTIFICATIONTIME) throw new Refusal('整改信息不完整')
    if (isMajor(hazard) && HAVESCHEME !== '1') throw new Refusal('重大隐患必须有整改方案')
    // Entries without a USER_ID drop out. If none remain, passOnRectified gives the acceptance to
    // the safety department. Text that is not JSON throws here, before the hazard has changed.
    const acceptors = (JSON.parse(fields.OTHER || '[]') as { USER_ID: string }[]).map(({ USER_ID }) => USER_ID).filter(Boolean)
    const scheme = HAVESCHEME === '1'
      ? { ...Object.fromEntries(schemeFields.map(name => [name, fields[name] ?? ''])), HIDDENSCHEME_ID: newId(), FILEPATH: '' } as Scheme
      : undefined
    // This has to come before passOnRectified, which reads the acceptors. A second rectification
    // replaces the scheme of the first, or removes it when none is sent.
    Object.assign(hazard, { RECTIFYDESCR, RECTIFICATIONTIME, HAVESCHEME, HAVEPLAN, acceptors, scheme, taken: true, REJECTREASON: '' })
    passOnRectified(hazard)
    return { HIDDENSCHEME_ID: scheme?.HIDDENSCHEME_ID ?? '' }
  },

  'app/hidden/editRec'({ fields, user }) {
    const { RECTIFICATIONDEPT, RECTIFICATIONOR } = fields
    const hazard = waitingFor('rectify', fields.HIDDEN_ID, user)
    // Person and department must belong together, since both are stored and shown side by side.
    if (!people.some(person => person.USER_ID === RECTIFICATIONOR && person.DEPARTMENT_ID === RECTIFICATIONDEPT)) throw new Refusal('整改人不在该部门')
    // The state stays '1': the hazard now waits for the new rectifier, and the reporter can no
    // longer edit it.
    Object.assign(hazard, { RECTIFICATIONDEPT, RECTIFICATIONOR, taken: true })
  },

  'app/hidden/review'({ fields, user }) {
    // While REVIEWED_OUTSIDE is on, rectified hazards skip state '2', so only samples that start
    // there reach this step.
    const hazard = waitingFor('review', fields.HIDDEN_ID, user)
    const passes = fields.ISPASS === '1'
    if (!passes && !fields.REJECTREASON) throw new Refusal('缺少驳回原因')
    // A reason typed before the reviewer changed his mind is none.
    Object.assign(hazard, passes
      ? { state: '3', REJECTREASON: '', REVIEWTIME: fields.REVIEWTIME, CHECKDEPT: fields.CHECKDEPT }
      : { state: '1', REJECTREASON: fields.REJECTREASON })
  },

  'app/hidden/check'({ fields, user }) {
    const hazard = waitingFor('accept', fields.HIDDEN_ID, user)
    // Whatever is not '1' counts as failed, and only a pass needs a description.
    const STATUS = fields.ISQUALIFIED === '1' ? '1' : '0'
    if (STATUS === '1' && !fields.CHECKDESCR) throw new Refusal('缺少验收描述')
    const check: Acceptance = { HIDDENCHECK_ID: newId(), CHECKDESCR: fields.CHECKDESCR ?? '', STATUS, CHECK_TIME: fields.CHECK_TIME || now(), by: user }
    hazard.acceptances.push(check)
    // A failed acceptance sends the hazard back to be rectified. The entry stays in the list, and
    // shownHazard shows the latest one.
    hazard.state = STATUS === '1' ? '4' : '1'
    hazard.taken = true
    return { check: shownAcceptance(check) }
  },

  'app/hidden/getOtherHidden': ({ fields, user }) => ({
    hiddenList: listed(hazards.filter(({ SOURCE, state, finder, LISTMANAGER_ID }) =>
      SOURCE === '3' && state === '0' && finder === user && LISTMANAGER_ID === fields.LISTMANAGER_ID)),
  }),
  'app/hidden/getChcenkHidden': ({ fields }) => ({
    hiddenList: listed(hazards.filter(({ SOURCE, CHECKRECORD_ID }) => SOURCE === '3' && CHECKRECORD_ID && CHECKRECORD_ID === fields.CHECKRECORD_ID)),
  }),
}
