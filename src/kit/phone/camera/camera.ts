// The picture of one of the phone's cameras. The camera runs only while its view can be seen.
import { onScopeDispose, ref, shallowRef, watch } from 'vue'

export function useCamera(facingMode: 'environment' | 'user', isShown = () => true) {
  const view = shallowRef<HTMLVideoElement>()
  const state = ref<'starting' | 'running' | 'refused'>('starting')

  const inFront = ref(!document.hidden)
  const look = () => { inFront.value = !document.hidden }
  document.addEventListener('visibilitychange', look)
  onScopeDispose(() => document.removeEventListener('visibilitychange', look))

  // Runs when the video element mounts or is replaced, and when the page or the view is hidden or
  // shown again. Each run has its own stream, which its cleanup stops.
  watch([view, () => inFront.value && isShown()], async ([video, seen], _before, whenOver) => {
    state.value = 'starting'
    if (!video || !seen) return
    let over = false
    let stream: MediaStream | undefined
    const stop = () => stream?.getTracks().forEach(track => track.stop())
    whenOver(() => {
      over = true
      stop()
    })
    try {
      stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode, width: { ideal: 1280 }, height: { ideal: 720 } } })
      // The cleanup ran before the stream arrived and had nothing to stop, so this run ends its
      // own.
      if (over) return stop()
      video.srcObject = stream
      await video.play()
      // By now a newer run may have set 'starting', which an outdated one must not overwrite.
      if (!over) state.value = 'running'
    } catch {
      if (!over) state.value = 'refused'
    }
  })
  return { view, state }
}
