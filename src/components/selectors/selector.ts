// A selector that a form opens over itself: it asks for its rows each time, and closes by itself when they don't come.
import { type Ref, ref, shallowRef, watch } from 'vue'

/** `visible` is the form's wish, `open` the layer that shows the rows. */
export function useSelector<T>(visible: Ref<boolean>, load: () => Promise<T[]>) {
  const open = ref(false)
  const rows = shallowRef<T[]>([])

  watch(visible, async shown => {
    if (!shown) return
    try {
      rows.value = await load()
      open.value = true
    } catch (error) {
      visible.value = false
      throw error
    }
  }, { immediate: true })
  watch(open, shown => { if (!shown) visible.value = false })
  return { open, rows }
}
