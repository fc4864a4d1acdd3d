// What the home screen asks the server for, and what happens when it can't be reached.
import { onMounted, onUnmounted, reactive } from 'vue'
import { store } from '@/common/tool'
import { loading, toast } from '@/kit/feedback'
import { quit, usePage } from '@/kit/pages'
import { type CallOptions, NotDone, Undelivered, UPGRADING, useServer } from '@/kit/request'
import { useOffDuty } from '../session/offDuty'
import { loadPermissions, signOut } from '../session/session'
import type { TickerRow } from './HazardTicker.vue'
import type { Figures } from './HomeFigures.vue'
import { useHomeScan } from './homeScan'
import type { HidCount } from './HomeWork.vue'

const silent: CallOptions = { refused: '', undelivered: '' }

export function useHomeScreen() {
  const page = usePage()
  const server = useServer()
  const { post } = server
  const offDuty = useOffDuty()

  const home = reactive({
    hidCount: {} as HidCount,
    userCount: {} as Figures,
    deptCount: {} as Figures,
    superviseDeptCount: {} as Figures,
    SURVEY_ID: '',
  })

  const user = () => store.loginUser
  const own = () => ({ userId: store.loginUserId, USER_NAME: user()?.NAME, IS_MAIN: user()?.ISMAIN })
  const checker = () => ({ ...own(), CHECK_DEPARTMENT_ID: user()?.DEPARTMENT_ID })
  const department = () => ({ ...own(), DEPARTMENT_ID: user()?.DEPARTMENT_ID })

  let isShown = true
  onUnmounted(() => { isShown = false })

  /** Without the server the home screen has nothing to show: it says so, and the app closes. */
  function leaveWhenUnreached(first?: () => Promise<void>) {
    return (error: unknown): never => {
      if (error instanceof Undelivered) {
        page.after(2000, () => {
          // Whoever has gone on to a form meanwhile must not lose what is typed there.
          if (isShown && page.visible) void Promise.resolve(first?.()).then(quit)
        })
      }
      throw error
    }
  }

  async function getWork(options: CallOptions) {
    const { hidCount = {} } = await post<{ hidCount: HidCount }>('app/hidden/getCountByUserId', checker(), options)
    home.hidCount = hidCount
  }

  async function getFigures() {
    const figures = async (path: string, fields: object) => (await post<{ pd: Figures }>(path, { ...fields }, silent)).pd ?? {}
    home.userCount = await figures('app/hidden/getUserIndexData', checker())
    home.deptCount = await figures('app/hidden/getDeptIndexData', department())
    const supervised = await figures('app/hidden/getSuperviseDeptIndexData', department())
    if (user()?.ISSUPERVISE === '1') home.superviseDeptCount = supervised
  }

  async function getMenu() {
    if (Object.keys(store.premission).length) return
    await loadPermissions(server, { refused: '', undelivered: UPGRADING }).catch(async (error: unknown) => {
      if (error instanceof Undelivered) throw error
      await signOut()
      page.restart('/pages/login/home')
    })
  }

  async function getSurveyData() {
    const { pd } = await post<{ pd: { SURVEY_ID?: string } }>('app/survey/goEdit', {}, {
      refused: ({ result }) => (result === 'exception' ? '错误' : ''), undelivered: '',
    })
    home.SURVEY_ID = pd?.SURVEY_ID ?? ''
  }

  async function getHiddenRoll(): Promise<TickerRow[]> {
    const { hiddenList = [] } = await post<{ hiddenList: TickerRow[] }>(
      'app/hidden/getHiddenByCorp', { ISSUPERVISE: user()?.ISSUPERVISE, DEPARTMENT_ID: user()?.DEPARTMENT_ID },
      { refused: '系统异常', undelivered: UPGRADING }).catch(leaveWhenUnreached())
    return hiddenList
  }

  /** Pulled down: the counters and figures come anew. */
  async function downCallback() {
    try {
      await getWork(silent)
      await getFigures()
    } catch (error) {
      if (!(error instanceof NotDone)) throw error
      toast('刷新失败，请稍后再试', 2000)
    }
  }

  onMounted(() => {
    // The first answer shows that the server is there; the rest may follow quietly.
    void offDuty.load().finally(loading('加载中', { page }))
    void getMenu()
    void getWork({ refused: '', undelivered: UPGRADING }).catch(leaveWhenUnreached(signOut))
    void getFigures()
    void getSurveyData()
  })

  return { home, getHiddenRoll, downCallback, openChecklists: () => offDuty.openChecklists({ isIndex: 1 }), scan: useHomeScan(leaveWhenUnreached()) }
}
