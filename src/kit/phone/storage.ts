// Keeps records on the phone between two runs of the app.
export async function read<T>(key: string): Promise<T | undefined> {
  const text = localStorage.getItem(key)
  if (text === null) return undefined
  try {
    return JSON.parse(text) as T
  } catch {
    return undefined
  }
}

export async function write(key: string, value: unknown): Promise<void> {
  localStorage.setItem(key, JSON.stringify(value))
}

export async function remove(key: string): Promise<void> {
  localStorage.removeItem(key)
}
