// Everything that differs from one enterprise's installation to the next. Each value can be given when the app is
// built, as an environment variable of the same name (or in `.env.local`); the defaults fit the demo server.
const env = import.meta.env

const withSlash = (address: string) => address.replace(/\/?$/, '/')

/** Server base address, ending with "/". */
export const basePath: string = withSlash(env.APP_BASE_PATH ?? '/')
/** File-host base address; a stored file's path follows it directly. */
export const baseImgPath: string = env.APP_FILE_PATH ?? '/FennoryFile'
/** Update-notice service address, ending with "/", and the code under which it knows this app. */
export const projectManagerUrl: string = withSlash(env.APP_UPDATE_NOTICE_PATH ?? '/kv-projectManage/')
export const projectCode: string = env.APP_PROJECT_CODE ?? 'valdro-safety'

/**
 * RSA public key (SubjectPublicKeyInfo, base64) for the sign-in text, and the two markers inside that text. Those of the
 * demo server stay out of a build for another one, which has to bring its own.
 */
export const publicKey: string = import.meta.env.APP_PUBLIC_KEY
  ?? 'MIGfMA0GCSqGSIb3DQEBAQUAA4GNADCBiQKBgQDPLe89Y7cIlkd+r5Z6IxsMgmU4yqK7xdZeUTIQPf4jiZ7LtnUvMoHI6BtsBtPfjCe1jLyAKT8iqV/Lz0mXMPZLGeqiCUQSazfBn2u0Xuk+mk9zCQguNUPhJKm0pm0edkwy3OemlR/eeuLn0chpJcycU+/qHqta1lCVz8LywRxXqwIDAQAB'
export const clientMarker: string = import.meta.env.APP_CLIENT_MARKER ?? 'fieldsafety'
export const shortMarker: string = import.meta.env.APP_SHORT_MARKER ?? 'pw'

/** Where a newer version of the app is fetched, by phone brand. */
export const stores = {
  xiaomi: env.APP_STORE_XIAOMI ?? 'https://xiaomi.store.example/valdro-safety',
  vivo: env.APP_STORE_VIVO ?? 'https://vivo.store.example/valdro-safety',
  market: env.APP_STORE_MARKET ?? 'market://details?id=com.valdro.safety',
  package: env.APP_STORE_PACKAGE ?? 'https://download.valdro.example/valdro-safety.apk',
  apple: env.APP_STORE_APPLE ?? 'https://apple.store.example/valdro-safety',
} satisfies Record<string, string>

/** Parents of the server's fixed dictionaries. */
export const dictionaries = {
  hazardLevel: env.APP_DICTIONARY_HAZARD_LEVEL ?? '5e7cf8620ba54ad89719d0be62133c7a',
  hazardCategory: env.APP_DICTIONARY_HAZARD_CATEGORY ?? 'ec1d6dcfd0f2438a88968feea542eab0',
  hazardType: env.APP_DICTIONARY_HAZARD_TYPE ?? '3babc15144444bdc8d763d0af2bdfff8',
  checklistType: env.APP_DICTIONARY_CHECKLIST_TYPE ?? '4a3d0d99b0ea4e268c11dd0b18866917',
  checkPeriod: env.APP_DICTIONARY_CHECK_PERIOD ?? 'f60cf0e8315b4993b6d6049dd29f2ba5',
  confinedSpaceType: env.APP_DICTIONARY_CONFINED_SPACE_TYPE ?? 'dad23a464729485ba364994942db83cc',
  riskGrade: env.APP_DICTIONARY_RISK_GRADE ?? 'a178357ce6ce4d6a9ac95def6aca3a14',
  courseware: env.APP_DICTIONARY_COURSEWARE ?? 'f6a7c4f5602f46e291d06b1390a3f820',
} satisfies Record<string, string>

/** Web pages that the app shows. */
export const webPages = {
  agreement: env.APP_PAGE_AGREEMENT ?? '/static/agreement.html',
  privacy: env.APP_PAGE_PRIVACY ?? '/static/privacy.html',
  help: env.APP_PAGE_HELP ?? '/static/help.html',
} satisfies Record<string, string>

/** Address of the map's tiles in GCJ-02, with {z}, {x} and {y}; without one, a map shows its markers and the scale alone. */
export const mapTiles: string = env.APP_MAP_TILES ?? ''
/** Where a map stands when nothing else tells, in GCJ-02 degrees. */
export const mapCentre = { longitude: Number(env.APP_MAP_LONGITUDE ?? 118.785), latitude: Number(env.APP_MAP_LATITUDE ?? 32.058) }
