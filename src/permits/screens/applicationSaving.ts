// Saves an application, as a draft or submitted. A try whose answer got lost leaves no second permit behind.
import type { Ref } from 'vue'
import { store } from '@/common/tool'
import { type Fault, missing } from '@/components/forms/form'
import { useFaults } from '@/components/forms/faults'
import type { Signature } from '@/components/signature/SignatureRow.vue'
import { type Fields as Sent, type Server, write as writeToServer } from '@/kit/request'
import { applicationFaults, isSameApplication } from '../application'
import { isApplicants } from '../chain'
import type { Kind } from '../kind'
import { type Fields, idField, type Permit, statusOf } from '../record'
import { type usePermit, useSending } from './usePermit'
import { applicationWrite } from '../writes'

interface Form extends Pick<ReturnType<typeof usePermit>, 'find'> {
  /** The permit as the server knows it. */
  stored: Ref<Fields>
  signatures: Ref<Signature[]>
}

export function useApplicationSaving(kind: Kind, { find, stored, signatures }: Form) {
  const { add, change, submit } = useSending()
  const passes = useFaults()
  const id = idField(kind)
  const { signs } = kind.applicant ?? {}

  /** Of all that is missing, the last is said; what is asked for after that, one by one. */
  function faultOf(permit: Permit): Fault | undefined {
    const unsigned = signs && !signatures.value.length ? [{ field: 'signatures', message: signs.message }] : []
    return applicationFaults(kind, permit).at(-1) ?? [...missing(permit.pd, signs?.after ?? []), ...unsigned][0]
  }

  /** The applicant's permits that can't be told from the one that was sent. */
  async function alike({ post }: Server, sent: Sent): Promise<string[]> {
    const { varList = [] } = await post<{ varList: Fields[] }>(
      `app/${kind.server}/list`, { CREATOR: store.loginUserId, APPLY_STATUS: sent.APPLY_STATUS, tm: Date.now(), KEYWORDS: '' },
      { loading: '请稍候', query: { showCount: -1, currentPage: 1 } })
    return varList.filter(row => isSameApplication(kind, row, sent)).map(row => row[id] ?? '')
  }

  /** Pictures that the permit no longer names. */
  function dropPictures(pd: Fields) {
    const fields = kind.rows.flatMap(row => ('input' in row && row.input === 'picture' ? [row.field] : []))
    for (const path of fields.map(field => stored.value[field] !== pd[field] && stored.value[field]).filter(Boolean)) {
      void writeToServer(`app/${kind.server}/deleteImg`, { path }, { refused: '', undelivered: '' }).catch(() => {})
    }
  }

  return async function save(permit: Permit, status: '0' | '1') {
    if (status === '1' && !passes(faultOf(permit))) return
    const { pd } = permit
    const write = (own: Fields) => applicationWrite(kind, { ...permit, pd: own }, status, signatures.value, store.loginUser!)
    // A draft can be saved again and again; a submission is known by its status.
    const isSubmitted = ({ pd: now }: Permit) => status === '1' && statusOf(now) === 1
    await submit(async () => {
      if (pd[id]) await change(write(pd), () => find(now => isApplicants(statusOf(now.pd)), isSubmitted))
      else await add(write(pd), alike, { mend: found => write({ ...pd, [id]: found }) })
      dropPictures(pd)
    })
  }
}
