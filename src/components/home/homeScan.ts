// The home screen's scanner: a checklist's code opens the checklist, a face-check code the face verification.
import { onMounted } from 'vue'
import { store } from '@/common/tool'
import { usePage } from '@/kit/pages'
import { scan as readCode } from '@/kit/phone/camera/scanner'
import { useServer } from '@/kit/request'
import { type Checklist, useChecklistEntry } from '../checks/openChecklist'
import { openAuth } from '../session/permission'

const FACE = '%_face'

export function useHomeScan(tellTrouble: (error: unknown) => never) {
  const page = usePage()
  const { post } = useServer()
  const { openCode } = useChecklistEntry()
  let totalList: Checklist[] | undefined

  async function getListData(): Promise<Checklist[]> {
    const user = store.loginUser
    const { varList = [] } = await post<{ varList: Checklist[] }>('app/listmanager/checkList', {
      USER_NAME: user?.NAME, CHECK_DEPARTMENT_ID: user?.DEPARTMENT_ID, IS_MAIN: user?.ISMAIN,
    }, { refused: '', undelivered: '' }).catch(tellTrouble)
    return totalList = varList
  }
  onMounted(getListData)

  return async function scan() {
    if (!await openAuth('CAMERA')) return
    const code = await readCode()
    if (!code) return
    const cut = code.indexOf(FACE)
    if (cut > 0) page.open('/pages/basics/recognitionFace/index', { userId: code.slice(0, cut) })
    else await openCode(code, totalList ?? await getListData())
  }
}
