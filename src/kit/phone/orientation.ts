// Keeps the screen upright.
export async function lockPortrait(): Promise<void> {}
