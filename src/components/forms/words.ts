// The server's fixed word lists, such as hazard levels, as choices of a form.
import { useServer } from '@/kit/request'
import type { Option } from './form'

interface Word { DICTIONARIES_ID: string, BIANMA: string, NAME: string }

/** Gives the choices of a list, known by their code or by their id; each list is asked for once a page. */
export function useWords() {
  const { post } = useServer()
  const lists = new Map<string, Promise<Word[]>>()

  return async function words(list: string, key: 'BIANMA' | 'DICTIONARIES_ID' = 'BIANMA'): Promise<Option[]> {
    const asked = lists.get(list) ?? post<{ list: Word[] }>('dictionaries/getLevels', { DICTIONARIES_ID: list }, { query: { tm: Date.now() }, loading: '请稍候' })
      .then(reply => reply.list ?? [])
    lists.set(list, asked)
    asked.catch(() => lists.delete(list))
    return (await asked).map(word => ({ id: word[key], name: word.NAME }))
  }
}
