// A permit's rows in the sections in which they read.
import type { Kind, PermitRow } from './kind'

export type WorkRow = Exclude<PermitRow, { section: string }>
interface Section { title?: string, parts?: true, rows: WorkRow[] }

export function sectionsOf({ rows }: Kind): Section[] {
  const sections: Section[] = [{ rows: [] }]
  for (const row of rows) {
    if ('section' in row) sections.push({ title: row.section, parts: row.parts, rows: [] })
    else sections.at(-1)!.rows.push(row)
  }
  return sections
}
