// The fixed hazard of the sample pages. They ask the server for nothing and keep nothing.
import { GENERAL, type HazardRecord } from '@/components/hazards/hazard'

export const sample = {
  HIDDENDESCR: '灭火器压力不足', HIDDENLEVEL: GENERAL, HIDDENLEVELNAME: '一般隐患', SOURCE: '1', RECTIFICATIONORNAME: '何志远', RECTIFICATIONTIME: '2026-05-18 09:30',
} satisfies HazardRecord
