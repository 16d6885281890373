/** Interface preferences as the server keeps them; each reader applies its own defaults. */
export type UiPrefs = Record<string, unknown>

type ReplyDelayMode = 'off' | 'fast' | 'natural' | 'slow'

/** The signed-in user's own record. */
export interface MeUser {
  id: string
  /**
   * Empty rather than null when the record has no text here, as with the two timestamps below.
   */
  displayName: string
  username: string | null
  email: string | null
  phone: string | null
  maskedPhone: string | null
  /**
   * When the record carries no boolean here, it follows from the phone being a text, so { phone:
   * '138' } gives true.
   */
  hasPhone: boolean
  hasAppleLogin: boolean
  emailVerified: boolean
  hasPassword: boolean
  /** An address that still awaits its confirmation. */
  pendingEmail: string | null
  isStaff: boolean
  /**
   * Kept as the text that was received; it isn't parsed or checked as a date.
   */
  createdAt: string
  updatedAt: string
  activeMaskCharacterId: string | null
  activeMaskVirtualAccountId: string | null
  activeMaskDisplayName: string | null
  activeMaskAvatarUrl: string | null
  /** Where replies are written. */
  inferenceRoute: 'cloud' | 'edge'
  /**
   * Read independently of the route, so it can be set while the route is 'edge'.
   */
  cloudInferenceProfileId: string | null
  /**
   * An empty object when the record holds none or something else, such as an array, so readers
   * needn't check for null.
   */
  uiPrefs: UiPrefs
  /**
   * On unless the record holds false, unlike the other switches, which are off when missing.
   */
  autoReply: boolean
  wechatReplyDelayMode: ReplyDelayMode
  autoTranslate: boolean
  realNameVerified: boolean
  realNameCertType: string | null
  realNameMasked: string | null
  idNumberTail: string | null
  realNameVerifiedAt: string | null
  /**
   * Also false when the record doesn't say, so false alone doesn't show that the user is a minor.
   */
  realNameIsAdult: boolean
  youthDisclosureAdultAckAt: string | null
  aiExplicitMarkAckAt: string | null
  suspectedMinorAt: string | null
  emergencyContactConfigured: boolean
  emergencyContactNameMasked: string | null
  emergencyContactPhoneMasked: string | null
  emergencyContactRelationship: string | null
}

/**
 * The type is gone at run time, so received modes are compared with this list. A mode added to the
 * type but not here would be read as 'off'.
 */
const DELAY_MODES: readonly ReplyDelayMode[] = ['off', 'fast', 'natural', 'slow']

/** Reads the server's or the stored record; only one without an id is refused. */
export function normalizeMeUser(raw: unknown): MeUser | null {
  // Null, arrays and plain values become an empty record, which then fails the id check like any
  // other record without one.
  const user = asRecord(raw)
  if (typeof user.id !== 'string' || !user.id) return null
  // The name is typed as a key of the record, so a misspelt field fails to compile instead of
  // reading as null.
  const text = (name: keyof MeUser) => textOrNull(user[name])
  // Nothing is coerced: 'true' or 1 gives the fallback, just as a missing field does.
  const flag = (name: keyof MeUser, otherwise = false) => {
    const value = user[name]
    return typeof value === 'boolean' ? value : otherwise
  }
  // Built field by field, so unknown fields are dropped and the return type demands a line for
  // each new one. Normalising a result again gives the same values, which lets a stored record
  // pass through here as well as a server answer.
  return {
    id: user.id,
    displayName: text('displayName') ?? '',
    username: text('username'),
    email: text('email'),
    phone: text('phone'),
    maskedPhone: text('maskedPhone'),
    hasPhone: flag('hasPhone', typeof user.phone === 'string'),
    hasAppleLogin: flag('hasAppleLogin'),
    emailVerified: flag('emailVerified'),
    hasPassword: flag('hasPassword'),
    pendingEmail: text('pendingEmail'),
    isStaff: flag('isStaff'),
    createdAt: text('createdAt') ?? '',
    updatedAt: text('updatedAt') ?? '',
    activeMaskCharacterId: text('activeMaskCharacterId'),
    activeMaskVirtualAccountId: text('activeMaskVirtualAccountId'),
    activeMaskDisplayName: text('activeMaskDisplayName'),
    activeMaskAvatarUrl: text('activeMaskAvatarUrl'),
    inferenceRoute: user.inferenceRoute === 'cloud' ? 'cloud' : 'edge',
    cloudInferenceProfileId: text('cloudInferenceProfileId'),
    uiPrefs: asRecord(user.uiPrefs),
    autoReply: flag('autoReply', true),
    wechatReplyDelayMode: DELAY_MODES.find((mode) => mode === user.wechatReplyDelayMode) ?? 'off',
    autoTranslate: flag('autoTranslate'),
    realNameVerified: flag('realNameVerified'),
    realNameCertType: text('realNameCertType'),
    realNameMasked: text('realNameMasked'),
    idNumberTail: text('idNumberTail'),
    realNameVerifiedAt: text('realNameVerifiedAt'),
    realNameIsAdult: flag('realNameIsAdult'),
    youthDisclosureAdultAckAt: text('youthDisclosureAdultAckAt'),
    aiExplicitMarkAckAt: text('aiExplicitMarkAckAt'),
    suspectedMinorAt: text('suspectedMinorAt'),
    emergencyContactConfigured: flag('emergencyContactConfigured'),
    emergencyContactNameMasked: text('emergencyContactNameMasked'),
    emergencyContactPhoneMasked: text('emergencyContactPhoneMasked'),
    emergencyContactRelationship: text('emergencyContactRelationship'),
  }
}

/**
 * Empty text is kept as it is; only other types become null.
 */
function textOrNull(value: unknown): string | null {
  return typeof value === 'string' ? value : null
}

/**
 * The array check is needed because typeof calls arrays objects too. An accepted object is handed
 * on itself, not copied.
 */
function asRecord(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
    ? (value as Record<string, unknown>)
    : {}
}
