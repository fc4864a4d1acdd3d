// A level's announcements as its list holds them.
import { store } from '@/common/tool'
import type { FormRecord } from '../forms/form'
import type { Level } from './level'

export type Announcement = FormRecord & { SIGN_TIME?: string, SIGN_USER_NAME?: string }

/**
 * The fields are a function so that the department is read when they are asked for, not when the
 * list is described.
 */
export const listOf = ({ server }: Level) => ({ path: `app/${server}/list`, fields: () => ({ DEPARTMENT_ID: store.deptId }) })
export const pageOf = ({ folder }: Level, page: 'edit' | 'detail') => `/pages/application/${folder}/${folder}-${page}`
