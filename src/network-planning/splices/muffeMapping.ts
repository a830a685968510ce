/** The tube of a trunk cable that a feeder's tube is to be spliced to. */
export interface TrunkChoice {
  /** The id of the trunk cable. */
  readonly cable: string;
  /** The tube's number as text; empty while it isn't chosen. */
  readonly group: string;
}

/** What was chosen and isn't saved yet, by the id of the feeder's tube. */
export type MuffeMapping = Readonly<Record<string, TrunkChoice>>;
