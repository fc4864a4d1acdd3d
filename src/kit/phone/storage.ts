// Keeps records on the phone between two runs of the app. Where its storage is full or forbidden, the app works all the same.
export async function read<T>(key: string): Promise<T | undefined> {
  try {
    return JSON.parse(localStorage.getItem(key) ?? '') as T
  } catch {
    return undefined
  }
}

/** What can't be kept leaves nothing older in its place. */
export async function write(key: string, value: unknown): Promise<void> {
  try {
    localStorage.setItem(key, JSON.stringify(value))
  } catch {
    await remove(key)
  }
}

export async function remove(key: string): Promise<void> {
  try {
    localStorage.removeItem(key)
  } catch { /* nothing has ever been kept */ }
}
