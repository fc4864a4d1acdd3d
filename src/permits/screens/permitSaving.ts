// Saves an application, as a draft or submitted. A try whose answer got lost leaves no second permit behind.
import type { Ref } from 'vue'
import { store } from '@/common/tool'
import { type Fault, missing } from '@/components/forms/form'
import { useFaults } from '@/components/forms/faults'
import { sameText } from '@/components/saving/sameText'
import type { Signature } from '@/components/signature/SignatureRow.vue'
import type { Fields as Sent, Server } from '@/kit/request'
import { fromNowOn } from '@/kit/serverTime'
import { applicationFaults, formFields, isSameApplication, isSameVersion, withWorkOfOthers } from '../application'
import { isApplicants } from '../chain'
import type { Kind } from '../kind'
import { type Fields, idField, type Permit, statusOf } from '../record'
import { type usePermit, useSending } from './usePermit'
import { fieldSigners, signatureFields } from '../signatures'
import { applicationWrite } from '../writes'

interface Form extends Pick<ReturnType<typeof usePermit>, 'read' | 'ask' | 'check' | 'find' | 'stop'> {
  signatures: Ref<Signature[]>
}

export function usePermitSaving(kind: Kind, { read, ask, check, find, stop, signatures }: Form) {
  const { add, change, submit, isUnanswered } = useSending()
  const passes = useFaults()
  const id = idField(kind)
  const { signs } = kind.applicant ?? {}

  /** Of all that is missing, the last is said; what is asked for after that, one by one. */
  function faultOf(permit: Permit): Fault | undefined {
    const unsigned = signs && !signatures.value.length ? [{ field: 'signatures', message: signs.message }] : []
    return applicationFaults(kind, permit).at(-1) ?? [...missing(permit.pd, signs?.after ?? []), ...unsigned][0]
  }

  /** Where the applicant's permits stand. */
  const standing = new Map<string, number>()
  const isSinceOpened = fromNowOn()

  /** The applicant's permits of a status, or of any, that can't be told from the one that was sent. */
  async function listed({ post, user }: Server, sent: Sent, APPLY_STATUS: unknown): Promise<Fields[]> {
    const { varList = [] } = await post<{ varList: Fields[] }>(
      `app/${kind.server}/list`, { CREATOR: user?.USER_ID, APPLY_STATUS, tm: Date.now(), KEYWORDS: '' },
      { loading: '请稍候', query: { showCount: -1, currentPage: 1 } })
    const rows = varList.filter(row => isSameApplication(kind, row, sent))
    for (const row of rows) standing.set(row[id] ?? '', statusOf(row))
    return rows
  }
  const idsOf = (rows: readonly Fields[]) => rows.map(row => row[id] ?? '')
  /** All that he has ever made would take minutes on a slow line. */
  const alike = async (server: Server, sent: Sent) => idsOf(await listed(server, sent, sent.APPLY_STATUS))
  const moved = async (server: Server, sent: Sent) => idsOf((await listed(server, sent, '')).filter(({ CREATTIME }) => isSinceOpened(CREATTIME)))

  const isReturned = (status = 0) => status < 0 && isApplicants(status)
  /** Others may have signed it in the field or analysed the gas meanwhile, which moves the time of its last write too. */
  const isOthersWork = (before: Fields, now: Fields) => !sameText(now.ANALYZE_TIME, before.ANALYZE_TIME)
    || fieldSigners(kind).map(({ role }) => signatureFields(role).time).some(field => now[field] && now[field] !== before[field])
  /** Returned since the page has loaded it, and not before. */
  const isReturnedSince = ({ pd: before }: Permit, { pd: now }: Permit) => isReturned(statusOf(now))
    && (statusOf(now) !== statusOf(before) || (now.OPERATTIME !== before.OPERATTIME && !isOthersWork(before, now)))
  /** After a save without an answer, the server may hold what that one has sent. */
  const isOurs = (before: Permit, now: Permit) =>
    (isUnanswered() ? !isReturnedSince(before, now) : statusOf(now.pd) === statusOf(before.pd) && isSameVersion(kind, before, now))

  return async function save(permit: Permit, status: '0' | '1') {
    if (status === '1' && !passes(faultOf(permit))) return
    const { pd } = permit
    const user = store.loginUser!
    const write = () => applicationWrite(kind, permit, status, signatures.value, user)
    // A draft can be saved again and again; a submission is known by its status, and by what it says. What it lacked, others may have added.
    const isSubmitted = ({ pd: now }: Permit, sent: Sent) =>
      status === '1' && Number(now.APPLY_STATUS) > 0 && formFields(kind).every(field => !sent[field] || sameText(sent[field], now[field]))
    const mayChange = (now: Permit) => isApplicants(statusOf(now.pd)) && (!read.value || isOurs(read.value, now))
    const saveAgain = () => change(write, (_, sent) => find(now => isSubmitted(now, sent), mayChange), {
      async first() {
        const now = await check(mayChange)
        read.value = now
        Object.assign(pd, withWorkOfOthers(kind, pd, now.pd))
      },
    })
    await submit(async () => {
      if (pd[id]) return saveAgain()
      await add(write(), alike, {
        moved,
        // Who decides on it may have sent it back already.
        found: async found => { if (isReturned(standing.get(found))) stop(await ask(found)) },
        mend(found) {
          // Once submitted it is out of the applicant's hands.
          if (!isApplicants(standing.get(found))) return
          pd[id] = found
          return saveAgain()
        },
      })
    })
  }
}
