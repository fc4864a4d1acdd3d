// The enterprise's documents, and the library of laws and regulations.
import { keepFile } from '../enterprise/files'
import { type Calls, timeText } from '../http/call'
import drillPlan from '../samples/drill-plan.pdf?inline'

/**
 * The import is a data address, so the base64 text starts after its first comma; the prefix has to
 * go before decoding.
 */
const pdf = Buffer.from(drillPlan.slice(drillPlan.indexOf(',') + 1), 'base64')
/**
 * Each call keeps a new entry under a fresh id and returns its path, while the documents that pass
 * no content all share the one decoded PDF.
 */
const stored = (name: string, content: Uint8Array = pdf, type = 'application/pdf') => keepFile({ name, type, content })

/** A text that every word processor opens. */
const letter = (text: string) =>
  new TextEncoder().encode(`{\\rtf1\\ansi\\uc1 ${[...text].map(sign => `\\u${sign.charCodeAt(0)}?`).join('')}}`)

/**
 * Folder times are worked out at start-up: the first folder lies 2 × 900,000,000 ms back, nearly
 * 21 days, the second 31.25 days. An empty folder keeps its place with count 0.
 */
const system = [
  { name: '安全生产责任制', documents: ['全员安全生产责任制 (2025版).pdf', '1#罐区包保责任公示.pdf'] },
  { name: '操作规程', documents: ['1#反应釜操作规程.pdf', '加氢反应单元开停车规程.pdf', '甲醇卸车作业指导书.pdf'] },
  { name: '应急预案', documents: [] },
].map(({ name, documents }, index) => ({
  id: `folder-${index + 1}`, name, count: documents.length,
  sonList: documents.map(title => ({
    name: title, ctime: timeText(new Date(Date.now() - (index + 2) * 900_000_000)), fileSize: Math.ceil(pdf.length / 1024), filePath: stored(title),
  })),
}))

interface Law { NAME: string, extension_name: string, CTIME: string, FILEPATH: string, folder: string }
/**
 * The default stores a file only when no path is passed, so an explicit path, even an empty one,
 * stores nothing. The extension keeps its dot and its case, as in ".PDF".
 */
const law = (folder: string, NAME: string, CTIME: string, FILEPATH = stored(NAME)): Law =>
  ({ NAME, extension_name: /\.\w+$/.exec(NAME)?.[0] ?? '', CTIME, FILEPATH, folder })

/**
 * CTIME is free text, not always a date that can be parsed: one entry has only a year and month in
 * Chinese numerals.
 */
const laws: Law[] = [
  law('safety', '中华人民共和国安全生产法.pdf', '2025-09-01 08:30:00'),
  law('safety', '生产安全事故应急条例.PDF', '2025-03-18 14:05:12'),
  law('chemicals', '危险化学品安全管理条例.pdf', '2025-06-02 10:00:00'),
  law('chemicals', '危险化学品企业安全风险隐患排查治理导则 & 附表.doc', '2024-11-20 09:12:40',
    stored('guide.doc', letter('危险化学品企业安全风险隐患排查治理导则'), 'application/msword')),
  law('special-work', '危险化学品企业特殊作业安全规范.pdf', '2024-04-11 16:45:00'),
  law('special-work', '受限空间作业 10# 问答.pdf', '二〇二四年五月'),
  law('fire', '消防设施通用规范.pdf', '2023-10-08 11:20:00', '/upload/moved-away.pdf'),
  law('fire', '消防安全责任制实施办法.docx', '2023-12-01 09:00:00', ''),
]

/**
 * An id, or MFOLDER_ID where the id is empty, has to equal the `folder` of the laws it should
 * show. Nodes such as "industry" only group others and list no laws of their own.
 */
const tree = [
  { id: 'laws', title: '法律法规', children: [{ id: 'safety', title: '安全生产' }, { id: 'fire', title: '消防' }] },
  // Older folders are known by another id.
  { id: 'standards', title: '标准规范', children: [{ id: 'industry', title: '危险化学品', children: [{ id: '', MFOLDER_ID: 'chemicals', title: '企业管理' }, { id: 'special-work', title: '特殊作业' }] }] },
  { id: 'local', title: '地方文件' },
]

/**
 * A keyword that isn't blank searches the names in all folders and returns an empty tree as the
 * text "[]"; otherwise the tree goes out as JSON text without a list.
 */
export const calls: Calls = {
  'app/mfolder/list': () => ({ varList: system }),
  'app/mfolderStipulate/appListTree': ({ fields }) => (fields.KEYWORDS?.trim()
    ? { zTreeNodes: '[]', varList: laws.filter(({ NAME }) => NAME.includes(fields.KEYWORDS!.trim())) }
    : { zTreeNodes: JSON.stringify(tree) }),
  'app/mfolderStipulate/listByParentId': ({ fields }) => ({ varList: laws.filter(({ folder }) => folder === fields.PARENT_ID) }),
}
