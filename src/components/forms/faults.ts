// Leads from a message to the field that it speaks of. The field stays marked until it changes.
import { nextTick, type ShallowRef, shallowRef } from 'vue'
import { toast } from '@/kit/feedback'
import { type Page, usePage } from '@/kit/pages'
import type { Fault } from './form'

const named = new WeakMap<Page, ShallowRef<string | undefined>>()

/** The field that the page's last message has named. */
export function useNamedField(): ShallowRef<string | undefined> {
  const page = usePage()
  const field = named.get(page) ?? shallowRef()
  named.set(page, field)
  return field
}

export function useFaults() {
  const page = usePage()
  const field = useNamedField()

  /** Says what is wrong and shows where; true when nothing is. */
  return function passes(fault: Fault | undefined, ms?: number): boolean {
    if (!fault) return true
    toast(fault.message, ms)
    field.value = undefined
    void nextTick(async () => {
      field.value = fault.field
      await nextTick()
      document.querySelector(`#page-${page.id} .lacking`)?.scrollIntoView({ behavior: 'smooth', block: 'start' })
    })
    return false
  }
}
