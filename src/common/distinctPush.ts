// Gives every list `distinctPush`: it appends those items that the list doesn't hold yet.
declare global {
  interface Array<T> {
    distinctPush: (...items: T[]) => void
  }
}

Object.defineProperty(Array.prototype, 'distinctPush', {
  value(this: unknown[], ...items: unknown[]) {
    for (const item of items) if (this.indexOf(item) < 0) this.push(item)
  },
})

export {}
