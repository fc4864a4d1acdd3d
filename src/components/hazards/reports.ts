// What a hazard report asks for, and what differs between the three screens that write one. HazardForm draws them.
import { dictionaries } from '@/common/tool'
import type { Fields, Server } from '@/kit/request'
import type { Check, FormRecord, Option, Row } from '../forms/form'
import { sameText, saysTheSame } from '../saving/sameText'
import type { Ending } from '../saving/useSubmit'
import type { TreeNode } from '../trees/tree'
import { GENERAL, type HazardRecord, MAJOR } from './hazard'

/** What a reporter fills in. Pictures are kept apart. */
export type Report = HazardRecord & {
  HIDDENTYPE: string[]
  /** "1" on a package-responsibility checklist. */
  BAO_BAO_TYPE?: string
}

const part: Row = { label: '隐患部位', field: 'HIDDENPART', input: 'area', placeholder: '请对隐患部位进行详细描述(必填项)' }
const description: Row = { label: '隐患描述', field: 'HIDDENDESCR', input: 'area', placeholder: '请对隐患进行详细描述(必填项)' }
const legalBasis: Row = { label: '法律依据', field: 'LEGALBASIS', input: 'show', when: ({ AI_FLAG }) => AI_FLAG === '1' }

export interface ReportKind {
  title: string
  SOURCE: '1' | '2' | '3'
  /** The calls that write it: at first, and once it has an id. */
  add: string
  edit: string
  texts: readonly Row[]
  /** Fields that only this screen posts. */
  own: (report: Report) => Fields
  /** Whether a hazard of its level can't be rectified at once. */
  mustWait: (report: FormRecord) => boolean
  /** Whether a known hazard can be taken from the hazard library. */
  hasLibrary?: boolean
  /** Finds the hazard that a report without an answer has left: it says the same, and is new. */
  find: (server: Server, sent: Fields, isNew: (time?: string) => boolean) => Promise<string | undefined>
  ending: Ending
}

const unlessGeneral = ({ HIDDENLEVEL }: FormRecord) => Boolean(HIDDENLEVEL) && HIDDENLEVEL !== GENERAL

export const quickReport: ReportKind = {
  title: '隐患随手拍',
  SOURCE: '1',
  add: 'app/hidden/appAdd',
  edit: 'app/hidden/appAdd',
  texts: [description, legalBasis, part],
  own: () => ({}),
  mustWait: unlessGeneral,
  ending: { atOnce: true },
  async find({ post }, { HIDDENDESCR, HIDDENPART, CREATOR, HIDDENFINDDEPT }, isNew) {
    const { varList = [] } = await post<{ varList: HazardRecord[] }>('app/hidden/list', {
      tm: Date.now(), STATE: '', DISPOSESTATE: '-1', showCount: 10, currentPage: 1, totalResult: 0, USERDEPT: HIDDENFINDDEPT, SELFUSERID: CREATOR, HIDDENDESCR,
    })
    return varList.find(row => saysTheSame(row, { HIDDENDESCR, HIDDENPART, CREATOR }) && isNew(row.CREATTIME))?.HIDDEN_ID
  },
}

/** The page below shows that the hazard is there. */
const duringCheck = { add: 'app/hidden/add', edit: 'app/hidden/edit', ending: { text: '', atOnce: true } }

/** The hazard behind a failed check item. */
export const itemReport: ReportKind = {
  title: '隐患登记',
  SOURCE: '2',
  ...duringCheck,
  texts: [part, description, legalBasis],
  own: ({ CHECK_CONTENT, HIDDEN_CATEGORY }) => ({ STATE: '0', CHECK_CONTENT, CLEARIMG: '1', HIDDEN_CATEGORY }),
  mustWait: ({ HIDDENLEVEL }) => HIDDENLEVEL === MAJOR,
  hasLibrary: true,
  // The server keeps one hazard for each item, however often it is added.
  find: () => Promise.resolve(undefined),
}

/** Another hazard met during a check. */
export const otherReport: ReportKind = {
  title: '其他隐患登记',
  SOURCE: '3',
  ...duringCheck,
  texts: [description, legalBasis, part],
  own: () => ({ STATE: '0' }),
  mustWait: unlessGeneral,
  async find({ post }, { LISTMANAGER_ID, HIDDENDESCR }, isNew) {
    const { hiddenList = [] } = await post<{ hiddenList: HazardRecord[] }>('app/hidden/getOtherHidden', { LISTMANAGER_ID })
    for (const { HIDDEN_ID } of hiddenList.filter(row => sameText(row.HIDDENDESCR, HIDDENDESCR))) {
      // Only the hazard itself tells when it was found.
      const { pd } = await post<{ pd: HazardRecord }>('app/hidden/goEdit', { HIDDEN_ID })
      if (isNew(pd?.CREATTIME)) return HIDDEN_ID
    }
  },
}

export const isAtOnce = ({ RECTIFICATIONTYPE }: FormRecord) => RECTIFICATIONTYPE === '1'
const isLater = ({ RECTIFICATIONTYPE }: FormRecord) => RECTIFICATIONTYPE === '2'

/** Ids and names of a type with those above it; of a type deeper than the third level, its own alone. */
export function typeWithin(path: readonly TreeNode[]) {
  const kept = path.length > 3 ? path.slice(-1) : path
  return { id: kept.map(({ id }) => id), name: kept.map(({ name }) => name).join('/') }
}

type Words = (list: string, key?: 'DICTIONARIES_ID') => Promise<Option[]>

export const hazardRows = (words: Words, types: () => Promise<TreeNode[]>): readonly Row[] => [
  { label: '隐患级别', field: 'HIDDENLEVEL', nameField: 'HIDDENLEVELNAME', input: 'choice', options: () => words(dictionaries.hazardLevel) },
  {
    label: '隐患类别', field: 'HIDDEN_CATEGORY', nameField: 'HIDDEN_CATEGORY_NAME', input: 'choice', options: () => words(dictionaries.hazardCategory, 'DICTIONARIES_ID'),
    when: ({ BAO_BAO_TYPE }) => BAO_BAO_TYPE === '1',
  },
  { label: '隐患类型', field: 'HIDDENTYPE', nameField: 'HIDDENTYPE_NAME', input: 'tree', nodes: types, keep: typeWithin },
]

/** A major hazard visibly can't be rectified at once. Where the level is unknown, that isn't on offer. */
function waysToRectify({ mustWait }: ReportKind, report: FormRecord) {
  const isMajor = report.HIDDENLEVEL === MAJOR
  return [...(isMajor || !mustWait(report) ? [{ id: '1', name: '是', disabled: isMajor }] : []), { id: '2', name: '否' }]
}

export const rectificationRows = (kind: ReportKind, tomorrow: Date): readonly Row[] => [
  { label: '是否立即整改', field: 'RECTIFICATIONTYPE', input: 'switch', options: report => waysToRectify(kind, report) },
  {
    label: '整改责任部门', personLabel: '整改责任人', input: 'person', when: isLater,
    fields: { departmentId: 'RECTIFICATIONDEPT', departmentName: 'RECTIFICATIONDEPTNAME', userId: 'RECTIFICATIONOR', userName: 'RECTIFICATIONORNAME' },
  },
  { label: '整改期限', field: 'RECTIFICATIONDEADLINE', input: 'date', earliest: () => tomorrow, when: isLater },
  { label: '整改描述', field: 'RECTIFYDESCR', input: 'area', placeholder: '请对隐患进行整改描述(必填项)', when: isAtOnce },
]

export const reportChecks: readonly Check<keyof Report | 'photos' | 'rectified'>[] = [
  ['photos', '请上传隐患图片'],
  ['HIDDENDESCR', '请填隐患描述'],
  ['HIDDENPART', '请填隐患部位'],
  ['HIDDENLEVEL', '请选择隐患级别'],
  ['HIDDENTYPE', '请选择隐患类型'],
  ['RECTIFYDESCR', '请填整改描述', isAtOnce],
  ['rectified', '请上传整改后图片', isAtOnce],
  ['RECTIFICATIONDEPT', '请选择整改部门', isLater],
  ['RECTIFICATIONOR', '请选择整改人', isLater],
  ['RECTIFICATIONDEADLINE', '请选择整改期限', isLater],
]
