// A selector that a form opens over itself: it asks for its rows each time, and closes by itself when they don't come.
import { type Ref, ref, shallowRef, watch } from 'vue'
import { useLatest } from '../frame/useLatest'

/** `visible` is the form's wish, `open` the layer that shows the rows. */
export function useSelector<T>(visible: Ref<boolean>, load: () => Promise<T[]>) {
  const open = ref(false)
  const rows = shallowRef<T[]>([])

  const latest = useLatest()
  watch(visible, async shown => {
    if (!shown) return
    const isLatest = latest()
    try {
      rows.value = await load()
      if (isLatest()) open.value = true
    } finally {
      // A wish that stayed would leave the form's button dead.
      if (!open.value) visible.value = false
    }
  }, { immediate: true })
  watch(open, shown => { if (!shown) visible.value = false })
  return { open, rows }
}
