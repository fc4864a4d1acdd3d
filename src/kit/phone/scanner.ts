// Reads QR and bar codes.
export async function scan(): Promise<string | undefined> {
  return undefined
}
