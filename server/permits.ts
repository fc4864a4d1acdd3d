// The enterprise's permits, for every kind that the app defines. A call stores only the fields that it owns, whatever else
// the app sends along, and the stored status says which step decides.
import { applicationFaults, formFields, newPermit, withoutStaleSignatures } from '../src/permits/application'
import { isApplicants, isVoid, rejectCode, statusAfter, stepAt } from '../src/permits/chain'
import { type Attempt, firstObstacle, type Gate } from '../src/permits/gates'
import type { Kind, Step } from '../src/permits/kind'
import { hubLists } from '../src/permits/lists'
import { asRows, type Fields, gasIdField, idField, measureIdField, type Permit, statusOf } from '../src/permits/record'
import { fieldRoles, type FieldWord, withMeasureText } from '../src/permits/writes'
import { missing } from '../src/components/form'
import { type Call, type Calls, newId, now, Refusal } from './call'
import type { Person } from './enterprise'
import { keepFile } from './files'
import { measures, nextNumber, samples } from './permits-samples'

export interface StoredPermit extends Permit {
  /** Names of the gases that the analyses of this permit measure. */
  gasNames: Fields
}

/**
 * Vite resolves this pattern and loads the modules eagerly, so a new folder with a `kind.ts` gets
 * its calls without being registered here.
 */
const kinds = Object.values(import.meta.glob<Kind>('../src/pages/application/*/kind.ts', { eager: true, import: 'default' }))
/**
 * The arrays live as long as the process, and the calls below hold on to them. Add and remove
 * permits in place; a new array put into the map would not be seen by those calls.
 */
const stored = new Map<string, StoredPermit[]>(kinds.map(kind => [kind.server, samples(kind)]))

export function permitOf(server: string, id = ''): StoredPermit {
  // The name of the id field follows from the server name: for `hotwork` it is `HOTWORK_ID`.
  const found = stored.get(server)?.find(({ pd }) => pd[`${server.toUpperCase()}_ID`] === id)
  if (!found) throw new Refusal('作业票不存在，可能已被删除')
  return found
}

/**
 * Keeps the named fields and drops the rest. A name that was not sent becomes an empty text, so
 * picking over a stored record clears that field instead of leaving its old value.
 */
const pick = (fields: Fields, names: readonly string[]): Fields => Object.fromEntries(names.map(name => [name, fields[name] ?? '']))

function mustBe(user: Person, pd: Fields, whose: string) {
  if (pd[whose] !== user.USER_ID) throw new Refusal('您不是这一步的办理人')
}

/**
 * Runs the gates against the current time and refuses with the text of the first obstacle.
 * Obstacles marked as a question are skipped, because a call has nobody to ask; the others stop
 * it.
 */
function mustPass(gates: readonly Gate[], attempt: Omit<Attempt, 'now'>) {
  const obstacle = firstObstacle(gates.map(gate => (given: Attempt) => {
    const found = gate(given)
    return found?.as === 'question' ? undefined : found
  }), { ...attempt, now: Date.now() })
  if (obstacle) throw new Refusal(obstacle.text)
}

/** Keeps the signatures of an upload: one as FFILE, or several as file0, file1 … with their times joined. */
function keepSignatures({ fields, files }: Call, role: string): Fields[] {
  // The times match the files by place. A missing or empty entry falls back to the present: two
  // files with a single time give the second file `now()`.
  const times = (fields.SIGNTIME ?? fields.SIGNER_TIME ?? '').split(',')
  return Object.values(files).map((file, place) => ({
    [`${role}_USER_SIGNER_PATH`]: keepFile(file), [`${role}_USER_SIGNER_TIME`]: times[place] || now(),
  }))
}

function waitsFor(kind: Kind, word: string, { pd }: StoredPermit, { USER_ID }: Person): boolean {
  const status = statusOf(pd) ?? 0
  // Open means submitted and not yet archived: from 1 up to, but without, `kind.archived`. Drafts,
  // negative statuses and the archived status itself fall outside.
  const open = status >= 1 && status < kind.archived
  // Only permits with a negative status that are back in the applicant's hands count here. A
  // draft, with status 0, does not.
  if (word === 'apply') return pd.CREATOR === USER_ID && status < 0 && isApplicants(status)
  if (word === 'gas') return pd.ANALYZE_USER_ID === USER_ID && open && !pd.ANALYZE_TIME
  if (word in fieldRoles) {
    const { role } = fieldRoles[word as FieldWord]
    // Some field signatures are due at one fixed status; the others may be given at any time while
    // the permit is open.
    const at = kind.signOffs[word as FieldWord].status
    return pd[`${role}_USER_ID`] === USER_ID && !pd[`${role}_USER_SIGNER_TIME`] && (typeof at === 'number' ? status === at : open)
  }
  // The words left over belong to the approval chain: the permit waits for the holder of the role
  // whose step is current, and only under the word of that step.
  const step = stepAt(kind, status)
  return step?.word === word && pd[`${step.role}_USER_ID`] === USER_ID
}

function callsOf(kind: Kind): Calls {
  // The same array as in `stored`, shared by the handlers made below, so what one of them changes
  // the others see at once.
  const permits = stored.get(kind.server)!
  const at = (name: string) => `app/${kind.server}/${name}`
  const find = ({ fields }: Call) => permitOf(kind.server, fields[idField(kind)])

  function list({ fields }: Call) {
    // The fields that say whose permits are wanted. All of them must match, and a call that names
    // nobody gets an empty list instead of every permit.
    const whose = Object.entries(fields).filter(([name]) => name === 'CREATOR' || name.endsWith('_USER_ID'))
    const found = permits.map(({ pd }) => pd).filter(pd =>
      whose.length > 0 && whose.every(([name, value]) => pd[name] === value)
      && (!fields.APPLY_STATUS || pd.APPLY_STATUS === fields.APPLY_STATUS)
      && kind.card.some(([, field]) => pd[field]?.includes(fields.KEYWORDS ?? '')))
    return { varList: found, page: { totalPage: 1, totalResult: found.length } }
  }

  function writeApplication(permit: StoredPermit, { fields }: Call) {
    // Only the exact value 1 submits. Anything else saves a draft, so the app cannot choose a
    // later status for itself.
    const status = fields.APPLY_STATUS === '1' ? '1' : '0'
    const filled = { ...permit.pd, ...pick(fields, formFields(kind)) }
    // A draft may be incomplete, so the faults are looked for only on submission. This happens
    // before the permit is touched, and a refused edit therefore leaves it as it was.
    const [fault] = status === '1' ? applicationFaults(kind, filled) : []
    if (fault) throw new Refusal(fault)
    // The chain starts anew, so earlier approvals no longer count; what was signed in the field still does.
    const approvals = kind.steps.flatMap(({ role }) => [`${role}_CONTENT`, `${role}_USER_SIGNER_PATH`, `${role}_USER_SIGNER_TIME`])
    // Later entries win: the approvals are blanked after the merged fields are spread, and status
    // and time come last. `pick({}, approvals)` gives an empty text for each name.
    permit.pd = {
      ...withoutStaleSignatures(kind, permit.pd, filled), ...pick({}, approvals), OTHER_PROTECTIVE_MEASURES: '', APPLY_STATUS: status, OPERATTIME: now(),
    }
    permit.imgList1 = []
    // These are the signatures of everyone who accepted the briefing, with the first one also held
    // in `pd`. If that one went stale, the whole list goes with it.
    if (!permit.pd.ACCEPT_CONFESS_USER_SIGNER_PATH) permit.imgList = []
  }

  function decidingStep(call: Call, permit: StoredPermit): Step {
    const step = stepAt(kind, statusOf(permit.pd))
    // The app sends the status it wants to reach, and only the pass or reject code of the current
    // step is accepted. A page opened before someone else decided is thus refused and cannot
    // decide a later step.
    if (!step || ![step.pass, rejectCode(step)].includes(Number(call.fields.STATUS))) throw new Refusal('这张作业票已经不在这一步，请返回列表查看')
    mustBe(call.user, permit.pd, `${step.role}_USER_ID`)
    return step
  }

  function reject(permit: StoredPermit, step: Step) {
    permit.pd = { ...permit.pd, APPLY_STATUS: String(rejectCode(step)), OPERATTIME: now() }
  }

  function pass(call: Call, permit: StoredPermit, step: Step) {
    const { fields, files } = call
    // Marks on the checklist are read only at the step that owns them; at the other steps whatever
    // is sent as `measuresList` is ignored.
    const marked = step.marksChecklist ? asRows(JSON.parse(fields.measuresList || '[]')) : []
    const id = measureIdField(kind)
    // Rows are matched by id and only the mark and the answers are taken over, so the wording of a
    // measure cannot be changed by a call. A measure without a matching row keeps its own values.
    const measuresList = permit.measuresList.map(measure => ({
      ...measure, ...pick(marked.find(row => row[id] === measure[id]) ?? measure, ['STATUS', 'ANSWER1', 'ANSWER2', 'ANSWER3', 'ANSWER4']),
    }))
    // The gates judge a copy that already holds the new marks. Nothing has been stored yet,
    // neither files nor fields, so a refusal leaves no trace.
    mustPass(step.gates, { permit: { ...permit, measuresList }, drawn: Object.keys(files).length })

    const signatures = keepSignatures(call, step.role)
    // The archiving step may bring several signatures. They are all kept here, while `pd` takes
    // only the first.
    if (step.archives) permit.imgList1 = signatures
    permit.measuresList = measuresList
    // The right side is worked out in full before it is assigned, so `withMeasureText` and
    // `statusAfter` still see the permit as it was before this step. A step without a slot writes
    // its measures to a field of its own; the others share one text.
    permit.pd = {
      ...permit.pd, ...signatures[0], [`${step.role}_CONTENT`]: fields.CONTENT ?? '', OPERATTIME: now(),
      ...(step.slot === undefined
        ? { [`${step.role}_MEASURES`]: fields.OTHER_PROTECTIVE_MEASURES ?? '' }
        : { OTHER_PROTECTIVE_MEASURES: withMeasureText(kind, permit.pd, step.slot, fields.OTHER_PROTECTIVE_MEASURES ?? '') }),
      APPLY_STATUS: String(statusAfter(kind, step, permit.pd)),
    }
  }

  function decide(call: Call) {
    const permit = find(call)
    const step = decidingStep(call, permit)
    if (Number(call.fields.STATUS) === step.pass) pass(call, permit, step)
    else reject(permit, step)
  }

  // Signs for a role in the field. Unlike a decision in the chain this leaves APPLY_STATUS alone,
  // and whether the moment is right is left to the gates of the sign-off.
  const signOff = (word: FieldWord) => (call: Call) => {
    const permit = find(call)
    const { role, several } = fieldRoles[word]
    mustBe(call.user, permit.pd, `${role}_USER_ID`)
    if (isVoid(statusOf(permit.pd))) throw new Refusal('这张作业票已作废')
    // A signature is given once. It can be given again only after an edit of the application has
    // cleared it as stale.
    if (permit.pd[`${role}_USER_SIGNER_PATH`]) throw new Refusal('已经签过字')
    mustPass(kind.signOffs[word].gates, { permit, drawn: Object.keys(call.files).length })
    const signatures = keepSignatures(call, role)
    if (several) permit.imgList = signatures
    permit.pd = { ...permit.pd, ...signatures[0] }
  }

  const latestAnalysis = (permit: StoredPermit) => {
    // Sorting as text puts the latest time last as long as the times share one format. With no
    // analysis left the result is empty, and the permit waits for gas again.
    permit.pd = { ...permit.pd, ANALYZE_TIME: permit.gasList.map(({ ANALYZE_TIME = '' }) => ANALYZE_TIME).sort().at(-1) ?? '' }
  }

  const gasCalls: Calls = kind.gas ? {
    [at('gas/list')]: call => ({ varList: find(call).gasList }),
    [at('gas/save')]: call => {
      const permit = find(call)
      const { rows, checks } = kind.gas!
      mustBe(call.user, permit.pd, 'ANALYZE_USER_ID')
      const [fault] = missing(call.fields, checks(permit.gasNames))
      if (fault) throw new Refusal(fault)
      // Some rows have no field of their own, so only those that do name what may be stored.
      const fields = rows(permit.gasNames).flatMap(row => ('field' in row ? [row.field] : []))
      // The ids and the analyst are written after the picked fields, so they come from the permit
      // and the user whatever the call contains.
      permit.gasList.push({ ...pick(call.fields, fields), [gasIdField(kind)]: newId(), [idField(kind)]: permit.pd[idField(kind)]!, ANALYZE_USER: call.user.NAME })
      latestAnalysis(permit)
    },
    [at('gas/delete')]: ({ fields, user }) => {
      const id = gasIdField(kind)
      // The call names only the analysis, so its permit is found by searching the analyses of all
      // permits of this kind.
      const permit = permits.find(({ gasList }) => gasList.some(record => record[id] === fields[id]))
      if (!permit) throw new Refusal('记录不存在，可能已被删除')
      mustBe(user, permit.pd, 'ANALYZE_USER_ID')
      permit.gasList = permit.gasList.filter(record => record[id] !== fields[id])
      latestAnalysis(permit)
    },
  } : {}

  return {
    ...gasCalls,
    [at('list')]: list,
    ...Object.fromEntries(Object.values(fieldRoles).map(role => [at(role.list), list])),
    ...Object.fromEntries(Object.entries(fieldRoles).map(([word, { save }]) => [at(save), signOff(word as FieldWord)])),
    // Counts with `waitsFor` for the calling user, one number for each list of the hub, under the
    // name that the list gives in `count`.
    [at('countCheck')]: ({ user }) => ({
      count: Object.fromEntries(hubLists(kind).map(({ word, count }) => [count, permits.filter(permit => waitsFor(kind, word, permit, user)).length])),
    }),
    [at('goEdit')]: call => ({ ...find(call) }),
    [at('add')]: call => {
      const permit: StoredPermit = {
        pd: { ...newPermit(kind, call.user), [idField(kind)]: newId(), CREATOR: call.user.USER_ID, CREATTIME: now() },
        measuresList: measures(kind), imgList: [], imgList1: [], gasList: [], gasNames: {},
      }
      // Must come before the number is taken and the permit is stored: a refused application then
      // uses up no number and appears in no list.
      writeApplication(permit, call)
      permit.pd.CHECK_NO = nextNumber(kind)
      permits.unshift(permit)
    },
    [at('edit')]: call => {
      const permit = find(call)
      mustBe(call.user, permit.pd, 'CREATOR')
      if (!isApplicants(statusOf(permit.pd))) throw new Refusal('这张作业票已经提交，不能再修改')
      writeApplication(permit, call)
    },
    [at('delete')]: call => {
      const permit = find(call)
      mustBe(call.user, permit.pd, 'CREATOR')
      // Drafts and permits with a negative status can go; from 1 on, archived ones included, they
      // stay.
      if (Number(permit.pd.APPLY_STATUS) >= 1) throw new Refusal('这张作业票正在审批，不能删除')
      permits.splice(permits.indexOf(permit), 1)
    },
    [at('editStatus')]: decide,
    [at('editAcceptStatus')]: decide,
  }
}

export const permits: Calls = {
  ...Object.assign({}, ...kinds.map(callsOf)),
  'app/eightwork/list': () => ({ varList: [...stored.values()].flat().map(({ pd }) => ({ CHECK_NO: pd.CHECK_NO })) }),
  /** Voids a permit, as the enterprise's server does on its own: with `kind`, `id` and the void `status`. */
  'demo/void': ({ fields }) => {
    const permit = permitOf(fields.kind ?? '', fields.id)
    if (!isVoid(Number(fields.status))) throw new Refusal('不是作废状态')
    permit.pd = { ...permit.pd, APPLY_STATUS: fields.status!, OPERATTIME: now() }
  },
}
export const openPermitCalls = ['app/eightwork/list', 'demo/void']
