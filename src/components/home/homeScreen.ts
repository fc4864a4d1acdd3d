// What the home screen asks the server for, and what happens when it can't be reached.
import { onMounted, onUnmounted, reactive, watch } from 'vue'
import { store } from '@/common/tool'
import { loading, toast } from '@/kit/feedback'
import { onShow, quit, usePage } from '@/kit/pages'
import { canQuit } from '@/kit/phone/device'
import { type CallOptions, NotDone, Refused, Unanswered, UPGRADING, useServer } from '@/kit/request'
import { isUnderway } from '@/kit/work'
import { useOffDuty } from '../session/offDuty'
import { loadPermissions, signOut } from '../session/session'
import type { TickerRow } from './HazardTicker.vue'
import type { Figures } from './HomeFigures.vue'
import { useHomeScan } from './homeScan'
import type { HidCount } from './HomeWork.vue'

const silent: CallOptions = { refused: '', undelivered: '' }

export function useHomeScreen(newerCount: () => HidCount | undefined) {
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
  watch(newerCount, count => { if (count) home.hidCount = count })

  const user = () => store.loginUser
  const own = () => ({ userId: store.loginUserId, USER_NAME: user()?.NAME })
  const checker = () => ({ ...own(), CHECK_DEPARTMENT_ID: user()?.DEPARTMENT_ID, IS_MAIN: user()?.ISMAIN })
  const department = () => ({ ...own(), DEPARTMENT_ID: user()?.DEPARTMENT_ID, IS_MAIN: user()?.ISMAIN })

  let isShown = true
  onUnmounted(() => { isShown = false })
  /** What was on its way when the user left for another app breaks off without the server's doing. */
  let wasAway = false
  onShow(() => {
    if (!page.quiet) return
    wasAway = true
    void getFigures()
  })

  /** Not from a page that the user has gone on to: what is typed there would be lost. */
  const isHere = () => isShown && page.visible

  /** Without any answer from the server there is nothing to show here: the home screen says so, and the app closes where it can. */
  function tellTrouble({ signsOut = false } = {}) {
    async function close() {
      if (!isHere() || wasAway || isUnderway()) return
      if (signsOut) await signOut()
      quit()
    }
    return (error: unknown): never => {
      if (error instanceof NotDone) toast(error instanceof Unanswered ? UPGRADING : '系统异常', 2000)
      // What is on its way would end with the app; where it arrives, the server is there.
      if (error instanceof Unanswered && canQuit && !isUnderway()) page.after(2000, () => void close())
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

  let hasMenu = Object.keys(store.premission).length > 0
  async function getMenu() {
    if (hasMenu) return
    await loadPermissions(server, { refused: '', undelivered: UPGRADING }).catch(async (error: unknown) => {
      if (!(error instanceof Refused)) throw error
      if (isHere()) await signOut().then(() => page.restart('/pages/login/home'))
    })
    hasMenu = true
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
      silent).catch(tellTrouble())
    return hiddenList
  }

  /** Pulled down: the counters and figures come anew, and the menu where it is still missing. */
  async function downCallback() {
    try {
      await getMenu()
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
    void getWork(silent).catch(tellTrouble({ signsOut: true }))
    void getFigures()
    void getSurveyData()
  })

  return { home, getHiddenRoll, downCallback, openChecklists: () => offDuty.openChecklists({ isIndex: 1 }), scan: useHomeScan(tellTrouble()) }
}
