// Lets a test or a tester spoil a call: POST /demo/fault with `path`, `mode` and `times`.
export type FaultMode = 'refuse' | 'stall' | 'drop' | 'lose' | 'error' | 'garble'

interface Fault { path: string, mode: FaultMode, times: number }
const faults: Fault[] = []

export function setFault({ path = '', mode = 'refuse', times = '1' }: Record<string, string>) {
  if (mode === 'none') faults.length = 0
  else faults.push({ path, mode: mode as FaultMode, times: Number(times) })
}

/** The fault for this call, if one is set: refuse (the server says no), stall (no answer), drop (the line breaks before
 *  the server acts), lose (the server acts, and its answer gets lost), error (HTTP 500, nothing is done), garble (the server
 *  acts, and a gateway answers with a page of its own). */
export function takeFault(path: string): FaultMode | undefined {
  const fault = faults.find(entry => entry.times > 0 && entry.path === path)
  if (fault) fault.times -= 1
  return fault?.mode
}
