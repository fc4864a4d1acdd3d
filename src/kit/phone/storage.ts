// Keeps records on the phone between two runs of the app. Where its storage is full or forbidden, they last as long as the app runs.
const unkept = new Map<string, unknown>()

export async function read<T>(key: string): Promise<T | undefined> {
  if (unkept.has(key)) return unkept.get(key) as T
  try {
    return JSON.parse(localStorage.getItem(key) ?? '') as T
  } catch {
    return undefined
  }
}

/** What can't be kept leaves nothing older in its place. */
export async function write(key: string, value: unknown): Promise<void> {
  void remove(key)
  try {
    localStorage.setItem(key, JSON.stringify(value))
  } catch {
    unkept.set(key, value)
  }
}

export async function remove(key: string): Promise<void> {
  unkept.delete(key)
  try {
    localStorage.removeItem(key)
  } catch { /* nothing has ever been kept */ }
}
