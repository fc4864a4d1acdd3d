// The filters of a list that are in force, each with its text and the way to take it out.
import { fieldsOf, type FormRecord, type Row, textOf } from '../forms/form'

export interface ChosenFilter { text: string, remove: () => void }

/** The fields whose texts say what has been chosen. */
function shownFields(row: Row): string[] {
  if (row.input === 'period') return [row.from, row.to]
  if (row.input === 'person') return [row.fields.departmentName, row.fields.userName]
  return [('nameField' in row && row.nameField) || row.field]
}

export const chosenFilters = (rows: readonly Row[], filters: FormRecord): ChosenFilter[] => rows.flatMap(row => {
  const options = row.input === 'switch' && typeof row.options !== 'function' ? row.options : []
  const texts = shownFields(row).map(field => textOf(filters[field])).filter(Boolean).map(text => options.find(({ id }) => id === text)?.name ?? text)
  return texts.length ? [{
    text: texts.join(row.input === 'period' ? ' 至 ' : ' '),
    remove: () => { for (const field of fieldsOf(row)) filters[field] = '' },
  }] : []
})
