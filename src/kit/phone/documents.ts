// Shows documents in the phone's own viewer.
import { openOutside } from './device'

export async function openDocument(address: string, _name: string): Promise<void> {
  await openOutside(address)
}
