// The picture of one of the phone's cameras, shown while its view is open.
import { onMounted, onScopeDispose, ref, shallowRef } from 'vue'

export function useCamera(facingMode: 'environment' | 'user') {
  const view = shallowRef<HTMLVideoElement>()
  const state = ref<'starting' | 'running' | 'refused'>('starting')
  let stream: MediaStream | undefined
  let closed = false
  const stop = () => stream?.getTracks().forEach(track => track.stop())

  onMounted(async () => {
    try {
      stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode, width: { ideal: 1280 }, height: { ideal: 720 } } })
      // The scope may have ended while getUserMedia was still waiting. The stop() in
      // onScopeDispose found no stream then, so the late one is stopped here, or the camera would
      // stay on.
      if (closed || !view.value) return stop()
      view.value.srcObject = stream
      await view.value.play()
      state.value = 'running'
    } catch {
      // Reached by a denied permission, a missing camera and a failed play() alike.
      state.value = 'refused'
    }
  })
  onScopeDispose(() => {
    closed = true
    stop()
  })
  return { view, state }
}
