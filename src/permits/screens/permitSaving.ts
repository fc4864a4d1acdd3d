// Saves an application, as a draft or submitted. A try whose answer got lost leaves no second permit behind.
import type { Ref } from 'vue'
import { store } from '@/common/tool'
import { type Fault, missing } from '@/components/forms/form'
import { useFaults } from '@/components/forms/faults'
import { sameText } from '@/components/saving/sameText'
import { useListedBefore } from '@/components/saving/useListedBefore'
import type { Signature } from '@/components/signature/SignatureRow.vue'
import { usePage } from '@/kit/pages'
import { type CallOptions, type Fields, useServer } from '@/kit/request'
import { createdSinceNow } from '@/kit/serverTime'
import { applicationFaults, formFields, isSameApplication, isSameVersion, withWorkOfOthers } from '../application'
import { isApplicants } from '../chain'
import type { Kind } from '../kind'
import { type TextFields, idField, type Permit, statusOf } from '../record'
import { type usePermit, useSending } from './usePermit'
import { fieldSigners, signatureFields } from '../signatures'
import { applicationWrite } from '../writes'

/** Finds the permit that a try without an answer has left: the same work, by the same people, and new. */
function useNewPermit(kind: Kind) {
  const { post, user } = useServer()
  const id = idField(kind)
  const isSinceOpened = createdSinceNow()

  /** The applicant's permits of a status, or of any. */
  async function list(APPLY_STATUS: unknown, options?: CallOptions): Promise<TextFields[]> {
    const { varList = [] } = await post<{ varList: TextFields[] }>(
      `app/${kind.server}/list`, { CREATOR: user?.USER_ID, APPLY_STATUS, tm: Date.now(), KEYWORDS: '' },
      { loading: '请稍候', query: { showCount: -1, currentPage: 1 }, ...options })
    return varList
  }
  const listedBefore = kind.untimed && !usePage().query[id] ? useListedBefore(async options => (await list('', options)).map(row => row[id])) : undefined

  return {
    listedBefore,
    async findNew(sent: Fields): Promise<string | undefined> {
      const before = await listedBefore?.()
      const isNew = (row: TextFields) => (before ? !before.has(row[id]) : isSinceOpened(row.CREATTIME))
      // All that he has ever made would take minutes on a slow line: it is asked for only where others have gone on with the permit.
      for (const status of [sent.APPLY_STATUS, '']) {
        const found = (await list(status)).find(row => isSameApplication(kind, row, sent) && isNew(row))
        if (found) return found[id]
      }
    },
  }
}

interface Form extends Pick<ReturnType<typeof usePermit>, 'read' | 'ask' | 'check' | 'stop'> {
  signatures: Ref<Signature[]>
}

export function usePermitSaving(kind: Kind, { read, ask, check, stop, signatures }: Form) {
  const { writeOnce, submit } = useSending()
  const { listedBefore, findNew } = useNewPermit(kind)
  const passes = useFaults()
  const id = idField(kind)
  const { signs } = kind.applicant ?? {}

  /** Of all that is missing, the last is said; what is asked for after that, one by one. */
  function faultOf(permit: Permit): Fault | undefined {
    const unsigned = signs && !signatures.value.length ? [{ field: 'signatures', message: signs.message }] : []
    return applicationFaults(kind, permit).at(-1) ?? [...missing(permit.pd, signs?.after ?? []), ...unsigned][0]
  }

  /** Others may have signed it in the field or analysed the gas meanwhile, which moves the time of its last write too. */
  const isOthersWork = (before: TextFields, now: TextFields) => !sameText(now.ANALYZE_TIME, before.ANALYZE_TIME)
    || fieldSigners(kind).map(({ role }) => signatureFields(role).time).some(field => now[field] && now[field] !== before[field])
  /** Returned since the page has loaded it, and not before. */
  const isReturnedSince = (now: TextFields, before = read.value?.pd) => statusOf(now) < 0
    && (!before || statusOf(now) !== statusOf(before) || (now.OPERATTIME !== before.OPERATTIME && !isOthersWork(before, now)))
  /** A submission is known by its status, and by what it says. What it lacked, others may have added. */
  const isSubmitted = (now: TextFields, sent: Fields) =>
    sent.APPLY_STATUS === '1' && statusOf(now) > 0 && formFields(kind).every(field => !sent[field] || sameText(sent[field], now[field]))
  const isUnchanged = (now: Permit) =>
    isApplicants(statusOf(now.pd)) && (!read.value || (statusOf(now.pd) === statusOf(read.value.pd) && isSameVersion(kind, read.value, now)))

  return async function save(permit: Permit, status: '0' | '1') {
    if (status === '1' && !passes(faultOf(permit))) return
    const { pd } = permit
    const user = store.loginUser!

    /** A draft that has arrived is changed from then on, like any other. */
    async function arrived(_: unknown, sent: Fields) {
      const known = pd[id] || await findNew(sent)
      if (!known) return
      const now = await ask(known)
      if (now && isSubmitted(now.pd, sent)) return {}
      if (!now || !isApplicants(statusOf(now.pd)) || isReturnedSince(now.pd)) return stop(now)
      pd[id] = known
      read.value = now
    }

    async function first() {
      if (!pd[id]) return listedBefore?.()
      const now = await check(isUnchanged)
      read.value = now
      Object.assign(pd, withWorkOfOthers(kind, pd, now.pd))
    }

    await submit(() => writeOnce(() => applicationWrite(kind, permit, status, signatures.value, user), arrived, { first }))
  }
}
