/** When something comes into being, and under which ids. */
export interface Creation {
  readonly at: string;
  readonly newId: () => string;
}

/** Who changes something, and when. Everything that one request changes carries the same time. */
export interface Change extends Creation {
  readonly userId: string;
}
