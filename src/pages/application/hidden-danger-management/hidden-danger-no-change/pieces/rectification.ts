// What a rectification asks for, and what it must hold before it is sent.
import { type ListedPerson, listedPerson } from '@/components/people/listedPeople'
import type { Check, FormRecord, Row } from '@/components/forms/form'
import type { Picture } from '@/components/media/pictures'
import { RUZE } from '@/kit/feedback'

/** The rectification scheme's texts: field, label, and what the user reads when it is missing. */
const schemeTexts = [
  ['GOVERNSTANDARDS', '治理标准要求', '请输入治理标准要求'],
  ['GOVERNMETHOD', '治理方法', '请输入治理方法'],
  ['EXPENDITURE', '经费和物资的落实', '请输入经费和物资的落实'],
  ['PRINCIPAL', '负责治理人员', '请输入负责治理人员'],
  ['PROGRAMMING', '工时安排', '请输入工时安排'],
  ['TIMELIMITFOR', '时限要求', '请输入时限要求'],
  ['JOBREQUIREMENT', '工作要求', '请输入工作要求'],
  ['OTHERBUSINESS', '其他事项', '请输入其他事项'],
] as const
type SchemeTexts = Record<(typeof schemeTexts)[number][0], string>

export const newRectification = () => ({
  /** "1" rectifies, "2" hands the hazard to someone else. */
  IS_NORMAL: '1',
  RECTIFICATIONDEPT: '', RECTIFICATIONDEPTNAME: '', RECTIFICATIONOR: '', RECTIFICATIONORNAME: '',
  RECTIFYDESCR: '', RECTIFICATIONTIME: '', photos: [] as Picture[],
  other: [listedPerson()] as ListedPerson[],
  ISCONFIRM: '0', HAVESCHEME: '0', SCREENINGDATE: '', LISTNAME: '', schemePhotos: [] as Picture[],
  HAVEPLAN: '0', planPhotos: [] as Picture[],
  ...Object.fromEntries(schemeTexts.map(([field]) => [field, ''])) as SchemeTexts,
})
type Rectification = ReturnType<typeof newRectification>

export const rectifies = ({ IS_NORMAL }: FormRecord) => IS_NORMAL === '1'
const reassigns = ({ IS_NORMAL }: FormRecord) => IS_NORMAL === '2'
const hasScheme = (record: FormRecord) => rectifies(record) && record.HAVESCHEME === '1'
const hasPlan = (record: FormRecord) => rectifies(record) && record.HAVEPLAN === '1'

const deleteTitle = RUZE
export const wayRows: readonly Row[] = [
  { label: '处理方式', field: 'IS_NORMAL', input: 'switch', options: [{ id: '1', name: '整改' }, { id: '2', name: '转交他人' }] },
  {
    label: '整改部门', personLabel: '整改人', input: 'person', withoutSelf: true, when: reassigns,
    fields: { departmentId: 'RECTIFICATIONDEPT', departmentName: 'RECTIFICATIONDEPTNAME', userId: 'RECTIFICATIONOR', userName: 'RECTIFICATIONORNAME' },
  },
  { label: '整改描述', field: 'RECTIFYDESCR', input: 'area', placeholder: '请对隐患进行整改详细描述(必填项)', when: rectifies },
  { label: '整改时间', field: 'RECTIFICATIONTIME', input: 'date', when: rectifies },
  { label: '整改后图片', field: 'photos', input: 'pictures', deleteTitle, when: rectifies },
]
export const schemeRows: readonly Row[] = [
  {
    // What the management has confirmed as major needs a scheme.
    label: '整改方案', field: 'HAVESCHEME', input: 'switch',
    options: ({ ISCONFIRM }) => [{ id: '1', name: '有' }, ...(['0', '1'].includes(String(ISCONFIRM)) ? [{ id: '0', name: '无', disabled: ISCONFIRM === '1' }] : [])],
  },
  { label: '排查日期', field: 'SCREENINGDATE', input: 'show', when: hasScheme },
  { label: '隐患清单', field: 'LISTNAME', input: 'show', when: hasScheme },
  ...schemeTexts.map(([field, label, placeholder]): Row => ({ label, field, input: 'area', placeholder, when: hasScheme })),
  { label: '方案图片', field: 'schemePhotos', input: 'pictures', deleteTitle, when: hasScheme },
  { label: '整改计划', field: 'HAVEPLAN', input: 'switch', options: [{ id: '1', name: '有' }, { id: '0', name: '无' }] },
  { label: '计划图片', field: 'planPhotos', input: 'pictures', deleteTitle, when: hasPlan },
]

type Field = keyof Rectification | 'acceptor'
export const checks: readonly Check<Field>[] = [
  ['RECTIFICATIONDEPT', '请选择整改部门', reassigns],
  ['RECTIFICATIONOR', '请选择整改人', reassigns],
  ['RECTIFYDESCR', '请填整改描述', rectifies],
  ['RECTIFICATIONTIME', '请选择整改时间', rectifies],
  ['photos', '请上传整改后照片', rectifies],
  ...schemeTexts.map(([field, , message]): Check<Field> => [field, message, hasScheme]),
  ['schemePhotos', '请上传方案照片', hasScheme],
  ['planPhotos', '请上传计划照片', hasPlan],
  ['acceptor', '请添加验收部门负责人', rectifies],
]

export const rectifyFields = (HIDDEN_ID: string, record: Rectification) => ({
  RECTIFICATIONTIME: record.RECTIFICATIONTIME, RECTIFYDESCR: record.RECTIFYDESCR, HAVESCHEME: record.HAVESCHEME, HAVEPLAN: record.HAVEPLAN,
  HIDDEN_ID, SCREENINGDATE: record.SCREENINGDATE, LISTNAME: record.LISTNAME,
  ...Object.fromEntries(schemeTexts.map(([field]) => [field, record[field]])),
  OTHER: record.other,
})
