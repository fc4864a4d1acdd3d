// Every permit kind at once: a definition that is wrong says so here, and what goes over the wire is pinned as it stands.
import { describe, expect, test } from 'vitest'
import { fieldsOf } from '@/components/forms/form'
import { permitKinds } from '@/components/session/permitKinds'
import { formFields } from '@/permits/application'
import { chain, rejectCode, statusAfter, statusText } from '@/permits/chain'
import { firstObstacle } from '@/permits/gates'
import type { Kind, SignOff, Step } from '@/permits/kind'
import { allLists, hubLists } from '@/permits/lists'
import { type TextFields, gasIdField, idField, measureIdField, permitOf } from '@/permits/record'
import { fieldSigners } from '@/permits/signatures'
import { kinds } from '../server/permits/store'

/** Its ids, then a line for each list: whose permits, their pending count, and the codes of the step's decisions. */
const wireOf = (kind: Kind): string[] => [
  [idField(kind), measureIdField(kind), ...(kind.gas ? [gasIdField(kind)] : [])].join(' '),
  ...allLists(kind).map(({ word, path, whose, filter, count }) => {
    // Lists such as apply, gas and guardian have no step of the same word, and their lines end
    // with the pending count.
    const step = kind.steps.find(entry => entry.word === word)
    // The parts stand in a fixed order, and a filter that is missing leaves no gap. The leader of
    // blind-board gives 'leader app/blindboard/list LEADER_USER_ID APPLY_STATUS=4 COUNTLEADER
    // pass=5 reject=-5'.
    return [word, path, whose, ...Object.entries(filter ?? {}).map(pair => pair.join('=')), count, ...(step ? [`pass=${step.pass}`, `reject=${rejectCode(step)}`] : [])].join(' ')
  }),
]

/**
 * Keyed by folder, which can differ from the server's word: open-circuit speaks to app/cutroad.
 * The lines are compared in order, so moving a list is a change as well. A pass need not be the
 * next number, nor a rejection its negative: construction of blind-board waits at 1, passes to 4
 * and rejects with -2.
 */
const wire: Record<string, string[]> = {
  'blind-board': [
    'BLINDBOARD_ID BUS_BLINDBOARD_MEASURES_ID',
    'apply app/blindboard/list CREATOR COUNTBACK',
    'construction app/blindboard/list CONSTRUCTION_USER_ID APPLY_STATUS=1 COUNTCONSTRUCTION pass=4 reject=-2',
    'leader app/blindboard/list LEADER_USER_ID APPLY_STATUS=4 COUNTLEADER pass=5 reject=-5',
    'accept app/blindboard/list ACCEPT_USER_ID APPLY_STATUS=5 COUNTACCEPT pass=6 reject=-6',
    'guardian app/blindboard/jhlist GUARDIAN_USER_ID COUNTGUARDIAN',
    'confess app/blindboard/aqlist CONFESS_USER_ID COUNTCONFESS',
    'acceptconfess app/blindboard/jslist ACCEPT_CONFESS_USER_ID COUNTACCEPTCONFESS',
    'production app/blindboard/list PRODUCTION_USER_ID APPLY_STATUS=2 COUNTPRODUCTION pass=3 reject=-3',
    'safety app/blindboard/list SAFETY_USER_ID APPLY_STATUS=3 COUNTSAFETY pass=4 reject=-4',
  ],
  'break-ground': [
    'BREAKGROUND_ID BUS_BREAKGROUND_MEASURES_ID',
    'apply app/breakground/list CREATOR COUNTBACK',
    'construction app/breakground/list CONSTRUCTION_USER_ID APPLY_STATUS=1 COUNTCONSTRUCTION pass=2 reject=-2',
    'production app/breakground/list PRODUCTION_USER_ID APPLY_STATUS=2 COUNTPRODUCTION pass=3 reject=-3',
    'safety app/breakground/list SAFETY_USER_ID APPLY_STATUS=3 COUNTSAFETY pass=4 reject=-4',
    'leader app/breakground/list LEADER_USER_ID APPLY_STATUS=4 COUNTLEADER pass=5 reject=-5',
    'accept app/breakground/list ACCEPT_USER_ID APPLY_STATUS=5 COUNTACCEPT pass=6 reject=-6',
    'guardian app/breakground/jhlist GUARDIAN_USER_ID COUNTGUARDIAN',
    'confess app/breakground/aqlist CONFESS_USER_ID COUNTCONFESS',
    'acceptconfess app/breakground/jslist ACCEPT_CONFESS_USER_ID COUNTACCEPTCONFESS',
  ],
  'confinedspace': [
    'CONFINEDSPACE_ID BUS_CONFINEDSPACE_MEASURES_ID CONFINEDSPACEGAS_ID',
    'apply app/confinedspace/list CREATOR COUNTBACK',
    'confirm app/confinedspace/list CONFIRM_USER_ID APPLY_STATUS=1 COUNTCONFIRM pass=4 reject=-4',
    'approve app/confinedspace/list APPROVE_USER_ID APPLY_STATUS=4 COUNTAPPROVE pass=5 reject=-5',
    'accept app/confinedspace/list ACCEPT_USER_ID APPLY_STATUS=5 COUNTACCEPT pass=6 reject=-6',
    'gas app/confinedspace/list ANALYZE_USER_ID IS_GAS=1 COUNTANALYZE',
    'guardian app/confinedspace/jhlist GUARDIAN_USER_ID APPLY_STATUS=5 COUNTGUARDIAN',
    'confess app/confinedspace/aqlist CONFESS_USER_ID COUNTCONFESS',
    'acceptconfess app/confinedspace/jslist ACCEPT_CONFESS_USER_ID COUNTACCEPTCONFESS',
    'audit app/confinedspace/list AUDIT_USER_ID APPLY_STATUS=3 COUNTAUDIT pass=4 reject=-4',
  ],
  'electricity': [
    'ELECTRICITY_ID BUS_ELECTRICITY_MEASURES_ID ELECTRICITYGAS_ID',
    'apply app/electricity/list CREATOR COUNTBACK',
    'confirm app/electricity/list CONFIRM_USER_ID APPLY_STATUS=1 COUNTCONFIRM pass=2 reject=-2',
    'audit app/electricity/list AUDIT_USER_ID APPLY_STATUS=2 COUNTAUDIT pass=3 reject=-3',
    'approve app/electricity/list APPROVE_USER_ID APPLY_STATUS=3 COUNTAPPROVE pass=4 reject=-4',
    'accept app/electricity/list ACCEPT_USER_ID APPLY_STATUS=4 COUNTACCEPT pass=5 reject=-5',
    'gas app/electricity/list ANALYZE_USER_ID APPLY_STATUS=1 COUNTANALYZE',
    'guardian app/electricity/jhlist GUARDIAN_USER_ID COUNTGUARDIAN',
    'confess app/electricity/aqlist CONFESS_USER_ID COUNTCONFESS',
    'acceptconfess app/electricity/jslist ACCEPT_CONFESS_USER_ID COUNTACCEPTCONFESS',
  ],
  'equipment-overhaul': [
    'EQUIPMENTOVERHAUL_ID BUS_EQUIPMENTOVERHAUL_MEASURES_ID',
    'apply app/equipmentoverhaul/list CREATOR COUNTBACK',
    'confirm app/equipmentoverhaul/list CONFIRM_USER_ID APPLY_STATUS=1 COUNTCONFIRM pass=2 reject=-2',
    'audit app/equipmentoverhaul/list AUDIT_USER_ID APPLY_STATUS=2 COUNTAUDIT pass=3 reject=-3',
    'approve app/equipmentoverhaul/list APPROVE_USER_ID APPLY_STATUS=3 COUNTAPPROVE pass=4 reject=-4',
  ],
  'high-work': [
    'HIGHWORK_ID BUS_HIGHWORK_MEASURES_ID',
    'apply app/highwork/list CREATOR COUNTBACK',
    'confirm app/highwork/list CONSTRUCTION_USER_ID APPLY_STATUS=1 COUNTCONSTRUCTION pass=2 reject=-2',
    'leader app/highwork/list LEADER_USER_ID APPLY_STATUS=2 COUNTLEADER pass=3 reject=-3',
    'audit app/highwork/list AUDIT_USER_ID APPLY_STATUS=3 COUNTAUDIT pass=4 reject=-4',
    'approve app/highwork/list APPROVE_USER_ID APPLY_STATUS=4 COUNTAPPROVE pass=5 reject=-5',
    'accept app/highwork/list ACCEPT_USER_ID APPLY_STATUS=5 COUNTACCEPT pass=6 reject=-6',
    'guardian app/highwork/jhlist GUARDIAN_USER_ID COUNTGUARDIAN',
    'confess app/highwork/aqlist CONFESS_USER_ID COUNTCONFESS',
    'acceptconfess app/highwork/jslist ACCEPT_CONFESS_USER_ID COUNTACCEPTCONFESS',
  ],
  'hoisting': [
    'HOISTING_ID BUS_HOISTING_MEASURES_ID',
    'apply app/hoisting/list CREATOR COUNTBACK',
    'leader app/hoisting/list LEADER_USER_ID APPLY_STATUS=1 COUNTLEADER pass=2 reject=-2',
    'confirm app/hoisting/list CONSTRUCTION_USER_ID APPLY_STATUS=2 COUNTCONSTRUCTION pass=3 reject=-3',
    'audit app/hoisting/list AUDIT_USER_ID APPLY_STATUS=3 COUNTAUDIT pass=4 reject=-4',
    'approve app/hoisting/list APPROVE_USER_ID APPLY_STATUS=4 COUNTAPPROVE pass=5 reject=-5',
    'accept app/hoisting/list ACCEPT_USER_ID APPLY_STATUS=5 COUNTACCEPT pass=6 reject=-6',
    'guardian app/hoisting/jhlist GUARDIAN_USER_ID COUNTGUARDIAN',
    'confess app/hoisting/aqlist CONFESS_USER_ID COUNTCONFESS',
    'acceptconfess app/hoisting/jslist ACCEPT_CONFESS_USER_ID COUNTACCEPTCONFESS',
  ],
  'hotwork': [
    'HOTWORK_ID BUS_HOTWORK_MEASURES_ID HOTWORKGAS_ID',
    'apply app/hotwork/list CREATOR COUNTBACK',
    'confirm app/hotwork/list CONFIRM_USER_ID APPLY_STATUS=1 COUNTCONFIRM pass=2 reject=-2',
    'leader app/hotwork/list LEADER_USER_ID APPLY_STATUS=2 COUNTLEADER pass=4 reject=-4',
    'audit app/hotwork/list AUDIT_USER_ID APPLY_STATUS=4 COUNTAUDIT pass=5 reject=-5',
    'approve app/hotwork/list APPROVE_USER_ID APPLY_STATUS=5 COUNTAPPROVE pass=6 reject=-6',
    'monitor app/hotwork/list MONITOR_USER_ID APPLY_STATUS=6 COUNTMONITOR pass=7 reject=-7',
    'accept app/hotwork/list ACCEPT_USER_ID APPLY_STATUS=7 COUNTACCEPT pass=8 reject=-8',
    'gas app/hotwork/list ANALYZE_USER_ID IS_GAS=1 COUNTANALYZE',
    'guardian app/hotwork/jhlist GUARDIAN_USER_ID COUNTGUARDIAN',
    'confess app/hotwork/aqlist CONFESS_USER_ID COUNTCONFESS',
    'acceptconfess app/hotwork/jslist ACCEPT_CONFESS_USER_ID COUNTACCEPTCONFESS',
  ],
  'open-circuit': [
    'CUTROAD_ID BUS_CUTROAD_MEASURES_ID',
    'apply app/cutroad/list CREATOR COUNTBACK',
    'construction app/cutroad/list CONSTRUCTION_USER_ID APPLY_STATUS=1 COUNTCONSTRUCTION pass=2 reject=-2',
    'production app/cutroad/list PRODUCTION_USER_ID APPLY_STATUS=2 COUNTPRODUCTION pass=3 reject=-3',
    'safety app/cutroad/list SAFETY_USER_ID APPLY_STATUS=3 COUNTSAFETY pass=4 reject=-4',
    'leader app/cutroad/list LEADER_USER_ID APPLY_STATUS=4 COUNTLEADER pass=5 reject=-5',
    'accept app/cutroad/list ACCEPT_USER_ID APPLY_STATUS=5 COUNTACCEPT pass=6 reject=-6',
    'guardian app/cutroad/jhlist GUARDIAN_USER_ID COUNTGUARDIAN',
    'confess app/cutroad/aqlist CONFESS_USER_ID COUNTCONFESS',
    'acceptconfess app/cutroad/jslist ACCEPT_CONFESS_USER_ID COUNTACCEPTCONFESS',
  ],
}

/**
 * Names somebody in every role, so that the status after a pass is asked about a permit on which
 * nobody is missing.
 */
const everybody = (kind: Kind): TextFields => Object.fromEntries(Object.keys(kind.roles).map(role => [`${role}_USER_ID`, 'somebody']))

/**
 * A kind without signatures in the field gives an empty list, which the callers can spread without
 * asking first.
 */
const signOffsOf = ({ fieldSignatures: given }: Kind): SignOff[] => (given ? [given.guardian, given.confess, given.acceptconfess] : [])

/** The fields that a kind's gates read, found by letting them read. */
function readFields(kind: Kind): string[] {
  const read = new Set<string>()
  // Every field that a gate asks for is noted and answered with undefined, so the gates see a
  // permit on which nothing is filled in.
  const pd = new Proxy<TextFields>({}, { get: (_, name) => { read.add(String(name)); return undefined } })
  // Each gate is called, whatever the one before it has found; stopping at the first obstacle
  // would hide the fields that later gates read.
  for (const { gates, opens = [] } of [...kind.steps, ...signOffsOf(kind)]) for (const gate of [...gates, ...opens]) gate({ permit: permitOf(pd), drawn: 1, now: 0 })
  return [...read]
}

/** What would hold a permit up for ever, or let it pass too early. */
function mistakesOf(kind: Kind): string[] {
  // The road holds the steps in the order a permit takes them. Those that are optional count when
  // looking for who asks or waits for something, but not among the steps that must have their
  // person.
  const road = chain(kind)
  const required = road.filter(({ optional }) => !optional)
  const levels = kind.levels?.list ?? []
  const signers = fieldSigners(kind).map(({ role }) => role)
  // Only rows entered to the minute count as times; they need a real date below, where other
  // fields can do with any text.
  const times = kind.rows.flatMap(row => ('input' in row && row.input === 'minute' ? [row.field] : []))

  const each = (fields: readonly string[], value: string): TextFields => Object.fromEntries(fields.map(field => [field, value]))
  // Later spreads win, and the order matters: the form's fields include the times, which would
  // otherwise keep the 'x' and not be readable as dates. The times are set to 08:00, the very
  // minute that serves as now, so work has just begun.
  const complete = {
    ...each(['CHECK_NO', ...formFields(kind)], 'x'), ...each([...times, 'ANALYZE_TIME'], '2026-01-01 08:00'), ...each(signers.map(role => `${role}_USER_SIGNER_TIME`), 't'),
  }
  /** What stops a permit that is complete but for this. Who only reads the checklist can't answer what is open in it. */
  const stop = ({ opens = [], gates, marksChecklist }: Step, lacking: TextFields = {}) => firstObstacle([...opens, ...gates], {
    permit: permitOf({ ...complete, ...lacking }, { gasList: [{}], measuresList: marksChecklist ? [] : [{ STATUS: '1', QUESTION1: 'x' }] }),
    drawn: 1, now: new Date('2026-01-01T08:00').getTime(),
  })?.text
  // Blanks one field of the complete permit and sees whether a step then stops. This proves
  // something only because the first check below reports any step that stops the complete permit.
  const waitFor = (field: string, steps: readonly Step[]) => steps.some(step => stop(step, { [field]: '' }))
  /** Whether the form asks for it, whatever the level. */
  const isAsked = (asked: string) => (levels.length ? levels : [{ id: '' }]).every(({ id }) =>
    kind.checks.some(([field, , when]) => field === asked && (when?.({ ...complete, ...(kind.levels && { [kind.levels.field]: id }) }) ?? true)))
  /** Neither the form nor one of these steps asks who it is. */
  const isForgotten = (role: string, steps: readonly Step[]) => !isAsked(`${role}_USER_ID`) && !waitFor(`${role}_USER_ID`, steps)
  // A role is needed if a required step belongs to it, or if some step stops at this level when
  // the role has neither signed nor left a time. It is called only for entries of the level list,
  // so the kind does have levels there.
  const isNeeded = (role: string, level: string) => required.some(step => step.role === role)
    || road.some(step => stop(step, { ...each([`${role}_USER_SIGNER_TIME`, `${role}_TIME`], ''), [kind.levels!.field]: level }))
  /** Work begins after its approval: whoever is briefed has signed by then, while its guardian may still follow. */
  const approvals = road.filter(({ archives }) => !archives)

  // Each entry turns what it finds into a sentence, and a sound kind gives an empty list. The
  // check of the archiving steps moves the times to 08:01 while now stays at 08:00: work that
  // starts a minute later must be held up. A guardian's signature may be awaited anywhere on the
  // road, those of the other signers only by steps that don't archive.
  return [
    ...road.filter(step => stop(step)).map(step => `${step.word} stops a permit that lacks nothing: ${stop(step)}`),
    ...required.filter(({ role }, place) => isForgotten(role, road.slice(0, place))).map(({ word }) => `neither the form nor an earlier step asks who decides at ${word}`),
    ...[...signers, ...(kind.gas ? ['ANALYZE'] : [])].filter(role => isForgotten(role, road)).map(role => `nobody asks who is ${role}`),
    ...levels.flatMap(({ id, name, without }) => without.filter(role => isNeeded(role, id)).map(role => `${name} has nobody as ${role}, without whom no permit goes on`)),
    ...signers.filter(role => !waitFor(`${role}_USER_SIGNER_TIME`, role === 'GUARDIAN' ? road : approvals)).map(role => `no step waits in time for the signature of ${role}`),
    ...road.filter(step => step.archives && !stop(step, each(times, '2026-01-01 08:01'))).map(({ word }) => `${word} takes work that has yet to start`),
    ...(kind.spans ? ['WORK_START_DATE', 'WORK_END_DATE'] : []).filter(field => !times.includes(field)).map(field => `spans need the time ${field}`),
    ...(kind.spans ?? []).flatMap(span => span.levels ?? []).filter(id => !levels.some(level => level.id === id)).map(id => `spans name the level ${id}, which isn't there`),
  ]
}

/** An analysis that can't be entered, or that changes under the hand of who only reads it. */
function gasMistakesOf({ folder, gas, pages = {} }: Kind): string[] {
  if (!gas) return []
  // The analyst and the reader each come with a page and a query, and mayChange decides by the
  // query alone. So the two queries have to differ in what they allow.
  const { analyst, reader, mayChange } = gas
  // The fields that the entry form can fill, taken from its rows for an empty analysis, and
  // ANALYZE_USER, which is added by hand. A line that shows any other field would stay blank for
  // good.
  const written = [...gas.rows({}).flatMap(fieldsOf), 'ANALYZE_USER']
  return [
    ...[analyst, reader].filter(({ page }) => page !== 'gas-list' && !pages[`${folder}-gas/${page}`]).map(({ page }) => `there is no page ${page}`),
    ...(mayChange(analyst.query ?? {}) ? [] : ['the analyst may change nothing']),
    ...(mayChange(reader.query ?? {}) ? ['who only reads may change the analyses'] : []),
    ...gas.lines({}).filter(([, field]) => !written.includes(field)).map(([label]) => `nobody writes what stands at ${label}`),
  ]
}

// The folder comes first in each pair, because it gives the group its name in the test report.
describe.each(kinds.map(kind => [kind.folder, kind] as const))('%s', (folder, kind) => {
  test('says on the wire what it always said', () => {
    const lines = wireOf(kind)
    // Shown when a new kind has no entry yet: the lines are printed with quotes and commas, ready
    // to be put into the table.
    const newcomer = `'${folder}' has no wire lines yet. If the server knows these words, add them to \`wire\` in this file:\n${lines.map(line => `'${line}',`).join('\n')}\n`
    // Asked before the lines are compared, so that a new kind fails with this hint and not with a
    // comparison against undefined.
    expect(Object.keys(wire), newcomer).toContain(folder)
    expect(lines).toEqual(wire[folder])
  })

  test('each pass leads to the next step, the last one to the archive, and every status on the way has a text', () => {
    const steps = chain(kind)
    // The queue of each step but the first, then the archive. For hoisting, whose steps wait at 1
    // to 5, that is 2, 3, 4, 5 and then 6.
    expect(steps.map(step => statusAfter(kind, step, everybody(kind)))).toEqual([...steps.slice(1).map(({ queue }) => queue), kind.archived])
    // The last step's own code is compared too, since statusAfter works from the whole permit and
    // could arrive at the archive by another way.
    expect(steps.at(-1)!.pass).toBe(kind.archived)
    for (const { queue, word, ...step } of steps) {
      // The second argument names the step when the check fails, as one test runs through all of
      // them.
      expect(statusText(kind, queue), `queue of ${word}`).toBeTruthy()
      expect(statusText(kind, rejectCode({ queue, word, ...step })), `reject of ${word}`).toBeTruthy()
    }
    expect([statusText(kind, 0), statusText(kind, kind.archived)]).not.toContain('')
    const queues = kind.steps.map(({ queue }) => queue)
    // The set drops duplicates before the sorting, so two steps with the same queue fail here just
    // as steps in the wrong order do.
    expect(queues, 'steps stand in the order of their queues').toEqual([...new Set(queues)].sort((one, other) => one - other))
    const slots = steps.flatMap(({ slot }) => slot ?? [])
    // No two steps may share a slot, and the highest one must exist among the kind's slots. At
    // least one step needs a slot: the highest of none is -Infinity, where nothing is found.
    expect([new Set(slots).size, kind.slots[Math.max(...slots)]]).toEqual([slots.length, expect.anything()])
  })

  test('one step marks the checklist, and an open row holds it up', () => {
    // People and a picture are there, and the only row of the checklist has a measure but no mark.
    const open = permitOf(everybody(kind), { imgList: [{}], measuresList: [{ PROTECTIVE_MEASURES: 'x' }] })
    const marking = kind.steps.filter(({ marksChecklist }) => marksChecklist)
    expect(marking).toHaveLength(1)
    // The gates are asked one by one, so another obstacle that comes earlier can't hide the open
    // row. The row is named by its place, counted from 1.
    const obstacles = marking[0]!.gates.map(gate => gate({ permit: open, drawn: 1, now: 0 })?.text)
    expect(obstacles).toContain('第1项未勾选')
  })

  test('nobody is left out: each step has its person, and everything that must come first is asked for', () => {
    // Joined and compared with an empty text, so that a failure prints the sentences themselves,
    // one below the other.
    expect([...mistakesOf(kind), ...gasMistakesOf(kind)].join('\n')).toBe('')
  })

  test('every step and every signer asks for a signature', () => {
    for (const { gates } of [...kind.steps, ...signOffsOf(kind)]) {
      // An empty permit meets other obstacles too, so the request for a signature only has to be
      // among them. Here drawn is 0, where the other tests pass 1 to keep this gate quiet.
      expect(gates.map(gate => gate({ permit: permitOf({}), drawn: 0, now: 0 })?.text)).toContain('请签字')
    }
  })

  test('what it names is there: fields, roles, its lists and its entry in the menu', () => {
    // Rows without a field add nothing. The empty text for a row without a name field does no
    // harm, as the set is only asked about fields that gates read.
    const ofRows = kind.rows.flatMap(row => ('field' in row ? [row.field, 'nameField' in row ? row.nameField : ''] : []))
    // The applicant isn't looked for among the kind's roles but added by hand, since gates may
    // read those fields as well.
    const ofRoles = ['APPLY', ...Object.keys(kind.roles)].flatMap(role => ['DEPARTMENT_ID', 'DEPARTMENT_NAME', 'USER_ID', 'USER_NAME', 'USER_SIGNER_PATH', 'USER_SIGNER_TIME'].map(end => `${role}_${end}`))
    const known = new Set([...ofRows, ...ofRoles, 'CHECK_NO', 'APPLY_USER', 'ANALYZE_TIME'])
    // A misspelt field in a gate would always read as empty and hold up every permit; here it
    // shows as a name that nobody knows.
    expect(readFields(kind).filter(field => !known.has(field))).toEqual([])
    expect(Object.keys(kind.roles)).toEqual(expect.arrayContaining(fieldSigners(kind).map(({ role }) => role)))
    // The set counts each word once, so two lists with the same word make it too small. The number
    // has to be that of the hub's lists and the steps that stand apart from them.
    expect(new Set(allLists(kind).map(({ word }) => word)).size).toBe(hubLists(kind).length + kind.steps.filter(({ apart }) => apart).length)
    expect(permitKinds.find(({ key }) => key === folder)?.server ?? kind.server).toBe(kind.server)
  })
})
