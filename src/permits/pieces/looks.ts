// The icon and colour of each list in a hub: who applies, who signs in the field, who approves.
import type { Entry } from '@/components/frame/EntryGrid.vue'
import Books from '~icons/ph/books-duotone'
import Clipboard from '~icons/ph/clipboard-text-duotone'
import Eye from '~icons/ph/eye-duotone'
import Flag from '~icons/ph/flag-checkered-duotone'
import Gauge from '~icons/ph/gauge-duotone'
import Hands from '~icons/ph/handshake-duotone'
import Megaphone from '~icons/ph/megaphone-duotone'
import Pen from '~icons/ph/note-pencil-duotone'
import Stamp from '~icons/ph/stamp-duotone'
import Ticket from '~icons/ph/ticket-duotone'

type Look = Pick<Entry, 'icon' | 'tone'>

const looks: Record<string, Look> = {
  apply: { icon: Pen, tone: 'blue' },
  monitor: { icon: Ticket, tone: 'orange' },
  accept: { icon: Flag, tone: 'green' },
  gas: { icon: Gauge, tone: 'violet' },
  guardian: { icon: Eye, tone: 'teal' },
  confess: { icon: Megaphone, tone: 'teal' },
  acceptconfess: { icon: Hands, tone: 'teal' },
  confirm: { icon: Clipboard, tone: 'orange' },
  elsewhere: { icon: Books, tone: 'blue' },
}
const approval: Look = { icon: Stamp, tone: 'orange' }

export const lookOf = (word: string): Look => looks[word] ?? approval
