// Whether a text has room beside its label. One that hasn't stands below it.
/** Two Latin letters or digits take the room of one Chinese character. */
const widthOf = (text: string) => text.replace(/[ -~]{2}/g, '-').length

export const fitsBeside = (label: string, text: string) => widthOf(text) <= 14 && widthOf(label + text) <= 19 && !text.includes('\n')
