// Risk points: the parts that the checklists name, with their worst grade and their risks.
import { checklists, type Part } from '../checks/samples'
import { corpinfoId, departments, departmentsWithin } from '../enterprise/people'
import { namedLists } from '../enterprise/dictionaries'
import { type Calls, Refusal } from '../http/call'

/**
 * Several checklists can name the same part. The map keeps one entry per id: the last list that
 * names it supplies the part and its owner, while its place in the order is that of the first.
 */
const parts = [...new Map(checklists.flatMap(list => list.parts.map(part => [part.IDENTIFICATIONPARTS_ID, { part, owner: list.owner }] as const))).values()]
const grades: Record<string, string> = { A: '重大风险', B: '较大风险', C: '一般风险', D: '低风险' }

/** Accident types that a risk's own words name. */
const clues: Record<string, RegExp> = {
  火灾: /火|燃/, 其他爆炸: /爆炸|超压|失控/, 中毒和窒息: /中毒|泄漏/, 触电: /触电|电弧/, 灼烫: /烫/, 高处坠落: /跌落/,
}
/**
 * Names come in the order of the dictionary, and one without a clue never matches. A risk that
 * mentions both 泄漏 and 燃 gives 火灾 and 中毒和窒息, as far as the dictionary lists them; one that fits no
 * clue gives an empty string.
 */
const accidentsOf = (risk: string) => namedLists.accidentType!.filter(name => clues[name]?.test(risk)).join(',')

/**
 * Builds the row for the list of risk points from a part and its owner.
 */
function shown({ part, owner }: typeof parts[number]) {
  // Grades sort as letters with A the worst, so the first is the worst: C, A, B gives A, hence
  // `levelA` and 重大风险. The part must have at least one item.
  const grade = part.items.map(item => item.grade).sort()[0]!
  return {
    IDENTIFICATIONPARTS_ID: part.IDENTIFICATIONPARTS_ID, RISKPOINT_ID: `risk-${part.IDENTIFICATIONPARTS_ID}`, PARTSNAME: part.PARTSNAME, RISKUNIT_ID: part.RISKUNIT_ID,
    RISKUNITNAME: part.RISKUNITNAME, DEPT_NAME: part.DEPT_NAME, USER_NAME: owner.NAME, LEVELID: `level${grade}`, DNAME5: grades[grade],
    ACCIDENTS_NAME: [...new Set(part.items.flatMap(({ RISK_DESCR }) => accidentsOf(RISK_DESCR).split(',')).filter(Boolean))].join(','),
  }
}

/** The parts that a department answers for, those below it included. */
function isOf(departmentId = '') {
  // Parts carry only the department's name, so the ids are turned into names before comparing.
  // Departments with equal names cannot be told apart here.
  const names = departmentsWithin(departmentId).map(id => departments.find(department => department.id === id)?.name)
  // Returns a filter that needs nothing but `DEPT_NAME`, so it serves finished rows and bare parts
  // alike. Without a department it lets everything through.
  return ({ DEPT_NAME }: Pick<Part, 'DEPT_NAME'>) => !departmentId || names.includes(DEPT_NAME)
}

function known(id?: string): Part {
  const found = parts.find(({ part }) => part.IDENTIFICATIONPARTS_ID === id)
  if (!found) throw new Refusal('风险点不存在')
  return found.part
}

export const calls: Calls = {
  'app/riskpoint/list'({ fields }) {
    // `KEYWORDS` wins whenever it was sent, even if empty. Empty words match every row, since each
    // string includes the empty one.
    const words = (fields.KEYWORDS ?? fields.pdNameLiskes ?? '').trim()
    // All matches go out as a single page. The company id is required: without the right one the
    // list is empty, whereas a missing unit or level just does not filter.
    return {
      page: { totalPage: 1 },
      varList: parts.map(shown).filter(isOf(fields.DEPARTMENT_ID)).filter(row =>
        fields.CORPINFOID === corpinfoId && (!fields.RISK_UNIT_ID || row.RISKUNIT_ID === fields.RISK_UNIT_ID) && (!fields.LEVELID || row.LEVELID === fields.LEVELID)
        && `${row.PARTSNAME} ${row.RISKUNITNAME}`.includes(words)),
    }
  },
  'app/riskpoint/listUnit': ({ fields }) => ({
    unitList: [...new Map(parts.map(({ part }) => part).filter(isOf(fields.DEPARTMENT_ID)).map(({ RISKUNIT_ID, RISKUNITNAME }) => [RISKUNIT_ID, { RISKUNIT_ID, RISKUNITNAME }])).values()],
  }),
  'app/riskpoint/getForIdentification'({ fields }) {
    // The id sent as `CHECK_IDENTIFICATION_ID` is compared with the part's
    // `IDENTIFICATIONPARTS_ID`. The answer has one row per item, with the check content as its
    // measure.
    const { items, RISKUNITNAME, PARTSNAME } = known(fields.CHECK_IDENTIFICATION_ID)
    return {
      varList: items.map(({ RISK_DESCR, CHECK_CONTENT }) => ({
        RISKUNITNAME, PARTSNAME, RISK_DESCR, MEASURES: CHECK_CONTENT, ACCIDENTS_NAME: accidentsOf(RISK_DESCR) || undefined,
      })),
    }
  },
  // Nobody asks for the position here.
  'app/riskpoint/editLonAndLat'({ fields }) {
    // Called only for its refusal of an unknown part; the result is not used.
    known(fields.IDENTIFICATIONPARTS_ID)
    // Missing or non-numeric values become NaN and are refused, and so is an exact 0. A valid
    // position is accepted but not stored.
    if (!Number(fields.LONGITUDE) || !Number(fields.LATITUDE)) throw new Refusal('位置有误')
  },
}

export const openCalls = ['app/riskpoint/list', 'app/riskpoint/listUnit']
