/** Time and ids for newly created records. */
export interface Creation {
  readonly at: string;
  readonly newId: () => string;
}

/** Who makes a change, and when. All records that one request changes get the same time. */
export interface Change extends Creation {
  readonly userId: string;
}
