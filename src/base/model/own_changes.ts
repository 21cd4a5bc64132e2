/** What a record knows of the changes that were made here. It stays here. */
export interface OwnChanges {
  /** The fields that were changed here since the cloud had the record. */
  ownChanges?: readonly string[] | undefined
  replaced?: ReplacedValues | undefined
}

/** What the cloud had in changed fields. If that comes back, another computer has sent the record without the change. */
export type ReplacedValues = Readonly<Record<string, ReplacedValue>>

export interface ReplacedValue {
  readonly value: unknown
  /** An upload of the change has begun, and may have got through without an answer. */
  readonly isOnItsWay?: boolean
  /** When it was changed here; only notes tell. */
  readonly madeAt?: number
  /** When the change went up, by the cloud's clock. */
  readonly sentAt?: number
  /** The change was lost and made once more already. */
  readonly isRepeated?: boolean
}
