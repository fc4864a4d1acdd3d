// A gas sheet: its readings with their units, and what has to be filled in before it is sent.
import type { Check } from '@/components/forms/form'

export interface Reading { label: string, parts: readonly (readonly [field: string, unit: string])[] }

/** Gases that harm by their amount are given in both units. */
const inBothUnits = (label: string, name: string): Reading => ({ label, parts: [[`${name}START`, 'ppm'], [`${name}END`, 'mg/m³']] })

export const readings: Reading[] = [
  { label: '氧气', parts: [['OXYGEN', '%']] },
  { label: '可燃气体', parts: [['COMBUSTIBLEGAS', '%LEL']] },
  inBothUnits('硫化氢', 'HYDROTHION'),
  inBothUnits('一氧化碳', 'CARBONICOXIDE'),
  inBothUnits('其他气体', 'OTHERGASES'),
]

const messages: Record<string, string> = { 氧气: '请选择氧气' }
export const sheetChecks: Check[] = [
  ['LOCATION', '请填检测位置'],
  ['TESTINGTIME', '请填检测时间'],
  ...readings.flatMap(({ label, parts }) => parts.map(([field]): Check => [field, messages[label] ?? `请填${label}`])),
  ['DECIDE', '请选择判定结果'],
]

/** What is sent, in the order in which it travels. */
export const sheetFields = [
  'GASDETECTION_ID', 'LOCATION', 'TESTINGTIME', 'OXYGEN', 'COMBUSTIBLEGAS', 'HYDROTHIONSTART', 'CARBONICOXIDESTART', 'OTHERGASESSTART',
  'HYDROTHIONEND', 'CARBONICOXIDEEND', 'OTHERGASESEND', 'DECIDE', 'TYPE', 'LIMITSPACEAPPROVE_ID', 'USER',
] as const
