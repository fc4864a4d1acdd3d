// The number on the app's icon.
export async function clearBadge(): Promise<void> {}
