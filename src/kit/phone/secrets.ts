// Keeps secrets in the phone's keystore or keychain. A browser has none, so there nothing is kept.
export async function keepSecret(_name: string, _text: string): Promise<void> {}

export async function readSecret(_name: string): Promise<string | undefined> {
  return undefined
}

export async function forgetSecret(_name: string): Promise<void> {}
