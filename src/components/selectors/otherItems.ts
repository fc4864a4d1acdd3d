// A text field that holds several items, joined by commas.
export const itemsOf = (text: string) => text.split(',').map(item => item.trim()).filter(Boolean)

/** The field's text followed by those items that it doesn't hold yet. What it holds stays as it is. */
export function addItems(text: string, items: readonly string[]): string {
  const held = itemsOf(text)
  return [...(text ? [text] : []), ...items.filter(item => !held.includes(item))].join(',')
}
