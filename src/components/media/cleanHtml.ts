// Makes HTML of the server fit to be shown within a page: whatever could run or leave the page is taken out.
import DOMPurify from 'dompurify'
import { basePath } from '@/common/tool'
import { textOf } from '../forms/form'

const FORBIDDEN = ['form', 'input', 'button', 'textarea', 'select', 'style', 'map', 'area']

// The server leaves its own name out of an address; the packaged app's pages stand elsewhere. `#/pages/…` is a page of the app.
DOMPurify.addHook('afterSanitizeAttributes', element => {
  for (const name of ['src', 'href', 'poster']) {
    const address = element.getAttribute(name)
    if (!address || address.startsWith('#/')) continue
    try {
      element.setAttribute(name, new URL(address, new URL(basePath, location.href)).href)
    } catch {
      element.removeAttribute(name)
    }
  }
})

export const cleanHtml = (html: unknown) => DOMPurify.sanitize(textOf(html).trim(), { USE_PROFILES: { html: true }, FORBID_TAGS: FORBIDDEN })
