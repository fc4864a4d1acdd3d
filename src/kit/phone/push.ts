// The id under which the push service knows this phone.
import { read, write } from './storage'

export async function pushClientId(): Promise<string> {
  const known = await read<string>('pushClientId')
  if (known) return known
  const id = crypto.randomUUID()
  await write('pushClientId', id)
  return id
}
