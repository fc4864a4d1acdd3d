// A text field that holds several items, joined by commas.
export const itemsOf = (text: string) => text.split(',').map(item => item.trim()).filter(Boolean)

/** The field's text followed by the items that it doesn't hold yet, up to the first that it has no room for; `left` counts the rest. */
export function addItems(text: string, items: readonly string[], max = Infinity): { text: string, left: number } {
  const held = itemsOf(text)
  const added = items.filter(item => !held.includes(item))
  const fits = added.map((_, place) => [...(text ? [text] : []), ...added.slice(0, place + 1)].join(',')).filter(({ length }) => length <= max)
  return { text: fits.at(-1) ?? text, left: added.length - fits.length }
}
