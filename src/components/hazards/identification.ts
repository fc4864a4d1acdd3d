// What the server recognises in a hazard's photo, and the part of the report that it fills in.
import { GENERAL } from './hazard'
import type { Report } from './reports'

interface Finding { hiddenDescr?: string, rectificationSuggestions?: string, legalBasis?: string }

/** Each finding arrives as a JSON text of its own. Undefined when there is none that can be read. */
export function identified(aiHiddens: readonly string[] = []): Partial<Report> | undefined {
  let findings: Finding[]
  try {
    findings = aiHiddens.map(text => JSON.parse(text) as Finding)
  } catch {
    return undefined
  }
  const joined = (name: keyof Finding) => findings.map(finding => `${finding[name] ?? ''};`).join('')
  return findings.length ? {
    AI_FLAG: '1', HIDDENDESCR: joined('hiddenDescr'), RECTIFYDESCR: joined('rectificationSuggestions'), LEGALBASIS: joined('legalBasis'),
    HIDDENLEVEL: GENERAL, HIDDENLEVELNAME: '一般隐患', RECTIFICATIONTYPE: '1',
  } : undefined
}

export const notIdentified: Partial<Report> = {
  AI_FLAG: '0', HIDDENDESCR: '', RECTIFYDESCR: '', LEGALBASIS: '', HIDDENLEVEL: '', HIDDENLEVELNAME: '', RECTIFICATIONTYPE: '2',
}
